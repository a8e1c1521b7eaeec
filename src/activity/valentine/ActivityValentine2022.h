#pragma once

#include "activity/events/DailyLimit.h"
#include "activity/events/RoomActivity.h"

// Valentine's Day. Each won level brings flowers, and a room for two is furnished with them, like any other
// with coins. A player who has everything there needs no more flowers, and hears no more of them.
class ActivityValentine2022 : public RoomActivity {
public:
    ActivityValentine2022() : RoomActivity(ActivityType::Valentine2022) {}

    // ---- What its windows show ----

    // The flowers of the last won level; and what a video, so often a day, brings twice: them and the coins.
    int LastFlowers() const { return lastFlowers_; }
    DailyLimit Doubles() const;
    void GiveAgain(int flowers, int coins);  // He has watched it.

    // How many places that are open now the player's flowers would buy.
    int GetAffordableNode() const;
    void OpenGiftShop(Callback<> closed = {}) override;

    // ---- What the game asks ----

    void NormalLevelPassed(bool isWon) override;
    bool GameRewardExtra(Callback<> goOn) override;
    bool HasGameRewardExtra() const override { return lastFlowers_ > 0; }
    void UpdatePlayBtn(SceneObject& button) override;
    bool PopAtReturnHome() override;
    bool PopUp() override;
    bool ChangeCurrencyShow(TopCurrencyType& currencies) const override;

protected:
    int FirstPresent() const override;
    int DailyShare(bool hasCard) const override;
    bool HasNews() const override { return GetAffordableNode() > 0; }
    void SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) override;

private:
    int lastFlowers_ = 0;
};
