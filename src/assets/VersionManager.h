#pragma once

#include <functional>

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// What the server says of this program's age.
enum class AppUpdateResult { Newest = 0, Suggested = 1, Force = 2 };

// Knows which files the game has and which the resource server offers, and whether the game runs offline.
class VersionManager : public Manager<VersionManager> {
public:
    bool OfflineMode = false;

    // Whether the files on the device come from an older program.
    bool IsNeedPatchVersionAfterOverLayInstall() {
        return Pending("VersionManager::IsNeedPatchVersionAfterOverLayInstall", false);
    }
    Routine PatchVersionAfterOverLayInstall() {
        Pending("VersionManager::PatchVersionAfterOverLayInstall");
        co_return;
    }
    // Copies the packed files to the player's folder at the first start.
    Routine CheckInInitialPacketExport(bool forceExport) {
        Pending("VersionManager::CheckInInitialPacketExport");
        co_return;
    }
    // Reads both version files; the callback hears whether it worked.
    void LoadVersionFile(std::function<void(bool)> callback) {
        Pending("VersionManager::LoadVersionFile");
        Start(AnswerSoon([callback = std::move(callback)] { callback(true); }));
    }
    // Asks the server about this program's age.
    void CheckAppVersion(std::function<void(AppUpdateResult)> callback, float waitTime) {
        Pending("VersionManager::CheckAppVersion");
        Start(AnswerSoon([callback = std::move(callback)] { callback(AppUpdateResult::Newest); }));
    }
    void StartOfflineMode() {
        OfflineMode = true;
        Pending("VersionManager::ShouldQuiteOffline");
    }

private:
    static Routine AnswerSoon(std::function<void()> answer) {
        co_await NextFrame();
        answer();
    }
};
