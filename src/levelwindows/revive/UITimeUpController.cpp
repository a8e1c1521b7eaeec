/*
 * Offers more time for diamonds when the clock has run out. Prices and seconds come from the
 * global level rules, both for the labels and for the payment. A successful payment leaves with
 * AddTime as the next step, a failed one leads to diamonds and returns through BackToTime. Closing
 * shows the warning first, if there is one, and then hands over to CloseHandler.
 */
#include <fmt/format.h>

#include <string>

#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "levelwindows/revive/SecondChance.h"
#include "levelwindows/revive/SecondChanceWindow.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/TimeUtils.h"

namespace {

// The clock stands at zero. Diamonds set it going again.
class UITimeUpController : public SecondChanceWindow {
    void PrivateAwake() override {
        BindChoice("Root/UI/ButtonClose", Bound(this, &UITimeUpController::OnCloseClick));
        // The same offer exists twice in the layout, so both copies get the same action and price.
        for (const char* button : {"Root/UI/ButtonPlayOn", "Root/UI/ButtonGroup/ButtonPlayOn"}) {
            BindChoice(button, Bound(this, &UITimeUpController::OnPay4AddTime));
            SetText(std::string(button) + "/DiamondCount/Text",
                    std::to_string(Rules().FastCrashTimeUpDiamond));
        }
        const char* watch = "Root/UI/ButtonGroup/ButtonWatch";
        BindChoice(watch, Bound(this, [this] {
                       WatchThen(ConstDefine::FastCrashTimeUp, SecondChance::AddTime, true);
                   }));
        AdRewardedVideoPlacementMonitor::Bind(GetItem(watch), ConstDefine::FastCrashTimeUp);
        // With 60 in the rules, "60s" goes to InOwnUnits, and a plus is put before its result.
        const std::string time =
            "+" + TimeUtils::InOwnUnits(fmt::format("{}s", Rules().FastCrashAddTimeAtTimeUp));
        for (const char* text : {"Root/UI/IconGroup/Text", "Root/UI/ButtonPlayOn/Text"}) SetText(text, time);
        InitDialog("upset");
    }
    void OnOpenWindow(const Args& objs) override {
        SecondChanceWindow::OnOpenWindow(objs);
        ReportTilesLeft("1");
    }
    // Time isn't given for videos.
    void ShowButtons() override {
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonPlayOn"), true);
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonGroup"), false);
    }
    static const LevelGlobalJson& Rules() { return M3ConfigManager::Instance().GlobalData(); }

    void OnPay4AddTime() {
        // The same rule that labels the buttons, so he pays what he has read.
        const int price = Rules().FastCrashTimeUpDiamond;
        if (M3GameHelper::PayDiamonds(price, BiEventRovanti::ITEM_CHANGE_REASON_TIMEUP))
            return Leave(SecondChance::AddTime, true);
        Leave([] { SecondChance::FindDiamonds(SecondChance::BackToTime); });
    }
    void OnCloseClick() override {
        // During a wait AskToStay isn't reached, so the warning is kept for a press that counts.
        if (!IsWaiting() && !AskToStay()) Leave(CloseHandler, true);
    }
};
REGISTER_WINDOW(UITimeUpController);

}  // namespace
