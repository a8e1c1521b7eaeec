/*
 * Runs one loading pass as a chain of coroutines: a step ends by handing the next one to GoOn,
 * until the last one changes the scene. The steps only set the goal toProgress_, and Frame moves
 * the visible bar after it. Beside each step runs a watcher, which turns a chain that an error has
 * broken into a message and a new pass; a step that asks the player something sets isStopped_
 * instead. ClientInited and readTables_ outlive the controller, so a later pass reads the tables
 * again only when they have changed.
 */
#include "game/loading/LoadingController.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>

#include "activity/pass/BattlePassConfigManager.h"
#include "activity/tasks/DailyTaskSubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/segmentation/ChangeableConfig.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "deco/guide/GuideDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "game/loading/GoneRows.h"
#include "game/start/GameMain.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/PrivacyModel.h"
#include "network/account/AccountManager.h"
#include "scenes/ClientMgr.h"
#include "scenes/Main.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "social/DeepLinkModel.h"
#include "social/news/NewEventModel.h"
#include "tilegame/GameApp.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelOption.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/ConflictDialogManager.h"
#include "ui/RedPointCenter.h"
#include "ui/UIManager.h"
#include "ui/popups/UITransitionController.h"
#include "util/PathManager.h"

namespace {

REGISTER_COMPONENT(LoadingController);

// What the bar moves towards, in per cent, when a step has ended.
constexpr float patchVersionOver = 5;
// Between this one and configLoadOver lies resDownloadOver, 70, which stands in the header because
// Frame needs it too. The goals must rise in this order, or the bar would wait at a step that is
// already over.
constexpr float appVersionCheckOver = 10;
constexpr float configLoadOver = 85;
constexpr float nextSceneLoadOver = 90;
constexpr float resPreloadOver = 100;

// Different for different tables.
std::string TablesOnDevice() {
    const std::string& name = AssetBundleEnum::GroupNames.at(GroupEnum::Config);
    const VersionItemInfo* group = VersionManager::Instance().GetGroupVersion(name);
    std::string hashes;
    // Key and hash of each bundle go in, so a bundle that is added, dropped or altered changes the
    // string. Without a group it stays empty.
    if (group)
        for (const auto& [key, info] : group->AssetBundles) hashes += key + info.HashString;
    return hashes;
}

// A table that its reader can't cope with is of no use either.
bool IsRead(bool (*read)()) {
    // An exception counts as a failed read, so Need can offer another try instead of having the
    // whole step end.
    try {
        return read();
    } catch (...) {
        LogCaught("the reading of a table");
        return false;
    }
}

// Until the player taps anywhere.
Wait Tap() {
    // It is the lifting of a finger that counts, not the touch: one that is still held down
    // doesn't end the wait.
    return Until([] { return std::ranges::count(Touch::Fingers(), Finger::Phase::Up, &Finger::phase) > 0; });
}

}  // namespace

LoadingController* LoadingController::OnStage() {
    const SceneObject* object = SceneObject::FindActive("LoadingCtr");
    return object ? object->Get<LoadingController>() : nullptr;
}

const std::string& LoadingController::SceneNames(SceneType type) {
    // Built at the first call. Non has no entry, and at() throws for it, so a target must be known
    // before anybody asks for its scene.
    static const std::map<SceneType, std::string> names = {{SceneType::Loading, "LoadingScene"},
                                                           {SceneType::Login, "LoginScene"},
                                                           {SceneType::Home, "DecorationStart"},
                                                           {SceneType::TileGame, "TileGameScene"}};
    return names.at(type);
}

// All the arguments are kept, not just the target in the first place: the next scene gets them,
// and a retry begins its new pass with the same ones.
void LoadingController::SetThroughParm(const Args& objs) {
    parms_ = objs;
    mNextSceneType_ = objs.Get(0, SceneType::Non);
}

