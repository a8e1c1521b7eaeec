/*
 * Chooses the window that asks, and ends the level once the player has confirmed: he goes home, or
 * the program quits. The flag from opening is copied into the callback, which runs without the
 * window.
 */
#include "levelwindows/pause/LeaveQuestion.h"

#include "engine/system/Program.h"
#include "scenes/ClientMgr.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

static void QuitLevel(const char* interstitial, bool endsGame) {
    // A level that is over isn't given up again, and nobody is sent anywhere.
    if (LevelDataModel::Instance().IsOver()) return;
    LevelDataModel::Instance().GameForceQuit();
    if (endsGame) return Program::Quit();
    ClientMgr::Instance().BeforeEnterWorld({.UseMiddleTransition = true, .IntPos = interstitial});
}

const char* LeaveQuestion::Path() {
    return LevelDataModel::Instance().CurLevelChest ? UINameConst::UILoseChest : UINameConst::UIExitTile;
}

bool LeaveQuestion::IsOpen() { return UIManager::Instance().GetOpenedWindowByPath(Path()) != nullptr; }

void LeaveQuestion::OnOpenWindow(const Args& objs) { endsGame_ = objs.Get(0, false); }

void LeaveQuestion::LeaveLevel(const char* interstitial) {
    Leave([interstitial, ends = endsGame_] { QuitLevel(interstitial, ends); });
}
