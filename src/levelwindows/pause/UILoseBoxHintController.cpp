#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "network/MirelBI.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"

namespace {

void Report(BiEventRovanti::GameEventType choice) {
    const auto& progression = InGameLevelSubSystem::Instance();
    MirelBI::SendGameEvent(choice, progression.GetLevelCountText(),
                           std::to_string(LevelDataModel::Instance().CurrLevelID()),
                           std::to_string(progression.CurLevelGroup()));
}

// A player who leaves a level with a chest is asked once more: the chest is lost as well. What follows when
// he leaves all the same is the CloseHandler; whatever else he does leads back to the board.
class UILoseBoxHintController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("Root/UI/ButtonExit", Bound(this, &UILoseBoxHintController::GiveUp));
        for (const char* button : {"Root/UI/ButtonPlayOn", "Root/UI/ButtonClose"})
            BindEvent(button, Bound(this, &UILoseBoxHintController::OnCloseClick));
        const auto& chest = LevelDataModel::Instance().CurLevelChest;
        if (chest)
            UIUtils::SetAtlasImage(GetItem<Image>("Root/UI/Middle/Box/box"), "UITileAtlas", chest->pic);
    }
    void OnCloseClick() override {
        if (!IsWindowOpened()) return;
        Report(BiEventRovanti::GAME_EVENT_LOSECHEST_PLAYON);
        Leave({});
    }
    void GiveUp() {
        if (!IsWindowOpened()) return;
        Report(BiEventRovanti::GAME_EVENT_LOSECHEST_QUIT);
        Leave();
    }
};
REGISTER_WINDOW(UILoseBoxHintController);

}  // namespace
