#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/formats/VersionInfo.h"
#include "framework/Manager.h"

// What the server says of this program's age.
enum class AppUpdateResult { Newest = 0, Suggested = 1, Force = 2 };
NAMES(AppUpdateResult, Newest, Suggested, Force)

// Knows which bundles the player has and which the resource server offers. It installs those that came with
// the game, keeps them through the game's own updates, and puts a damaged one right. Its record of what the
// player has, the local version file, must never claim a bundle that isn't there: nobody would fetch it.
class VersionManager : public Manager<VersionManager> {
public:
    // The record's name in the player's folder of bundles.
    static constexpr const char* versionFileName = "Version.txt";
    // The next record, while the bundles of an update go in.
    static constexpr const char* nextVersionFileName = "Version.next.txt";

    bool OfflineMode = false;  // Only the manager sets it: no server is asked.

    void InitImmediately() override;

    // ---- Both version files (VersionManager.cpp) ----

    // Reads both; the callback hears whether the server's could be had. The game can go on either way.
    void LoadVersionFile(std::function<void(bool)> callback);
    Routine LoadLocalVersionFile(std::function<void()> callback);
    Routine LoadRemoteVersionFile(std::function<void(bool)> callback);
    // Whether both are here, and the server's is not older than a day.
    bool IsVersionInfoValid() const;
    // The next load asks the server again, however new its file is.
    void ForgetRemoteVersionTime() { lastDownloadRemoteVersionTime_ = -1; }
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
    // Notes that the bundles with these keys are here now as the server has them.
    void RefreshRemoteToLocal(const std::vector<std::string>& bundleKeys);
    // Lets these bundles in, which wait beside their places, and notes them as this version file has them:
    // all or none, whenever the game ends. False when not all of them wait any more, and, with an error line,
    // when that can't be written.
    bool TakeUpdate(const VersionInfo& offered, const std::vector<std::string>& bundleKeys);
    // The address of a bundle; empty when no server offers it.
    std::string GetRemoteAssetBundleUrl(const std::string& bundleKey) const;
    static std::string RemoteVersionFileName();
    static int GetVersionCode();               // Of this build; 0 with a warning when its settings name none.
    std::string GetResDesplayVersion() const;  // As players see it: "v1.0.0".
    bool SaveVersionFile() const;              // False, with an error line, when it can't be written.

    const VersionInfo* GetRemoteVersion() const {
        return remoteVersionFile_ ? &*remoteVersionFile_ : nullptr;
    }

    // ---- Installation (VersionManager.Install.cpp) ----

    // Whether the player's bundles come from another build than this program, or from none.
    bool IsNeedPatchVersionAfterOverLayInstall() const;
    // Deletes what this build has differently, keeps the rest, and installs what is missing.
    Routine PatchVersionAfterOverLayInstall();
    // Installs the bundles that came with the game, once for each build, and again whatever was damaged since
    // the last start. Newer ones stay.
    Routine CheckInInitialPacketExport(bool forceExport);
    // Writes the record that came with the game down as the player's own.
    static bool SaveInitialVersionFileToDownloadPath();
    // How much of the running installation is done, from 0 to 1.
    float ExportProgress() const { return exportProgress_; }
    // Puts the bundle that came with the game in the place of a missing or damaged one; true when the player
    // has a whole one now. Without a packaged one the damaged file goes, so that the next update fetches it
    // anew. Tried once for each bundle in a run, never before the record has been read, and not on a full
    // disk.
    bool RestoreBundle(const std::string& bundleKey);
    // Deletes all of the player's bundles. The next start of the game installs them anew.
    void Uninstall();
    // The keys of the bundles that came with the game.
    static std::vector<std::string> InitialPacket();
    // Reads "2020.3.34f1" as 2020, 3, 34; what is missing stays as it was.
    static void GetEngineVersion(std::string_view text, int& major, int& middle, int& minor);

    // ---- With a server (VersionManager.Online.cpp) ----

    // Asks the server about this program's age, once a day. The callback hears it once: what was known before
    // when the answer takes too long. `waitTime` is how long a program that must be updated waits next time.
    void CheckAppVersion(std::function<void(AppUpdateResult)> callback, float waitTime);
    // Takes over what the server has answered: the oldest version that it still serves, as JSON.
    AppUpdateResult TakeAppVersion(const std::string& json, std::optional<float> waitTime = {});

    static bool HasResServer();  // Whether the settings name one.
    // From now on no server is asked. That ends by itself when there is a network again. A player who has
    // chosen it, because the server didn't answer, stays offline until it does.
    void StartOfflineMode(bool isChosen = false);
    // Whether the player has chosen it in this run, and not tried again since.
    bool IsOldContentChosen() const { return isOldContentChosen_; }
    void EndOfflineMode();