void LoadingController::Created() {
    auto& events = EventDispatcher::Instance();
    events.AddEvent("DOWNLOAD_ERROR", Bound(this, &LoadingController::OnDownloadError));
    events.AddEvent("PRIVACY_ACCEPTED", Bound(this, &LoadingController::OnPrivacyAccepted));
    events.AddEvent("PRIVACY_REFUSED", Bound(this, &LoadingController::OnPrivacyRefused));
    EventManager::Instance().Subscribe<ConfirmWindowEvent>(Bound(this, &LoadingController::OnConfirmWindow));
    EventManager::Instance().Subscribe<DownloadFileEvent>(Bound(this, &LoadingController::OnDownloadFile));
}

void LoadingController::Started() {
    Velmora::AudioManager::Instance().StopAllMusic();

    auto& version = VersionManager::Instance();
    if (Program::Network() == Program::Reachability::None) version.StartOfflineMode();
    DebugUtil::Log("{0}: is offline mode = {1}", "LoadingController", version.OfflineMode);
    // Counts the tip's five seconds from now. From zero, Frame would replace the tip at once in
    // any program that has run for longer than that.
    tipSince_ = Clock::RealTime();

    // A question that can't be asked keeps nobody from playing. The next start asks it.
    auto& privacy = PrivacyModel::Instance();
    // If the question opens, no step begins here, and OnPrivacyAccepted starts the chain instead.
    if (!privacy.ShouldShowPrivacy() || !privacy.TryToShowPrivacy()) GoOn(FirstRun());
}

void LoadingController::OnPrivacyAccepted(const BaseEvent&) {
    auto& privacy = PrivacyModel::Instance();
    // An acceptance that comes when nothing needs asking must not begin a second chain beside the
    // running one.
    if (!privacy.ShouldShowPrivacy()) return;
    privacy.SetPrivacyAgreed(true);
    GoOn(FirstRun());
}

void LoadingController::OnPrivacyRefused(const BaseEvent&) { PrivacyModel::Instance().TryToShowPrivacy(); }

// ---- The steps ----

void LoadingController::GoOn(Routine step) {
    // The number is taken before the step starts, since the step may call GoOn itself before Start
    // returns. FirstRun gets 1 and CheckAppVersion 2; when FirstRun ends, its watcher sees 2 > 1
    // and leaves quietly. Routines that a step merely awaits, such as LoadOnce, get no number.
    const int number = ++steps_;
    const RoutineHandle running = Start(std::move(step));
    Start(Watch(running, number));
}

// Each step begins the next one or asks the player something. One that has done neither was ended by an
// error: he reads that, and his tap begins the pass anew.
Routine LoadingController::Watch(RoutineHandle step, int number) {
    co_await step;
    if (steps_ > number || isStopped_) co_return;
    Insist(LocalizationManager::Instance().GetLocalizedString("&key.UI_loading_error_text"));
    co_await Tap();
    OnChooseRetry();
}

Routine LoadingController::FirstRun() {
    auto& version = VersionManager::Instance();
    const bool isOther =
        !SceneFsm::Instance().ClientInited && version.IsNeedPatchVersionAfterOverLayInstall();
    // Either routine is started on the VersionManager, and this step only watches its progress.
    // Files are patched after an installation over an older one, and only while the client isn't
    // initialised.
    const RoutineHandle installation = version.Start(isOther ? version.PatchVersionAfterOverLayInstall()
                                                             : version.CheckInInitialPacketExport(false));
    // The longest wait of all: the bar must not stand still in it.
    while (installation.IsRunning()) {
        toProgress_ = patchVersionOver * version.ExportProgress();
        co_await EndOfFrame();
    }
    if (isOther) toProgress_ = patchVersionOver;
    GoOn(CheckAppVersion());
}

