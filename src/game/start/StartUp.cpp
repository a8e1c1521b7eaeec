/*
 * Holds the first steps of several subsystems: the services and their scene object, the settings,
 * the order of the back key, the stamp of the first run and the facts about the build.
 * SDKManagerPack adds the ResourcesManager in Init, and the atlas handler from its Start leans on
 * it. GameStartWarmer ends by giving the scene machine its first state, so whatever the first
 * scene needs must be ready by then.
 */
#include "game/start/StartUp.h"

#include "assets/DownloadManager.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "core/events/EngineSubject.h"
#include "core/events/EventDispatcher.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "game/loading/LoadingController.h"
#include "game/scenes/SceneFsm.h"
#include "network/MirelBI.h"
#include "network/NetworkSubSystem.h"
#include "plugins/SDK.h"
#include "plugins/iOSATTManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/BackEventManager.h"
#include "ui/UIManager.h"
#include "ui/settings/SetModel.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/SceneObjectFactory.h"
#include "util/TableManager.h"
#include "util/Utils.h"

SDKManagerPack::SDKManagerPack() : go_(&SceneObjectFactory::Create(true)) {}

void SDKManagerPack::Init() {
    DebugUtil::LogEnable = true;
    go_->name = "Framework.SDKManagerPack";
    go_->Add<ResourcesManager>();
    go_->Add<EngineSubject>();
    // Other threads bring their notices to these two, and can't make them.
    EventDispatcher::Instance();
    EventSpawner::Instance();
    TableManager::Instance().InitLocation("configs/home");
    DebugUtil::Log("iOSATTManager.Instance.SetForbidAutoModeState(true);");
    iOSATTManager::Instance().SetForbidAutoModeState(true);
    SDK::Instance().Initialize(false);
    Utils::GetADIDByPlatformAsync(Bound(this, &SDKManagerPack::GetID));
    DownloadManager::Instance().SetMaxDownloadsCount(1);
}

void SDKManagerPack::Start() {
    if (!NetworkSubSystem::Instance().UseNetwork()) VersionManager::Instance().StartOfflineMode();
    Atlases::SetMissingHandler(
        [](const std::string& atlas) { return ResourcesManager::Instance().LoadSpriteAtlasVariant(atlas); });
}

void SDKManagerPack::Release() {
    // Taken out first, since the handler would otherwise outlast the ResourcesManager on go_.
    Atlases::SetMissingHandler({});
    SceneObjectFactory::Destroy(go_.Get());
}

// Runs when the platform has answered the request from Init. Until then AdvertisingId is empty,
// and an error does not keep the id from being stored.
void SDKManagerPack::GetID(const std::string& advertisingId, bool trackingEnabled, const std::string& error) {
    AdvertisingId = advertisingId;
    DebugUtil::Log("advertisingId {0} {1} {2}", advertisingId, trackingEnabled ? "True" : "False", error);
}

void GameSettingSubSystem::Start() {
    SetModel::Instance().Init();
    Touch::SetManyFingers(false);
}

// While the game loads, only the loading screen. Then the windows, and when it is for none of them, the
// player may want to leave.
void UISubSystem::Init() {
    UIManager::Instance();
    // True means that the key is used up. While a loading controller is on stage it is true
    // whatever OnBackButton did, so the windows behind it don't hear the key.
    const auto load = [] {
        LoadingController* loading = LoadingController::OnStage();
        if (loading) loading->OnBackButton();
        return loading != nullptr;
    };
    BackEventManager::Subscribe(load, 0, "loading");
    BackEventManager::Subscribe([] { return UIManager::Instance().Back(); }, 1, "windows");
    BackEventManager::Subscribe([] { return BackEventManager::Instance().HandleBackAction(); }, 2, "leave");
}

void GameStartWarmer::Start() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    // A reference into the stored record, so the assignment below changes the record itself. With
    // the clock at 4000, a stamp of 0 or 5000 becomes 4000, and one of 3000 stays.
    auto& firstRun = saved->LocalFirstRunTimeStamp;
    // One that is still to come was written while the clock was wrong.
    if (firstRun == 0 || firstRun > Clock::WallTime()) firstRun = Clock::WallTime();
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_LAUNCH_APP);
    // Comes last, because from here on the scenes take over.
    SceneFsm::Instance().InitState();
}

namespace {

// Reading and writing share this key. Another name would lose the flag that is already stored on
// players' devices.
constexpr const char* exceptTagKey = "PlayerPrefs_TimeLimit_ExceptTag";

}  // namespace

int PreloadSubSystem::ExceptTag() const { return int(Preferences::GetInt(exceptTagKey)); }
void PreloadSubSystem::SetExceptTag(int tag) { Preferences::SetInt(exceptTagKey, tag); }

const AppInfo& AppInfo::Instance() {
    // Read at the first call and kept until the program ends, so later changes to the settings are
    // not seen.
    static const AppInfo info = Settings::Read<AppInfo>("Settings/AppInfo");
    return info;
}
