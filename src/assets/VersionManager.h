#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/formats/VersionInfo.h"
#include "framework/Manager.h"

// What the server says of this program's age.
enum class AppUpdateResult { Newest = 0, Suggested = 1, Force = 2 };

// Knows which bundles the player has and which the resource server offers. It installs those that came with
// the game, keeps them through the game's own updates, and puts a damaged one right. Its record of what the
// player has, the local version file, must never claim a bundle that isn't there: nobody would fetch it.
class VersionManager : public Manager<VersionManager> {
public:
    bool OfflineMode = false;  // Only the manager sets it: no server is asked.
    bool ProtectMode = false;

    void InitImmediately() override;

    // ---- Both version files (VersionManager.cpp) ----

    // Reads both; the callback hears whether the server's could be had. The game can go on either way.
    void LoadVersionFile(std::function<void(bool)> callback);
    Routine LoadLocalVersionFile(std::function<void()> callback);
    Routine LoadRemoteVersionFile(std::function<void(bool)> callback);
    bool IsVersionInfoValid() const;
    // Whether the record has been read in this run. Until then a missing bundle is no fault: it may just not
    // be installed yet.
    bool IsLocalVersionFileLoaded() const { return isLocalVersionFileLoaded_; }

    // What the record says of a bundle; an empty entry when it doesn't know it.
    AssetBundleInfo GetAssetBundleInfo(const std::string& bundleKey) const;
    const VersionItemInfo* GetGroupVersion(const std::string& groupName) const;
    // What has to be fetched of a group, or for one of its bundles: bundle keys with the MD5 of the new
    // files.
    OrderedMap<std::string> GetUpdateFilesDict(const std::string& groupName,
                                               const std::string& bundleKey) const;
    // Notes that these bundles are here now as the server has them.
    void RefreshRemoteToLocal(const std::vector<std::string>& bundleKeys);
    // The address of a bundle; empty when no server offers it.
    std::string GetRemoteAssetBundleUrl(const std::string& bundleKey) const;
    std::string RemoteVersionFileName() const;
    std::string GetResRootVersion() const;
    std::string GetResDesplayVersion() const;  // As players see it: "v1.0.0".
    void SaveVersionFile();

    // ---- Installation (VersionManager.Install.cpp) ----

    bool IsFirstInstall() const;
    // Whether the player's bundles come from another build than this program.
    bool IsNeedPatchVersionAfterOverLayInstall() const;
    // Deletes what this build has differently, keeps the rest, and installs what is missing.
    Routine PatchVersionAfterOverLayInstall();
    // Installs the bundles that came with the game, once for each build. Newer ones stay.
    Routine CheckInInitialPacketExport(bool forceExport);
    // How much of the running installation is done, from 0 to 1.
    float ExportProgress() const { return exportProgress_; }
    // Puts the bundle that came with the game in the place of a missing or damaged one; true when the player
    // has a whole one now. Without a packaged one the damaged file goes, so that the next update fetches it
    // anew. Tried once for each bundle in a run, and never before the record has been read.
    bool RestoreBundle(const std::string& bundleKey);
    // Reads "2020.3.34f1" as 2020, 3, 34; what is missing stays as it was.
    static void GetEngineVersion(std::string_view text, int& major, int& middle, int& minor);

    // ---- With a server (VersionManager.Online.cpp) ----

    // Asks the server about this program's age; the callback hears it once.
    void CheckAppVersion(std::function<void(AppUpdateResult)> callback, float waitTime);
    void CheckAppVersionSync(std::function<void(AppUpdateResult)> callback);
    void StartOfflineMode();
    void EndProtect();

private:
    bool isLocalVersionFileLoaded_ = false;
    float exportProgress_ = 0;
};
