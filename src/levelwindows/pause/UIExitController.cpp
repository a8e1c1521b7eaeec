#include "config/localization/LocalizationManager.h"
#include "engine/system/Program.h"
#include "game/scenes/ClientMgr.h"
#include "levelwindows/LevelWindow.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// The level counts as lost, and the player goes home, or leaves the game.
void QuitLevel(const char* interstitial, bool endsGame) {
    if (LevelDataModel::Instance().IsOver()) return;
    LevelDataModel::Instance().GameForceQuit();
    if (endsGame) return Program::Quit();
    auto trip = std::make_shared<EnterWorldParm>();
    trip->UseMiddleTransition = true;
    trip->IntPos = interstitial;
    ClientMgr::Instance().BeforeEnterWorld(trip);
}

// Whether the player really wants to leave the level, and what that costs him. Opened with `true`, it ends
// the game as well: he has closed its window.
class UIExitController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("Root/ButtonClose", Bound(this, &UIExitController::OnCloseClick));
        BindEvent("Root/ButtonPlayOn", Bound(this, &UIExitController::OnCloseClick));
        BindEvent("Root/ButtonExit", Bound(this, &UIExitController::GiveUp));
    }

    void OnOpenWindow(const Args& objs) override {
        LevelWindow::OnOpenWindow(objs);
        endsGame_ = objs.Get(0, false);
        const char* price = Price();
        for (const char* group : {"Root/LoseEnergyGroup", "Root/UnLimitEnergyGroup",
                                  "Root/ActivitySummerBeachGroup", "Root/ActivityChristmasGroup"})
            CommonUtils::SetVisible(GetItem(group), group == std::string_view(price));
        SetText("Root/UnLimitEnergyGroup/TextHint",
                LocalizationManager::Instance().GetLocalizedString("&key.Train_tile_exit_txt"));
    }

    // The group that tells what the player loses.
    static const char* Price() {
        const auto& level = LevelDataModel::Instance();
        if (level.LevelActivityType == ActivityType::SummerBeach) return "Root/ActivitySummerBeachGroup";
        if (level.LevelActivityType == ActivityType::Christmas2021) return "Root/ActivityChristmasGroup";
        return level.HasPaidEnergy() ? "Root/LoseEnergyGroup" : "Root/UnLimitEnergyGroup";
    }

    void GiveUp() {
        const bool ends = endsGame_;
        if (!LevelDataModel::Instance().CurLevelChest)
            return Leave([ends] { QuitLevel(ConstDefine::InGamePauseQuit, ends); });
        Leave([ends] {
            OpenThen(UINameConst::UILoseChest, [ends] { QuitLevel(ConstDefine::InGameLoseBoxUIQuit, ends); });
        });
    }

    bool endsGame_ = false;
};
REGISTER_WINDOW(UIExitController);

}  // namespace
