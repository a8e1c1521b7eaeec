#pragma once

#include <optional>
#include <string>
#include <vector>

#include "activity/Activity.h"
#include "activity/events/MainEntrance.h"

// Summer at the beach. Now and then three levels open, one after the other. Whoever wins them in a row gets a
// tile of the event's set; whoever loses one has lost the chance, and other wins open the next three. Twenty
// such groups are the whole set.
class ActivitySummerBeach : public Activity {
public:
    static constexpr const char* Window = "SummerBeach/UISummerBeachNewTile";

    ActivitySummerBeach() : Activity(ActivityType::SummerBeach) {}

    // ---- What its windows show ----

    // What one of its levels has brought. All of it is the player's already.
    struct Win {
        int inRow = 0;                 // The third one
        std::optional<ResData> prize;  // brings a tile, or something else for whoever has them all.
        std::vector<ResData> rewards;
        bool isLast = false;  // Nothing is left to win.
    };
    const Win& LastWin() const { return win_; }
    int WinsInRow() const;          // Of the three that are open now.
    std::string WayToOpen() const;  // What the player has to do first, while it is closed.
    int TileID() const;
    int ClaimMoreDiamond() const;  // For a video after his third win in a row,

    void ClaimMore() const;  // which he has watched.
    // The player has been comforted, with a tile for nothing. It counts as a won group.
    void GiveWarmPass();
    // The player has seen that he has won everything.
    void TryFinish();

    // ---- What the game asks ----

    bool Init(const ActivityControlDataJson& row) override;
    void ExchangeActivityStorage(StorageReplacedOpening& other) override;
    void ClearActivityStorage() override;
    void ActivityBegin() override;
    void ActivityFinish() override;
    void Update(float deltaTime) override { entrance_.Update(deltaTime); }

    std::string GetEntranceOnMain() const override;
    void BindMainEntrance(SceneObject& button) override;
    void UpdatePlayBtn(SceneObject& button) override;
    void UnBindMainEntrance() override;
    bool ShowEnterLevelTip(SceneObject& button) override;
    int GetPopUpIntervalInSecond() const override;
    bool PopUp() override;
    bool PopAtReturnHome() override;

    bool Change2ActivityLevel() const override;
    int GetCurActivityLevelID() const override;
    void ActivityLevelPassed(bool isWon) override;
    void NormalLevelPassed(bool isWon) override;
    std::string GetInGameTitle() const override;
    std::string ChangeInGameBoardAppearence() const override;
    bool ChangeTileGameMusic(std::string& music) const override;
    bool PopActivityGameSuc() override;

    bool ChangeInGameReviveDialog() const override { return true; }
    SceneObject* GetReviveDialog(SceneObject& root) override;
    std::function<void(SceneObject&)> GetReviveDialogChangeHandler() override;
    void AddActivityDecor4ReviveDialog(SceneObject& root) override;
    std::optional<PriceOfLosing> GetPriceOfLosing() const override;

private:
    void EndGroup(bool isWon);
    ResData GiveTile();

    MainEntrance entrance_{*this, "CountDown/Text"};
    Ref<SceneObject> playButton_;
    Win win_;
};
