#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "framework/Manager.h"

class StorageBase;
class StorageTree;
namespace QuorraKit::Network::API::Protocol {
class Profile;
}

// Keeps the player's progress: the tree of saved records, and three counters that tell the server which
// version of it this is. Whatever changes is on the disk within a second, or a frame later when the change
// asks for it, and a killed game finds tree and counters as they stood together at one moment.
//
// What a feature must do: change a price and what it buys within one call. Nothing is ever saved in the
// middle of one.
class StorageManager : public Manager<StorageManager> {
public:
    using Profile = QuorraKit::Network::API::Protocol::Profile;

    StorageManager();
    ~StorageManager() override;

    // Makes a new player's tree and fills it with what this device has saved. Later calls do nothing.
    void Init();
    // Whether the save has been read.
    bool Inited() const { return tree_ != nullptr; }

    // A top-level record: StorageCommon, StorageMain, StorageTovel or StorageM3Game; none before the tree
    // exists. It stays the same object for the whole run, also when other progress takes the place of this
    // one.
    template <class T>
    Ref<T> GetStorage() const {
        return static_cast<T*>(Find(typeid(T)));
    }

    // Hands the tree over to the disk now, changed or not. Nobody waits; Preferences::Flush does.
    void SaveToLocal();
    // Calls back in the frame after everything written before this call has reached the disk. For what must
    // not be lost any more, such as a purchase that the store is about to be told of.
    void AfterSaved(Callback<> callback);
    // Runs an action that no player may see twice, such as a gift, and saves what it did together with the
    // mark that the one of this name has run. False, and nothing happens, when it ran before, on whatever
    // device of his.
    bool RunOnce(const std::string& name, const std::function<void()>& action);
    // The name of the very first action, which gives a new player what he begins with.
    static constexpr const char* Beginning = "RunOnce";

    // The tree as the server wants it.
    std::string ToJson() const;
    // Puts other progress, such as the server's, in the place of this one, which is kept beside it. False,
    // and nothing changes, when the text holds none.
    bool ReplaceTree(std::string_view text, std::uint64_t version);

    // The number of changes since the first start: the version of this tree.
    std::uint64_t LocalVersion = 0;
    // The newest version that the server holds, and the one last offered to it.
    std::uint64_t RemoteVersionACK() const { return remoteVersionACK_; }
    std::uint64_t RemoteVersionSYN() const { return remoteVersionSYN_; }
    void SetRemoteVersionACK(std::uint64_t version);
    void SetRemoteVersionSYN(std::uint64_t version);

    bool SyncForce = false;        // Save in the next frame.
    bool SyncForceRemote = false;  // Upload as soon as that is possible.
    bool syncLock = false;         // The server is being asked; one request at a time.
    bool uploadEnable = true;      // Off: nothing is sent by itself. This device saves all the same.

    // Called whenever saved progress was read, be it at the start or in the place of other.
    inline static Signal<> onRebuild;

    // ---- The server's copy: StorageManager.Server.cpp ----

    // Says whether other progress may take the place of this one at this moment. Attention hands it in, since
    // saving knows nothing of what the player is doing.
    static void SetMayReplace(bool (*mayReplace)());

    void UploadProfile();
    // After a login: finds out whether the server knows this player, and makes his profile if not. When the
    // server holds other progress, the answer may have to wait for the player's choice.
    void GetOrCreateProfile(Callback<bool> callback);
    void CreateProfile(Callback<bool> callback);
    // The server holds other progress than this device expected. Without need nobody is asked; otherwise
    // ProfileConflictEvent says so, and ServerProgress stays until he has chosen.
    void OnServerProfileConfict(const Profile& serverProfile, Callback<bool> callback);
    std::shared_ptr<const Profile> ServerProgress() const { return isDecided_ ? nullptr : conflict_; }
    // Whether it isn't settled yet which progress is the player's.
    bool InConflict() const { return conflict_ != nullptr; }
    // The player has chosen. False when the server's can't be read: then the choice stays open.
    bool ResolveProfileConfict(const Profile& serverProfile, bool useServer);
    // Another player has this progress from now on: what the server has said of it means nothing to him.
    void ForgetServer();
    // What changes in this frame is the player's own doing, not that of time or of the server, and he is
    // asked before it gives way to other progress. That is: a won level, what he wins, takes or spends, buys
    // for money, puts up in a room or chooses there, which tiles he uses, and his name. A level that he has
    // only begun is none: it costs him some energy at most.
    void NotePlay();
    // Whether the player still has to say which progress is his, be it since the last time.
    bool IsChoiceOpen() const { return wasChoiceOpen_ || ServerProgress(); }
    // When the game ends: sends what is new, and says whether the server has it, or can't be told. The other
    // devices go on from there without a question.
    bool SayFarewell();

    // ---- Called by the records ----

    // A change that the server has to hear of.
    static void CountChange(bool saves, bool uploads = false);
    // A change that only has to reach the disk.
    static void MarkUnsaved();

    void LateFrame() override;

    // ---- Spare: the game does without these ----

    // Saves, and lets go of the tree.
    void Release();
    // Makes the player a new tree, and forgets everything that the game has stored on this device.
    void ClearAll();
    // Seconds between two saves, and between two uploads, while changes come. Only more than 0 counts.
    float LocalInterval() const { return localInterval_; }
    float RemoteInterval() const { return remoteInterval_; }
    void SetLocalInterval(float seconds) {
        if (seconds > 0) localInterval_ = seconds;
    }
    void SetRemoteInterval(float seconds) {
        if (seconds > 0) remoteInterval_ = seconds;
    }
    // The player has chosen the server's progress.
    bool ResolveProfileConfictWithServer();
    // For the support: gives the player back what had to give way to other progress last. False without any.
    bool PutBackReplaced();

private:
    bool ReadTree();
    bool ReadVersions();
    void SaveTree(const char* key) const;
    void KeepIdentity(StorageTree& fresh) const;
    void Replace(StorageTree& fresh, std::uint64_t version, const std::string& pushId);
    StorageBase* Find(const std::type_info& type) const;
    void RefreshDevice();
    void UpdateStorageCommon();

    Profile Offer();
    int BeginAsking();
    bool IsLate(int asking, const Callback<bool>& callback) const;
    void MoveServerCopy();
    void Decide();
    void AskPlayer();
    void GoOnFrom(std::uint64_t version, bool hasNews);
    bool TakeServerProgress(const Profile& profile);
    void EndConflict(bool isServers);
    void KeepReplaced(std::string text) const;

    // Where the progress lies that had to give way to other.
    static constexpr const char* replacedTreeKey = "StorageDataReplaced";

    std::unique_ptr<StorageTree> tree_;
    std::uint64_t remoteVersionACK_ = 0, remoteVersionSYN_ = 0;
    std::uint64_t savedVersion_ = 0, playedVersion_ = 0;
    std::int64_t playedFrame_ = -1;
    bool isUnsaved_ = false;  // By a change that isn't counted.
    double sinceSave_ = 0;
    float localInterval_ = 1, remoteInterval_ = 30;
    std::vector<Callback<>> afterSave_;
    double sinceRefresh_ = 0, refreshInterval_ = 1;

    std::string sitting_;  // This sitting's name in the marks of Offer.
    double sinceUpload_ = 0;
    int asking_ = 0;  // The last question to the server.
    int farewells_ = 0;
    std::shared_ptr<const Profile> conflict_;
    bool isDecided_ = false;      // The server's progress comes as soon as the player is free.
    bool wasChoiceOpen_ = false;  // When the game was closed.
    Callback<bool> resolved_;
};
