/*
 * Shows the present of one missed day and unlocks that day for a video. The day comes with the
 * opening arguments and is kept in day_ for both callbacks of PlayRV. One of them unlocks it in
 * InGameLevelSubSystem, the other closes the window and lets the train window select it.
 */
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "levelwindows/train/TrainReward.h"
#include "levelwindows/train/TrainWindow.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/ConstDefine.h"

namespace {

// Opens a missed day of the train for a video. It is opened with that day.
class UILevelChallengeActivationController : public UIWindowController {
    void PrivateAwake() override {
        VideoButton::Bind(GetItem("Root/ButtonGroup"), "ButtonADS", "ButtonLoad", ConstDefine::TrainResign);
        BindEvent("Root/ButtonGroup/ButtonADS", Bound(this, &UILevelChallengeActivationController::Watch));
        BindWayOut("Root/ButtonClose");
    }

    void OnOpenWindow(const Args& objs) override {
        day_ = objs.Get(0, 0);
        const auto present = InGameLevelSubSystem::Instance().GetTrainBonusOnDay(day_);
        const SceneObject* cell = GetItem("Root/RewardGroup");
        if (present && cell) TrainReward::Show(*cell, *present);
    }

    void Watch() {
        const auto leave = [this](bool isWatched) {
            if (isWatched) Leave();
        };
        // The unlocking callback holds only the day, so it doesn't depend on this window; the
        // bound one leaves only if the video was watched.
        AdSubSystem::Instance().PlayRV(ConstDefine::TrainResign, Bound(this, leave), [day = day_] {
            InGameLevelSubSystem::Instance().UnlockTrainDay(day);
        });
    }

    void Leave() {
        CloseWindowWithinUIMgr(true, [day = day_] {
            auto* train = UIManager::Instance().GetOpenedWindowByPath<TrainWindow>(UINameConst::UILevelTrain);
            // The train window may not be open, and then there is nothing to select.
            if (train) train->SelectDay(day);
        });
    }

    int day_ = 0;
};
REGISTER_WINDOW(UILevelChallengeActivationController);

}  // namespace
