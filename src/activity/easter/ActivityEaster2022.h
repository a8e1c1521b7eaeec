#pragma once

#include <string>
#include <vector>

#include "activity/easter/EggPool.h"
#include "activity/events/RoomActivity.h"

// Easter. Levels bring eggs, some each day, and in each egg is something: a place of the burrow below the
// meadow, an effect of the tiles, or a little help for the next levels.
class ActivityEaster2022 : public RoomActivity {
public:
    ActivityEaster2022() : RoomActivity(ActivityType::Easter2022) {}

    // ---- Eggs ----

    int Eggs() const;
    // What a level brings, until the player has enough for today. Answers how many he got.
    int GiveLevelEgg(bool is_win);
    bool HasMoreEggToday() const;

    // Smashes some eggs: the many of a won level together while there are so many, else a few; or all of
    // them, for a player who has bought a heap. What is in them is his, places of the room last.
    bool IsBigSmash() const;
    std::vector<Easter2022EggReward> SmashEggs();
    bool HasManyEggs() const;
    std::vector<Easter2022EggReward> SmashAllEggs() { return Smash(Eggs()); }
    // Lets the player smash all his eggs; false when he has none. The callback runs when he is through.
    bool CheckSmashEgg(Callback<> after_cb);

    // All that can be in an egg, in the order of the table, and how much of it is left.
    EggPool GetRewardList() const;
    // The window of the event.
    void OnClickEgg();

    // ---- What the game asks ----

    std::string GetEntranceOnMain() const override;
    void BindMainEntrance(SceneObject& button) override;
    bool PopAtReturnHome() override;
    void LevelWon() override;
    bool PopAfterGameSuc(Callback<> next) override;
    bool PopBeforeRetry(Callback<> next) override;
    bool UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const override;
    bool ChangeDecoBubbleIcon(int node, std::string& icon) const override;
    bool TryActivityBubbleClick(const TableRoom_Node& node) override;
    std::function<void(const FurnitureSale&)> GetCurRoomFurnitureShopBuyFunc() override;

protected:
    int DailyShare(bool hasCard) const override;
    void OnRoomReady() override;
    void SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) override;

private:
    std::vector<Easter2022EggReward> Smash(int eggs);
    Easter2022EggReward GenEggReward();
    void Refill() const;
    void Give(const Easter2022EggReward& reward) const;
    bool ShowLevelEggs(Callback<> next);

    int levelEggs_ = 0;  // What the last level has brought, until the player has seen it.
};
