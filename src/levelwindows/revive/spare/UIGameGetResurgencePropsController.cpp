/*
 * Sells a single revive for diamonds and leaves straight to Resurrect, so no item is added to the
 * stock in between. A player who can't pay is led to diamonds and returns through BackToRevive, to
 * the general offer. Closing is left to the inherited OnCloseClick, as nothing here overrides it.
 */
#include "levelwindows/revive/SecondChance.h"
#include "levelwindows/revive/SecondChanceWindow.h"
#include "tilegame/board/M3GameHelper.h"

namespace {

// Sells a revive to a player who has none, and uses it at once.
class UIGameGetResurgencePropsController : public SecondChanceWindow {
    void PrivateAwake() override {
        BindChoice("Root/UI/ButtonClose", Bound(this, &UIGameGetResurgencePropsController::OnCloseClick));
        BindChoice("Root/UI/ButtonBuy", Bound(this, &UIGameGetResurgencePropsController::OnBuy));
    }
    void OnOpenWindow(const Args& objs) override {
        SecondChanceWindow::OnOpenWindow(objs);
        SetText("Root/UI/Middle/UICount/TextCount", "×1");
        SetText("Root/UI/ButtonBuy/DiamondCount/Text", std::to_string(SecondChance::RevivePrice()));
    }
    void OnBuy() {
        Report(BiEventRovanti::GAME_EVENT_RELIVE_DIAMOND);
        if (SecondChance::PayRevive()) return Leave(M3GameHelper::Resurrect, true);
        Leave([] { SecondChance::FindDiamonds(SecondChance::BackToRevive); });
    }
};
REGISTER_WINDOW(UIGameGetResurgencePropsController);

}  // namespace
