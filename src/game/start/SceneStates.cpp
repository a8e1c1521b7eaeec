/*
 * Puts the loading scene, the title, the home and a level on the screen, and clears up when they
 * are left. The loading state cleans up a level that came before it, empties the caches, loads its
 * scene and hands the arguments to that scene's controller a frame later. The home frees its
 * windows, tweens and atlases in Exit, whereas a level keeps them until the loading state calls
 * CleanUp. A level begins through a flag that StartLevel sets and Update redeems once there is a
 * board.
 */
#include "scenes/SceneStates.h"
#include "tilegame/GameApp.h"

#include "activity/ActivitySubSystem.h"
#include "assets/ResourcesManager.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "core/timers/TimeScheduler.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/objects/Scenes.h"
#include "engine/time/Tween.h"
#include "engine/ui/Touch.h"
#include "game/loading/LoadingController.h"
#include "game/title/LoginController.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/MirelBI.h"
#include "scenes/Main.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UITransitionController.h"
#include "util/CameraManager.h"

namespace {

// Frees the atlases that only the scene being left has used.
void UnloadAtlases(const std::function<bool(const std::string&)>& belongsToScene, const char* nameOfScene) {
    auto& resources = ResourcesManager::Instance();
    // Either test is enough: an atlas goes when the table assigns it to the scene, or when its
    // name merely contains the given text.
    for (const std::string& atlas : resources.GetAllCachedAtlasName())
        if (belongsToScene(atlas) || atlas.find(nameOfScene) != atlas.npos)
            resources.UnloadSpriteAtlasImmediateVariant(atlas);
}

// ActivityNone gives null without a question to the subsystem, so callers need one test for null
// whether there was no event or it is gone.
Activity* RunningEvent(ActivityType type) {
    return type == ActivityType::ActivityNone ? nullptr : ActivitySubSystem::Instance().GetActivity(type);
}

}  // namespace

// ---- Loading ----

void SceneFsmLoading::Enter(const Args& objs) {
    DebugUtil::Log("Loading Fsm");
    const auto parm = objs.Get<std::shared_ptr<EnterWorldParm>>(1, nullptr);
    // With a curtain the scene is loaded in its callback, which keeps a copy of the arguments,
    // since the reference may not last that long. This way shows no loading screen and sends no
    // funnel event.
    if (parm && parm->UseMiddleTransition)
        return UITransitionController::Show(Bound(this, [this, objs] { LoadLoadingScene(objs); }));

    UIManager::Instance().ShowLoading();
    LoadingController::ClearScreen();
    LoadLoadingScene(objs);
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_LOADING);
}

void SceneFsmLoading::LoadLoadingScene(const Args& objs) {
    // The level is cleaned while its board still stands, and before the cache is emptied, because
    // CleanUp finds its atlases in the list of cached ones.
    if (mTarget->GetPreSceneType() == SceneType::TileGame) SceneFsmTileGame::Instance().CleanUp();
    ResourcesManager::Instance().UnLoadAllCache();
    Scenes::Load(LoadingController::SceneNames(SceneType::Loading));
    mTarget->Start(HandOver(objs));
}

// Takes the arguments by value, since a routine that waits can outlast what a reference points to.
Routine SceneFsmLoading::HandOver(Args objs) {
    // The flag is up only during the one frame of waiting. A second hand-over that begins in that
    // frame ends here, and its arguments reach nobody.
    if (m_IsLoading_) {
        DebugUtil::LogError("SceneFsmLoading:LoadScene  other loading is in progress!");
        co_return;
    }
    m_IsLoading_ = true;
    // The loading scene is not open yet in the frame that asks for it, so its controller can be
    // found only in the next one.
    co_await NextFrame();
    m_IsLoading_ = false;
    if (LoadingController* controller = LoadingController::OnStage())
        controller->SetThroughParm(objs);
    else
        DebugUtil::LogError("the loading scene has no LoadingCtr");
}

// ---- Login ----

void SceneFsmLogin::Enter(const Args&) {
    auto& windows = UIManager::Instance();
    // Has to come before the title is opened, or it would close that as well.
    windows.CloseAllWindows();
    windows.HideLoading();
    windows.OpenHomeWindow(UINameConst::UILogin);
}

void SceneFsmLogin::Exit() {
    // The loading screen is up before the windows go, so that the player sees no bare scene in
    // between.
    UIManager::Instance().ShowLoading();
    UIManager::Instance().CloseAllWindows();
}

// ---- Home ----

void SceneFsmHome::Enter(const Args&) {
    DebugUtil::Log("Enter SceneFsmHome");
    ActivitySubSystem::Instance().ComeHome();

    // A game that began with a level has not passed the title.
    if (!RoomManager::Instance().Inited()) LoginController::DoSomeInit();

    // A player who comes back from an event that has a room of its own sees that one.
    const ActivityType event = std::exchange(m_ReturnActivity_, ActivityType::ActivityNone);
    // The exchange above has emptied m_ReturnActivity_, so an event counts for one return only. If
    // its room is 12, the player comes to 12; if it has room 0 or is no longer there, the story
    // chooses the room.
    const Activity* returned = RunningEvent(event);
    const int ownRoom = returned ? returned->GetActivityRoomID() : 0;
    const int room = ownRoom > 0 ? ownRoom : StorySubSystem::Instance().RoomToComeTo();
    // The callback keeps the event's type and not the pointer, and looks it up again, because the
    // event may end while the room is being loaded. Then it takes away whichever cover is there,
    // the curtain or the loading screen.
    Main::Game().EnterGame(room, false, [event, isOwn = ownRoom > 0] {
        if (Activity* returned = isOwn ? RunningEvent(event) : nullptr) returned->Change2ActivityMain();
        if (UITransitionController* curtain = UITransitionController::CurInstance())
            curtain->TryClose({});
        else
            UIManager::Instance().HideLoading();
    });
}

