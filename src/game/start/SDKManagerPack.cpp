/*
 * Builds one scene object that carries the resource manager and the engine's subject, and brings
 * up events, tables, the SDK and downloads around it. Start hooks missing atlases to that resource
 * manager, and Release undoes both. The advertising id is asked for in Init but comes by callback,
 * so AdvertisingId is empty until GetID has run.
 */
#include "game/start/SDKManagerPack.h"

#include "assets/DownloadManager.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/spare/EngineSubject.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "network/NetworkSubSystem.h"
#include "plugins/SDK.h"
#include "plugins/iOSATTManager.h"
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
    // The handler goes before the object, because it calls on the ResourcesManager that go_
    // carries.
    Atlases::SetMissingHandler({});
    SceneObjectFactory::Destroy(go_.Get());
}

// An error is only logged, and the id is stored as it came, so a reader of AdvertisingId has to
// reckon with an empty one.
void SDKManagerPack::GetID(const std::string& advertisingId, bool trackingEnabled, const std::string& error) {
    AdvertisingId = advertisingId;
    DebugUtil::Log("advertisingId {0} {1} {2}", advertisingId, trackingEnabled ? "True" : "False", error);
}
