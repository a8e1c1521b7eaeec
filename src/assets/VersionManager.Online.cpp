#include "assets/VersionManager.h"
#include "engine/system/Pending.h"

// What takes a server. Without one this program is the newest there is, and every request goes unanswered.

namespace {

Routine AnswerSoon(std::function<void(AppUpdateResult)> callback) {
    co_await NextFrame();
    callback(AppUpdateResult::Newest);
}

}  // namespace

void VersionManager::RequestVersionFile(const std::string& address,
                                        std::function<void(const Response&)> callback) {
    Pending("VersionManager::RequestVersionFile");
    callback({});
}

void VersionManager::CheckAppVersion(std::function<void(AppUpdateResult)> callback, float waitTime) {
    Pending("VersionManager::CheckAppVersion");
    Start(AnswerSoon(std::move(callback)));
}

void VersionManager::CheckAppVersionSync(std::function<void(AppUpdateResult)> callback) {
    Pending("VersionManager::CheckAppVersionSync");
    Start(AnswerSoon(std::move(callback)));
}

void VersionManager::StartOfflineMode() {
    OfflineMode = true;
    Pending("VersionManager::ShouldQuiteOffline");
}

void VersionManager::EndProtect() { Pending("VersionManager::EndProtect"); }
