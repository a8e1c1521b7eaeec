#pragma once

#include <optional>
#include <string>
#include <vector>

#include "activity/events/RoomActivity.h"
#include "activity/thanksgiving/SlotMachine.h"

// Thanksgiving in the barn. All that stands there comes out of a slot machine, and each of its turns costs a
// pumpkin. Pumpkins grow with won levels, and come with the day's gift.
class ActivityThanksGiving2021 : public RoomActivity {
public:
    ActivityThanksGiving2021() : RoomActivity(ActivityType::ThanksGiving2021) {}

    // ---- The slot machine ----

    static constexpr const char* SlotWindow = "ThanksGiving/UIThanksGivingSlot";

    SlotMachine Machine() const;
    // Takes a pumpkin, turns these reels and gives what that brings, all in one call; none when the player
    // has no pumpkin. The window only shows it.
    std::optional<SlotMachine::Turn> Slot(const std::vector<SlotField>& reels);
    // The player is back in the barn.
    void OnSlotLeft();

    // ---- Pumpkins for won levels ----

    // Some of a day's wins count, and each so many of them are a pumpkin.
    struct Harvest {
        int wins = 0, winsPerPumpkin = 1, pumpkins = 1;
        std::string timeToNext;
        bool hasGrown = false;  // With the last won level.
    };
    Harvest GetHarvest() const;
    bool CanPlayLevelGainCoin() const { return LevelCoins().Left() > 0; }

    // ---- What the game asks ----

    std::string GetEntranceOnMain() const override;
    bool ActivityDoGuide() override;
    void NormalLevelPassed(bool isWon) override;
    bool GameRewardExtra(Callback<> goOn) override;
    bool HasGameRewardExtra() const override { return true; }
    bool UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const override;
    bool TryActivityBubbleClick(const TableRoom_Node& node) override;
    bool DecoDailyBonus(SceneObject& root) override;
    bool ActivityRoomEnter(int room) override;

private:
    int FirstPresent() const override;
    int DailyShare(bool hasCard) const override;
    void SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) override;
    bool HasNews() const override;

    void Give(const SlotField& prize, bool isMilestone);
    static DailyLimit LevelCoins();
    bool Teach() const;
    void OfferVideo();

    bool hasGrown_ = false;
};
