#include "levelwindows/PriceOfLosing.h"
#include "levelwindows/pause/LeaveQuestion.h"
#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

class UIExitController : public LeaveQuestion {
    void PrivateAwake() override {
        BindEvent("Root/ButtonClose", Bound(this, &UIExitController::OnCloseClick));
        BindEvent("Root/ButtonPlayOn", Bound(this, &UIExitController::OnCloseClick));
        BindEvent("Root/ButtonExit", Bound(this, [this] { LeaveLevel(ConstDefine::InGamePauseQuit); }));
    }

    void OnOpenWindow(const Args& objs) override {
        LeaveQuestion::OnOpenWindow(objs);
        const char* price = Price();
        for (const char* group : {"Root/LoseEnergyGroup", "Root/UnLimitEnergyGroup",
                                  "Root/ActivitySummerBeachGroup", "Root/ActivityChristmasGroup"})
            CommonUtils::SetVisible(GetItem(group), group == std::string_view(price));
        SetText(std::string(price) + "/TextHint", PriceOfLosing());
    }

    // The group that tells what the player loses.
    static const char* Price() {
        const auto& level = LevelDataModel::Instance();
        if (level.LevelActivityType == ActivityType::SummerBeach) return "Root/ActivitySummerBeachGroup";
        if (level.LevelActivityType == ActivityType::Christmas2021) return "Root/ActivityChristmasGroup";
        return level.HasPaidEnergy() ? "Root/LoseEnergyGroup" : "Root/UnLimitEnergyGroup";
    }
};
REGISTER_WINDOW(UIExitController);

}  // namespace
