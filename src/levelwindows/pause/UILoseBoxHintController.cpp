/*
 * Warns that the chest goes with the level, and reports how the player decides. Both handlers act
 * only while the window is open, and report before they leave. Playing on just closes the window;
 * giving up goes through LeaveLevel of the base class, which ends the level.
 */
#include "engine/ui/Image.h"
#include "levelwindows/PriceOfLosing.h"
#include "levelwindows/pause/LeaveQuestion.h"
#include "network/MirelBI.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"
#include "util/ConstDefine.h"

namespace {

void Report(BiEventRovanti::GameEventType choice) {
    // Sends the choice with the level count, the level's id and its group.
    const auto& progression = InGameLevelSubSystem::Instance();
    MirelBI::SendGameEvent(choice, progression.GetLevelCountText(),
                           std::to_string(LevelDataModel::Instance().CurrLevelID()),
                           std::to_string(progression.CurLevelGroup()));
}

// Asks a player who leaves a level with a chest: the chest is lost as well.
class UILoseBoxHintController : public LeaveQuestion {
    void PrivateAwake() override {
        BindEvent("Root/UI/ButtonExit", Bound(this, &UILoseBoxHintController::GiveUp));
        for (const char* button : {"Root/UI/ButtonPlayOn", "Root/UI/ButtonClose"})
            BindEvent(button, Bound(this, &UILoseBoxHintController::OnCloseClick));
    }
    void OnOpenWindow(const Args& objs) override {
        // The base class has to see the arguments, or LeaveLevel wouldn't know that the game
        // should end too.
        LeaveQuestion::OnOpenWindow(objs);
        const auto& level = LevelDataModel::Instance();
        // Without a chest, the picture of the template stays.
        if (level.CurLevelChest)
            UIUtils::SetAtlasImage(GetItem<Image>("Root/UI/Middle/Box/box"), "UITileAtlas",
                                   level.CurLevelChest->pic);
        SetText("Root/UI/Middle/TextHint", PriceOfLosing::Now().text);
    }
    void OnCloseClick() override {
        if (!IsWindowOpened()) return;
        Report(BiEventRovanti::GAME_EVENT_LOSECHEST_PLAYON);
        Leave();
    }
    void GiveUp() {
        // Keeps a second tap from reporting the same decision again once the window is no longer
        // open.
        if (!IsWindowOpened()) return;
        Report(BiEventRovanti::GAME_EVENT_LOSECHEST_QUIT);
        LeaveLevel(ConstDefine::InGameLoseBoxUIQuit);
    }
};
REGISTER_WINDOW(UILoseBoxHintController);

}  // namespace