void SceneFsmHome::GetHomeTexture() { CameraManager::SaveRoom2Tex(); }

void SceneFsmHome::Exit() {
    // The picture is taken while the room still stands, so this stays ahead of ExitGame.
    GetHomeTexture();
    Main::Game().ExitGame();
    Tween::KillAll();
    UIManager::Instance().RemoveSavedWindows();
    UnloadAtlases(
        [](const auto& atlas) { return HomeDataConfigManager::Instance().IsHomeSpriteAtlas(atlas); },
        "UIDecorationMainAtlas");
}

// ---- TileGame ----

SceneFsmTileGame::SceneFsmTileGame() { instance_ = this; }

void SceneFsmTileGame::Enter(const Args&) {
    // The level is held until StartLevel lifts the pause, and a start left over from an earlier
    // level is forgotten.
    m_IsPause_ = true;
    m_IsStartAsked_ = false;
    Cache4Game();
    // Below all others, and none of those that cover each other.
    UIManager::Instance().OpenTovelingWindow(UINameConst::UIGameMain, UIWindowLayer::BackGround,
                                             UIWindowType::Fixed);
    // The loading sequence has just opened the scene; the home's play button comes without it.
    if (mTarget->GetPreSceneType() != SceneType::Loading)
        Scenes::Load(LoadingController::SceneNames(SceneType::TileGame));
    Touch::SetManyFingers(true);
    EventDispatcher::Instance().AddEvent(M3GameEvent::M3_GAME_PAUSE, Bound(this, &SceneFsmTileGame::OnPause));

    // With a curtain, the level begins by the curtain's callback. Without one it begins in the
    // next frame, which also hides the loading screen.
    if (UITransitionController* curtain = UITransitionController::CurInstance())
        curtain->TryClose(Bound(this, &SceneFsmTileGame::StartLevel));
    else
        TimeScheduler::NextFrame(Bound(this, &SceneFsmTileGame::StartWithoutCurtain));
    Velmora::AudioManager::Instance().PlayMusic(
        ActivitySubSystem::Instance().ChangeTileGameMusic("BGM_Level_1"), true);
}

// The board comes with its scene, which opens at the end of this frame.
void SceneFsmTileGame::StartWithoutCurtain() {
    StartLevel();
    UIManager::Instance().HideLoading();
}

// The level's scene may still be on the way, so the board is told in the next frame.
void SceneFsmTileGame::StartLevel() {
    m_IsStartAsked_ = true;
    m_IsPause_ = false;
}

void SceneFsmTileGame::OnPause(const BaseEvent& event) {
    // The cast is to a reference and throws std::bad_cast for another kind of event, so whoever
    // sends M3_GAME_PAUSE must send an EventData. Its Boolean is true to pause and false to go on.
    m_IsPause_ = dynamic_cast<const EventData&>(event).Boolean;
}

void SceneFsmTileGame::Update(float deltaTime) {
    M3GameManager* board = M3GameManager::Instance();
    // The board is tested first: without one the exchange does not run, and the request stays for
    // a later frame. Once it is redeemed the flag is down, so each request starts the level once.
    if (board && std::exchange(m_IsStartAsked_, false)) board->StartLevel(false);
    if (Pause()) return;
    if (board) board->GameUpdate(deltaTime);

    auto& level = LevelDataModel::Instance();
    const bool isTimed = level.CurLevelType() == LevelType::FastCrash;
    // A timed level's clock stands still until the board sets StartCountDown; other levels run on
    // even without a board. Exactly 0 seconds left already counts as time up.
    if (!isTimed || (board && board->StartCountDown)) level.Update(deltaTime);
    if (isTimed && board && board->FastCrashLeftTime() <= 0) level.GameTimeUp();
}

// Undoes only the listener and the touch setting from Enter. The board, the windows and the
// atlases stay until CleanUp.
void SceneFsmTileGame::Exit() {
    EventDispatcher::Instance().RemoveEvent(M3GameEvent::M3_GAME_PAUSE,
                                            Bound(this, &SceneFsmTileGame::OnPause));
    Touch::SetManyFingers(false);
}

void SceneFsmTileGame::CleanUp() {
    // Tweens end first, so that none still moves a tile that is back in the pool.
    Tween::KillAll(true);
    // The tiles go back to their pool before their scene takes them with it.
    if (M3GameManager* board = M3GameManager::Instance()) board->CleanLevel();
    UIManager::Instance().RemoveSavedWindows();
    UnloadAtlases(
        [](const auto& atlas) { return HomeDataConfigManager::Instance().IsTileSpriteAtlas(atlas); },
        "UITileAtlas");
}

void SceneFsmTileGame::Cache4Game() {
    // The pool and the current tile atlas are asked for on the way in, before the level is
    // started.
    GameApp::Current->ObjectPoolMgr().GetSceneObjectPool("GamePrefabs/Match3/M3Item", 100);
    ResourcesManager::Instance().LoadSpriteAtlasVariant(InventorySubSystem::Instance().CurTileAtlasName());
}