Routine LoadingController::CheckAppVersion() {
    // Shared with the callback, which may answer after this routine has been stopped and its
    // locals are gone. The empty optional means that there is no answer yet.
    auto result = std::make_shared<std::optional<AppUpdateResult>>();
    if (VersionManager::Instance().OfflineMode)
        *result = AppUpdateResult::Newest;
    else
        VersionManager::Instance().CheckAppVersion([result](AppUpdateResult answer) { *result = answer; }, 0);
    // The answer may be there already, from offline mode or from a callback that ran within the
    // call.
    if (!*result) co_await Until([result] { return result->has_value(); });
    toProgress_ = appVersionCheckOver;
    DebugUtil::Log("OnVersionCheckOver {0}", AppUpdateResultNames[int(**result)]);
    if (*result == AppUpdateResult::Force)
        TipForcedUpdate();
    else
        GoOn(LoadResources());
}

Routine LoadingController::LoadResources() {
    co_await Until([this] { return mNextSceneType_ != SceneType::Non; });
    auto& version = VersionManager::Instance();
    // Settled before the wait, so a change of mode or network during it doesn't alter how a
    // failure is judged. Without a server to ask, a failed load is no reason to stop, and the pass
    // goes on with what is on the device.
    const bool needsServer = !version.OfflineMode && Program::Network() != Program::Reachability::None;
    auto isLoaded = std::make_shared<std::optional<bool>>();
    version.LoadVersionFile([isLoaded](bool success) { *isLoaded = success; });
    // The words appear only after a second of waiting. A quicker answer reaches EndExplanation
    // first, and the player never sees them.
    Explain("&key.UI_loading_server_text");
    co_await Until([isLoaded] { return isLoaded->has_value(); });
    EndExplanation();
    if (needsServer && !**isLoaded) co_return TipNetworkError();

    if (version.OfflineMode || !ResourceUpdateSubSystem::Instance().IsBasicResourceNeedUpdate())
        EventDispatcher::Instance().DispatchEvent(SpeedUpLoadingAnimation(3));
    else
        co_await UpdateBasicResources();
    toProgress_ = resDownloadOver;
    GoOn(LoadConfigs());
}

Routine LoadingController::UpdateBasicResources() {
    auto& resources = ResourceUpdateSubSystem::Instance();
    // Set by success, or by the failure path once the offline version file has been asked for,
    // whatever that gives. When TipNetworkError is called instead it stays false, but by then the
    // routines have been stopped and the loop below with them.
    auto isDone = std::make_shared<bool>(false);
    // What the player has is complete. If he has chosen to play with it, he isn't asked at each door whether
    // he still wants to.
    const auto failed = [this, isDone] {
        auto& version = VersionManager::Instance();
        if (!version.IsOldContentChosen()) return TipNetworkError();
        version.StartOfflineMode(true);
        version.ForgetRemoteVersionTime();
        version.LoadVersionFile([isDone](bool) { *isDone = true; });
    };
    resources.DownLoadBasicUpdateFiles([isDone] { *isDone = true; }, Bound(this, failed));
    Explain("&key.UI_loading_download_text");
    while (!*isDone) {
        // Spreads the download over the stretch from 10 to 70: half of it gives 10 + 60 * 0.5 =
        // 40.
        toProgress_ =
            appVersionCheckOver + (resDownloadOver - appVersionCheckOver) * resources.BasicDownloadProgress();
        co_await EndOfFrame();
    }
    // Has to come before LoadConfigs reads the tables, so that they aren't taken from what was
    // cached before the download.
    ResourcesManager::Instance().UnLoadAllCache();
    EndExplanation();
}

Routine LoadingController::LoadConfigs() {
    // New windows ask for words and values that older tables don't have.
    if (TablesOnDevice() != readTables_) SceneFsm::Instance().ClientInited = false;
    if (!SceneFsm::Instance().ClientInited) co_await LoadOnce();
    // LoadOnce sets the flag in its last line, so false means that it didn't get there. Leaving
    // without GoOn is what makes the watcher speak up.
    if (!SceneFsm::Instance().ClientInited) co_return;  // An error has ended it.
    if (AccountManager::Instance().HasLogin()) DeepLinkModel::Instance().TryClaimCoupons();
    NewEventModel::Instance().GetUpdateInfo();
    ChangeableConfig::Instance().FetchDataAsync(false);
    toProgress_ = configLoadOver;
    if (!VersionManager::Instance().OfflineMode && RoomManager::Instance().Inited()) co_await WaitForRoom();
    // Only the home needs a room; the title and a level open without one.
    if (mNextSceneType_ == SceneType::Home && !HasRoom()) co_return TipNetworkError();
    GoOn(LoadTargetScene());
}