    // What came over the network for a version file; status 0 when nothing came.
    struct Response {
        int status = 0;
        std::string text;

        bool IsGood() const { return status >= 200 && status <= 299; }
    };
    // Asks the server for its version file. The callback hears once what came, whatever that is.
    static std::string RemoteVersionFileAddress();
    void RequestVersionFile(const std::string& address, std::function<void(const Response&)> callback);
    // Takes over what the server has answered; false when that is no version file.
    bool TakeRemoteVersionFile(const std::string& address, const Response& response);

    // ---- Spare: the game does without these ----

    const VersionInfo& GetLocalVersion() const { return localVersionFile_; }
    std::string GetResRootVersion() const;  // The server's.
    // The bundles that GetUpdateFilesDict gives, without their MD5.
    std::vector<std::string> GetUpdateFiles(const std::string& groupName, const std::string& bundleKey) const;
    std::vector<std::string> GetFilesInGroup(const std::string& groupName) const;
    // As above for one bundle of a group. A group that is updated as a whole is taken over as a whole.
    void RefreshRemoteToLocal(const std::string& groupName, const std::string& bundleKey);

    bool IsFirstInstall() const;
    // The player's record as it lies in his folder; none when it is missing or damaged.
    static std::optional<VersionInfo> LoadVersionFileInDownloadPath();
    // Whether that is missing, or from another version than the game's own.
    static bool IsNeedCopyFilesToDownloadPath();

    // As CheckAppVersion, for those who wait for the answer itself.
    void CheckAppVersionSync(std::function<void(AppUpdateResult)> callback);
    // What only the stores of phones know: here no store looks at the game first, and there is no other
    // program.
    static bool IsAppInReview() { return false; }
    static int GetIOSVersionCodeOnline() { return -1; }

    bool ProtectMode = false;  // What came with the game counts as the server's, and as new.
    // Plays with what came with the game until EndProtect, which also ends the offline mode.
    void StartProtect();
    // Plays like this, too, but also with the bundles that this file knows and the game's own doesn't.
    void StartProtectAndMergeDownloadedVersions(const VersionInfo& file);
    void EndProtect();

private:
    bool IsAppVersionKnown() const;
    void AskForAppVersion(std::function<void(AppUpdateResult)> callback, std::optional<float> waitTime);
    Routine AnswerLater(float seconds, std::function<void(AppUpdateResult)> callback);
    Routine ShouldQuiteOffline();
    void SetRemoteVersion(VersionInfo version, bool isStandIn);

    static std::string ReadBuiltInText();
    static VersionInfo ReadBuiltInVersionFile();
    // The record as it lies in the player's folder; none when it is missing or damaged.
    static std::optional<VersionInfo> ReadDownloadedVersionFile(const char* name = versionFileName);
    // Writes a file into the player's folder of bundles; false, with an error line, when that fails.
    static bool CreateFile(const std::string& name, const std::string& text);

    bool IsOutdated(const AssetBundleInfo* local, const std::string& fileName,
                    std::string_view remoteHash) const;
    OrderedMap<std::string> UpdateOfOneBundle(const std::string& groupName,
                                              const std::string& bundleKey) const;
    void Record(const VersionInfo& from, const std::vector<std::string>& bundleKeys);
    static bool FinishUpdate(const VersionInfo& next);
    void DeleteOldParts() const;

    static void ForgetInstallation();
    void DeleteOtherForms() const;
    void KeepMatchingBundles(const VersionInfo& downloaded, VersionInfo& builtIn);
    Routine DeleteWrongDownloads(std::vector<std::string> packaged);
    Routine FindWrongBundles(const VersionInfo* record, std::vector<std::string> bundleKeys,
                             std::vector<std::string>* wrong);

    VersionInfo localVersionFile_;
    std::optional<VersionInfo> remoteVersionFile_;
    // The built-in file is taken for the server's while there is none. It knows nothing of later updates.
    bool isRemoteStandIn_ = true;
    bool isLocalVersionFileLoaded_ = false;
    double lastDownloadRemoteVersionTime_ = -1;
    double lastCheckAppVersionTime_ = -1;
    AppUpdateResult versionStatus_ = AppUpdateResult::Newest;
    bool isOfflineChosen_ = false;  // Until the server speaks.
    bool isOldContentChosen_ = false;
    RoutineHandle endOfOfflineMode_;
    float exportProgress_ = 0;
    bool isDiskFull_ = false;         // The installation has had no room in this run.
    std::set<std::string> restored_;  // Tried to.
};
