#include "tilegame/progression/PlayEnd.h"

#include "core/audio/AudioManager.h"
#include "engine/ui/Touch.h"
#include "framework/RoutineManager.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"

bool PlayEnd::IsNear() const {
    const M3GameManager* board = M3GameManager::Instance();
    return isOffered_ || LevelDataModel::Instance().IsOver() || !board || !board->Board().CanGoOn();
}

// A cleared board is followed by a win, or by the second board.
static bool HasAllLanded() {
    const M3GameManager* manager = M3GameManager::Instance();
    return !manager || (manager->Board().Banner().IsAtRest() && !manager->Board().IsCleared());
}

void PlayEnd::Offer(Chance chance) {
    Clear();
    isOffered_ = true;
    // Not on the board, which may give way to the second one meanwhile.
    asking_ = RoutineManager::Instance().StartRoutine(Ask(chance));
}

Routine PlayEnd::Ask(Chance chance) {
    co_await Until(HasAllLanded);
    InGameLevelSubSystem::Instance().PlayerFail();
    PlaySound("sfx_level_fail");
    const bool canPay = chance.canPay();
    if (!canPay) co_await Seconds(1);  // The player sees what has happened before a window covers it.
    if (canPay)
        chance.show();
    else
        chance.giveUp();
    Touch::LetLook();  // Each try has its price, and the player was just tapping on his tiles.
}

void PlayEnd::Accept() {
    asking_.Stop();
    isOffered_ = false;
}

void PlayEnd::Clear() {
    Accept();
    if (UIGameMainController* display = UIGameMainController::Instance()) display->StopTip2Sound();
    if (UIManager::HasInstance()) UIManager::Instance().DropPopups();
}
