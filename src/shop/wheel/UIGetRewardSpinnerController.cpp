/*
 * Shows the prize of a turn and reports to its opener how the player decided. Claiming answers -1.
 * After a watched video the wheel is turned once more, and the answer is the new field. Either way
 * the answer goes out after the window has closed, and handing over the prize is left to the
 * opener.
 */
#include <memory>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "engine/ui/Image.h"
#include "levelwindows/victory/RewardCell.h"
#include "network/MirelBI.h"
#include "storage/resources/ResData.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"
#include "util/ConstDefine.h"

namespace {

// What the wheel has brought, and a video that turns it once more instead. Opened with the prize, and with
// whoever wants to hear where the second turn stops: -1 when he takes what he has.
class UIGetRewardSpinnerController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonGroup/ButtonClaim", Bound(this, [this] { Leave(-1); }));
        BindEvent("Root/ButtonGroup/ButtonAgain", Bound(this, &UIGetRewardSpinnerController::OnPlayRV));
        VideoButton::Bind(GetItem("Root/ButtonGroup"), "ButtonAgain", "ButtonLoadADS", ConstDefine::SpinRV);
        // Holds back taps until the appearing animation is through; OnAppearAnimFinished lets them
        // go.
        appearing_ = TouchMaskHold::Take();
    }

    void OnOpenWindow(const Args& objs) override {
        const ResData prize = objs.Get(0, ResData());
        answer_ = objs.Get(1, Callback<int>());
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::SpinRV, true);
        if (SceneObject* cell = prize.id != 0 ? GetItem("Root/RewardGroup/PropsReward") : nullptr)
            RewardCell::Fill(*cell, prize, prize.ShouldShowNum() ? prize.NumString("×") : "");
    }
    void OnAppearAnimFinished() override { appearing_.Release(); }

    void OnPlayRV() {
        // Carries the field from the callback that turns the wheel to the one that leaves. It is
        // shared, so the turn itself needs nothing of this window.
        const auto field = std::make_shared<int>(-1);
        AdSubSystem::Instance().PlayRV(ConstDefine::SpinRV,
                                       Bound(this,
                                             [this, field](bool isWatched) {
                                                 // Without a watched video the window stays and the
                                                 // player can still claim. If the second turn failed,
                                                 // the number is still -1, which means that he takes
                                                 // what he has.
                                                 if (isWatched) Leave(*field);
                                             }),
                                       [field] {
                                           constexpr auto again = AdSubSystem::SpinType::Again;
                                           *field = AdSubSystem::Instance().TurnSpin(again);
                                           MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN_DO_SPIN,
                                                                  std::to_string(int(again)));
                                       });
    }

    void Leave(int field) {
        // The answer is copied into the callback, because that runs once the window is closing and
        // shouldn't read its fields.
        CloseWindowWithinUIMgr(true, [answer = answer_, field] { answer(field); });
    }

    Callback<int> answer_;
    TouchMaskHold appearing_;
};
REGISTER_WINDOW(UIGetRewardSpinnerController);

}  // namespace
