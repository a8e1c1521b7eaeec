/*
 * Passes the engine's calls on to the systems concerned: frames to the scene machine and then the
 * tile game, pause and return to storage, reminders, music and advertising. The tile game is
 * reached through GameApp::Current, which Frame tests each time and Destroyed clears. A pause and
 * quitting both save the progress and report the state of the ads.
 */
#include "game/start/GameMain.h"

#include "ads/AdSubSystem.h"
#include "assets/ResourcesManager.h"
#include "core/audio/AudioManager.h"
#include "engine/data/Preferences.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "home/visit/StateInHome.h"
#include "network/MirelBI.h"
#include "plugins/NotificationSubsystem.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "tilegame/GameApp.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(GameMain);

std::string PlayingAd() { return std::to_string(AdSubSystem::Instance().PlayingAdState()); }

}  // namespace

void GameMain::Created() {
    DebugUtil::Log("GameMain Awake");
    Program::SetTargetFrameRate(60);
    Owner().KeepAcrossScenes();
    instance_ = this;
}

void GameMain::Frame() {
    // Until there is a scene machine, a frame has nothing to drive.
    if (!SceneFsm::HasInstance()) return;
    SceneFsm::Instance().UpdateCurrFSM(Clock::FrameTime());
    // ClientInited is cleared when the game starts over, which stops the ticks of the tile game.
    if (SceneFsm::Instance().ClientInited && GameApp::Current) GameApp::Current->Update(Clock::FrameTime());
}

void GameMain::FocusChanged(bool focused) {
    DebugUtil::Log("OnApplicationFocus : {0}", focused ? "True" : "False");
    if (focused) NotificationSubsystem::Instance().ClearNotifications();
}

void GameMain::PauseChanged(bool paused) {
    if (paused)
        LeaveToBackground();
    else
        ComeBack();
}

void GameMain::LeaveToBackground() {
    // The program may never come back: what was played in the last second has to be on the disk first.
    StorageManager::Instance().SaveToLocal();
    NotificationSubsystem::Instance().CreateLocalNotification();
    // Comes after the save and the reminders, so that preferences they have set are written too.
    Preferences::Flush();
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_APP_PAUSE, PlayingAd());
}

void GameMain::ComeBack() {
    Velmora::AudioManager::Instance().ResumeAllMusic();
    NotificationSubsystem::Instance().ClearNotifications();
    StateInHome& home = StateInHome::Instance();
    // Asked at every return; inside the condition, behind MayPopUp, the call could be left out.
    const bool isSkipped = AdSubSystem::Instance().CheckSkipPauseInt();
    if (!isSkipped && home.MayPopUp()) home.OfferInterstitial(ConstDefine::Back2GameFromBGInt);
}

void GameMain::Quitting() {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_APP_QUIT, PlayingAd());
    StorageManager::Instance().SaveToLocal();
}

void GameMain::LowMemory() { ResourcesManager::Instance().UnLoadAllCache(); }

void GameMain::Destroyed() { GameApp::Current = nullptr; }