// Whether there is a home to go to. Before the title nobody knows his rooms.
bool LoadingController::HasRoom() {
    const auto& rooms = RoomManager::Instance();
    return !rooms.Inited() || Main::Game().ReadyRoom(rooms.GetCurrentUnlockedRoomId()) != 0;
}

// Unless one of his rooms is as the server has it, he waits for the newest files of one.
Routine LoadingController::WaitForRoom() {
    DebugUtil::Log("Check Room Resources!!");
    auto& resources = ResourceUpdateSubSystem::Instance();
    auto& rooms = RoomManager::Instance();
    const int furthest = rooms.GetCurrentUnlockedRoomId();
    resources.CheckAllRoomRes(furthest);
    for (int room = 1; room <= furthest; ++room)
        if (resources.IsNewest4Room(room)) co_return;

    DebugUtil::LogWarning("Wait for download room");
    // A set, because both may be the same room: a player who is still in the first one waits for
    // one download, and the count below must be 1 then and not 2.
    const std::set<int> wanted = {rooms.GetRoomResID(1),
                                  rooms.GetRoomResID(rooms.CurrentInOrMaxUnlockedRoomId())};
    const auto running = std::make_shared<std::size_t>(wanted.size());
    const auto ready = std::make_shared<bool>(false);
    for (const int room : wanted)
        resources.Check4RoomRes(room, [running, ready](bool success) { --*running, *ready |= success; });
    Explain("&key.UI_loading_download_text");
    // One success is enough, even if the other download fails or is still running. Success is
    // looked at first, so a count of 0 inside the loop means that none of them worked.
    while (!*ready) {
        if (*running == 0) co_return TipNetworkError();
        // Shows the room that is furthest, between 85 and 90: at 0.4 the goal is 87. The maximum
        // with the old goal keeps it from falling back.
        for (const int room : wanted)
            toProgress_ = std::max(toProgress_, configLoadOver + (nextSceneLoadOver - configLoadOver) *
                                                                     resources.GetRoomResProgress(room));
        co_await EndOfFrame();
    }
    EndExplanation();
}

// Once, and again when there are new tables: then the rooms must not stand on rows of the old ones.
Routine LoadingController::LoadOnce() {
    // Whatever window is still open shows rows that are about to go.
    LeaveCurtain();
    UIManager::Instance().CloseAllWindows();
    auto& rooms = RoomManager::Instance();
    // Asked before Release, because the answer decides at the end whether the rooms are set up
    // again from the progress.
    const bool hadRooms = rooms.Inited();
    rooms.Release();
    // Noted before the reading. If that breaks off, the next pass still reads again, since
    // ClientInited has stayed false.
    readTables_ = TablesOnDevice();

    co_await Need(PathManager::GlobalDataConfigPath,
                  [] { return MainDataConfigManager::Instance().InitConfigs(); });
    InitIAP();
    co_await Need(PathManager::HomeDataConfigPath,
                  [] { return HomeDataConfigManager::Instance().InitConfigs(); });
    ReadHomeConfig();
    // Needs the home and the ad tables, both read by now. Run earlier, it would find no rows and
    // take the player's chosen tiles and groups for gone.
    ReplaceGoneRows();
    ReadConflictJson();
    co_await Need(PathManager::LevelConfigPath, [] { return M3ConfigManager::Instance().InitConfigs(); });
    LevelOption::Check();
    InGameLevelSubSystem::Instance().Init();
    InitTileGame();
    ClientMgr::Instance().Init();
    RedPointCenter::Instance().Init();
    DailyTaskSubSystem::Instance().Init();
    if (hadRooms) rooms.InitStorage();
    // Must stay last: whatever throws above leaves it false, and the tables count as not read.
    SceneFsm::Instance().ClientInited = true;
}

