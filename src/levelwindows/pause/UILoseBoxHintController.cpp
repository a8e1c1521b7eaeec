#include "levelwindows/pause/UILoseBoxHintController.h"

#include "engine/ui/Image.h"
#include "network/MirelBI.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"

namespace {

REGISTER_WINDOW(UILoseBoxHintController);

void Report(BiEventRovanti::GameEventType choice) {
    const auto& progression = InGameLevelSubSystem::Instance();
    MirelBI::SendGameEvent(choice, progression.GetLevelCountText(),
                           std::to_string(LevelDataModel::Instance().CurrLevelID()),
                           std::to_string(progression.CurLevelGroup()));
}

}  // namespace

void UILoseBoxHintController::PrivateAwake() {
    BindEvent("Root/UI/ButtonPlayOn", Bound(this, &UILoseBoxHintController::PlayOn));
    BindEvent("Root/UI/ButtonClose", Bound(this, &UILoseBoxHintController::GiveUp));
    const auto& chest = LevelDataModel::Instance().CurLevelChest;
    if (chest) UIUtils::SetAtlasImage(GetItem<Image>("Root/UI/Middle/Box/box"), "UITileAtlas", chest->pic);
}

// Nobody loses a chest by the back key.
bool UILoseBoxHintController::OnBack() {
    PlayOn();
    return true;
}

void UILoseBoxHintController::PlayOn() {
    if (!IsWindowOpened()) return;
    Report(BiEventRovanti::GAME_EVENT_LOSECHEST_PLAYON);
    Leave(OKHandler);
}

void UILoseBoxHintController::GiveUp() {
    if (!IsWindowOpened()) return;
    Report(BiEventRovanti::GAME_EVENT_LOSECHEST_QUIT);
    Leave();
}
