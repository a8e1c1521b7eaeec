#include "assets/VersionManager.h"

#include "engine/system/Pending.h"

namespace {

REGISTER_COMPONENT(VersionManager);

Routine AnswerSoon(std::function<void()> answer) {
    co_await NextFrame();
    answer();
}

}  // namespace

void VersionManager::InitImmediately() {}

void VersionManager::LoadVersionFile(std::function<void(bool)> callback) {
    Pending("VersionManager::LoadVersionFile");
    Start(AnswerSoon([callback = std::move(callback)] { callback(true); }));
}

AssetBundleInfo VersionManager::GetAssetBundleInfo(const std::string& bundleKey) const {
    return Pending("VersionManager::GetAssetBundleInfo", AssetBundleInfo{});
}

bool VersionManager::IsNeedPatchVersionAfterOverLayInstall() const {
    return Pending("VersionManager::IsNeedPatchVersionAfterOverLayInstall", false);
}

Routine VersionManager::PatchVersionAfterOverLayInstall() {
    Pending("VersionManager::PatchVersionAfterOverLayInstall");
    co_return;
}

Routine VersionManager::CheckInInitialPacketExport(bool forceExport) {
    Pending("VersionManager::CheckInInitialPacketExport");
    co_return;
}

bool VersionManager::RestoreBundle(const std::string& bundleKey) {
    return Pending("VersionManager::RestoreBundle", false);
}

void VersionManager::CheckAppVersion(std::function<void(AppUpdateResult)> callback, float waitTime) {
    Pending("VersionManager::CheckAppVersion");
    Start(AnswerSoon([callback = std::move(callback)] { callback(AppUpdateResult::Newest); }));
}

void VersionManager::StartOfflineMode() {
    OfflineMode = true;
    Pending("VersionManager::ShouldQuiteOffline");
}