// Without this table there is no game. The screen names it, and a tap reads it again: no window is needed,
// which might be what is broken.
Routine LoadingController::Need(std::string path, bool (*read)()) {
    while (!IsRead(read)) {
        // The part after the last slash, so "a/b/home" gives "home". Without a slash rfind returns
        // npos, and npos + 1 wraps round to 0, which keeps the whole path.
        const std::string name = path.substr(path.rfind('/') + 1);
        Insist(
            LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_table_error_text", name));
        co_await Tap();
        // Drops the loaded resource, or the next try would get the same broken one again.
        ResourcesManager::Instance().ForgetRes(path);
    }
    EndExplanation();
}

// Not read through Need: an exception here ends LoadOnce, and the player gets the watcher's
// general message rather than the name of a table.
void LoadingController::InitIAP() {
    IapDataConfigManager::Instance().InitConfigs();
    PurchaseSubSystem::Instance().Init();
}

// The inventory is initialised here and again in ReplaceGoneRows, after numbers without a row have
// been dropped. The ad tables come before the subsystem that works with them.
void LoadingController::ReadHomeConfig() {
    StoryDataConfigManager::Instance().InitConfigs();
    AdDataConfigManager::Instance().InitConfigs();
    InventorySubSystem::Instance().Init();
    GuideDataConfigManager::Instance().InitConfigs();
    auto& ads = AdSubSystem::Instance();
    ads.Init();
    ads.LoadLocalRefreshedAdConfig();
    ads.RequestServerCampaignUserGroup();
    BattlePassConfigManager::Instance().InitConfigs();
}

void LoadingController::ReadConflictJson() {
    ConflictDialogManager::Instance().InitConfigs();
    LocaleConfigManager::Instance().InitConfigs();
}

void LoadingController::InitTileGame() {
    // When the tables are read again, the new game is built before the assignment destroys the old
    // one, so for a moment both exist.
    GameApp::Current = std::make_unique<GameApp>(GameMain::Instance().Owner().Find("ObjectPoolRoot"));
    GameApp::Current->Init();
}

Routine LoadingController::LoadTargetScene() {
    const auto load = Scenes::LoadInBackground(SceneNames(mNextSceneType_));
    // Holds the loaded scene back until PreloadAndSwitch lets it in; otherwise it could replace
    // this one before the atlases are there.
    load->mayFinish = false;
    while (load->progress < 0.9f && !load->hasFailed) {
        // Moves in whole per cents: a progress of 0.5 gives 85 + floor(2.5) = 87, and the loop
        // gets no further than 89. A failed load ends it too, since its progress might never reach
        // 0.9.
        toProgress_ = configLoadOver + std::floor(5 * load->progress);
        co_await EndOfFrame();
    }
    toProgress_ = nextSceneLoadOver;
    GoOn(PreloadAndSwitch(load));
}

// The one step that begins no other. StopRoutines therefore has to come before its end: it stops
// the watcher too, which would otherwise take the finished pass for a broken one.
Routine LoadingController::PreloadAndSwitch(std::shared_ptr<SceneLoad> load) {
    co_await EndOfFrame();
    auto& resources = ResourcesManager::Instance();
    if (mNextSceneType_ == SceneType::Home) resources.LoadSpriteAtlasVariant("UIDecorationMainAtlas");
    if (mNextSceneType_ == SceneType::Home || mNextSceneType_ == SceneType::Login)
        resources.LoadSpriteAtlasVariant("UICommonAtlas");
    // Above 70 Frame adds at least 1 a frame, so a bar that stands at 90 is full after at most ten
    // frames.
    toProgress_ = resPreloadOver;
    // Nobody sees the bar fill behind a curtain, so he needn't wait for it.
    while (displayProgress_ < toProgress_ && !UITransitionController::CurInstance()) co_await EndOfFrame();

    // This step is one of the routines that end here; it runs on to its own end.
    StopRoutines();
    load->mayFinish = true;
    SceneFsm::Instance().ChangeScene(mNextSceneType_, parms_);
}
