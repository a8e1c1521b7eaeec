#include "storage/StorageManager.h"

#include <fmt/format.h>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/NumberIn.h"
#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "network/DeviceHelper.h"
#include "storage/StorageTree.h"
#include "util/DebugUtil.h"
#include "util/RijndaelManager.h"
#include "util/Utils.h"
#include "util/formats/Base64.h"

namespace {

REGISTER_COMPONENT(StorageManager);

constexpr const char* treeKey = "StorageData";
constexpr const char* localVersionKey = "StorageVersion";
constexpr const char* playedVersionKey = "PlayedVersion";
constexpr const char* acknowledgedVersionKey = "RemoteStorageVersion";
constexpr const char* offeredVersionKey = "RemoteVersionLocal";
constexpr const char* openChoiceKey = "ProgressChoiceOpen";

std::string TextOf(const StorageTree& tree, bool withNulls) {
    static std::size_t longest = 0;  // The next text is hardly longer than this one.
    std::string text;
    text.reserve(longest + 1024);
    StorageWriter writer(text, withNulls);
    tree.Write(writer);
    longest = std::max(longest, text.size());
    return text;
}

// Enciphered on the way to the disk.
void Keep(const char* key, std::string text) {
    Preferences::SetText(key, std::move(text),
                         [encipher = RijndaelManager::Instance().Encipherer()](const std::string& plain) {
                             return Base64::Encode(encipher(plain));
                         });
}

// An older game passes on when the player did something last, but doesn't renew it. He did so before it saved
// last, and hardly long before.
bool ReadProgress(std::string_view text, StorageTree& tree) {
    if (!ReadStorage(text, tree)) return false;
    StorageCommon& common = tree.Common;
    if (common.PlayedDeeds != common.Deeds) common.PlayedAt.Stamp(common.UpdatedAt);
    common.PlayedDeeds.Stamp(common.Deeds);
    return true;
}

std::uint64_t StoredVersion(const char* key) {
    const auto version = NumberIn<std::uint64_t>(Utils::ReadFromLocal(key, "0"));
    if (!version) throw std::runtime_error("the text is no number");
    return *version;
}

}  // namespace

StorageManager::StorageManager() = default;
StorageManager::~StorageManager() = default;

void StorageManager::Init() {
    if (tree_) return;
    tree_ = std::make_unique<StorageTree>();
    Program::AddFarewell([self = Ref<StorageManager>(this)] { return !self || self->SayFarewell(); });
    // What can't be read makes room for its copy, until a tree is read or there is none. Where only its
    // version is found, it lies there under a damaged name.
    while ((Preferences::Has(treeKey) || Preferences::Has(localVersionKey)) && !ReadTree()) continue;
    isUnsaved_ = !ReadVersions();
    savedVersion_ = LocalVersion;
    if (!Preferences::Has(treeKey)) return;
    if (!isUnsaved_) Preferences::KeepCopy();
    onRebuild();
}

bool StorageManager::ReadTree() {
    std::string fault = "it holds none";
    try {
        const std::string text = Utils::ReadFromLocal(treeKey, "");
        DebugUtil::Log("the save has {0} bytes", text.size());
        StorageTree stored;
        if (ReadProgress(text, stored)) {
            tree_->TakeOver(stored);
            return true;
        }
    } catch (const std::exception& error) {
        fault = error.what();
    }
    Preferences::FallBack(fmt::format("the player's progress ({})", fault));
    return false;
}

// Without them the server can't tell whose progress is newer, and the player is asked.
bool StorageManager::ReadVersions() {
    try {
        if (Preferences::Has(treeKey) && !Preferences::Has(localVersionKey))
            throw std::runtime_error("it is missing");
        LocalVersion = StoredVersion(localVersionKey);
        playedVersion_ = Preferences::Has(playedVersionKey) ? StoredVersion(playedVersionKey) : LocalVersion;
        remoteVersionACK_ = StoredVersion(acknowledgedVersionKey);
        remoteVersionSYN_ = StoredVersion(offeredVersionKey);
        wasChoiceOpen_ = StoredVersion(openChoiceKey) != 0;
        if (playedVersion_ == 0) tree_->Common.Deeds.Stamp(std::max<int>(tree_->Common.Deeds, 0));
        return true;
    } catch (const std::exception& error) {
        DebugUtil::LogError("the version of the save can't be read and begins at 0: {0}", error.what());
        LocalVersion = remoteVersionACK_ = remoteVersionSYN_ = 0;
        playedVersion_ = 1;
        return false;
    }
}

StorageBase* StorageManager::Find(const std::type_info& type) const {
    if (!tree_) return nullptr;
    StorageBase* const records[] = {&tree_->Common, &tree_->Main, &tree_->Tovel, &tree_->M3Game};
    for (StorageBase* record : records)
        if (typeid(*record) == type) return record;
    return nullptr;
}

void StorageManager::CountChange(bool saves, bool uploads) {
    if (!HasInstance()) return;
    StorageManager& manager = Instance();
    ++manager.LocalVersion;
    if (manager.playedFrame_ == Clock::FrameCount()) manager.playedVersion_ = manager.LocalVersion;
    manager.SyncForce |= saves;
    manager.SyncForceRemote |= uploads;
}

void StorageManager::MarkUnsaved() {
    if (HasInstance()) Instance().isUnsaved_ = true;
}

// The timers run in real time: a game that stutters or stands still has to save all the same.
void StorageManager::LateFrame() {
    if (!tree_) return;
    sinceSave_ += Clock::RealFrameTime();
    const bool hasChanged = isUnsaved_ || LocalVersion > savedVersion_;
    if (SyncForce || (hasChanged && sinceSave_ > localInterval_)) SaveToLocal();
    RefreshDevice();
    MoveServerCopy();
}

// Tree and versions are written in one frame, and so reach the disk together: a newer answer of the server
// beside an older tree would lay old progress over new.
void StorageManager::SaveToLocal() {
    if (!tree_) return;
    tree_->Common.UpdatedAt.Stamp(DeviceHelper::CurrentTimeMillis());
    SaveTree(treeKey);
    Utils::SaveToLocal(localVersionKey, std::to_string(LocalVersion));
    Utils::SaveToLocal(playedVersionKey, std::to_string(playedVersion_));
    Utils::SaveToLocal(acknowledgedVersionKey, std::to_string(remoteVersionACK_));
    Utils::SaveToLocal(offeredVersionKey, std::to_string(remoteVersionSYN_));
    Utils::SaveToLocal(openChoiceKey, IsChoiceOpen() ? "1" : "0");
    savedVersion_ = LocalVersion;
    isUnsaved_ = SyncForce = false;
    sinceSave_ = 0;
    for (Callback<>& callback : std::exchange(afterSave_, {})) Preferences::AfterWritten(std::move(callback));
}

void StorageManager::SaveTree(const char* key) const {
    std::string text = TextOf(*tree_, false);
    DebugUtil::Log("saving {0} bytes, version {1}", text.size(), LocalVersion);
    Keep(key, std::move(text));
}

void StorageManager::KeepReplaced(std::string text) const { Keep(replacedTreeKey, std::move(text)); }

void StorageManager::AfterSaved(Callback<> callback) {
    afterSave_.push_back(std::move(callback));
    SyncForce = true;
}

// The marks are part of the progress, and go with it to the player's other devices. Only the first one stands
// beside it: whatever takes the place of this progress has long begun.
bool StorageManager::RunOnce(const std::string& name, const std::function<void()>& action) {
    StorageList<std::string>& marks = tree_->Main.RunOnce;
    const bool isBeginning = name == Beginning;
    if (isBeginning ? Preferences::Has(name) : marks.Contains(name)) return false;
    action();
    if (isBeginning)
        Preferences::SetText(name, "True");
    else
        marks.Add(name);
    SaveToLocal();
    return true;
}

std::string StorageManager::ToJson() const { return tree_ ? TextOf(*tree_, true) : "{}"; }

bool StorageManager::ReplaceTree(std::string_view text, std::uint64_t version) {
    StorageTree fresh;
    if (!tree_ || !ReadProgress(text, fresh)) return false;
    SaveTree(replacedTreeKey);
    // Pushes go to this device, whoever plays on it.
    const std::string pushId = tree_->Common.FirebaseInstanceId;
    KeepIdentity(fresh);
    Replace(fresh, version, pushId);
    onRebuild();
    return true;
}

// The device stays the one that it is, and whoever has signed in has done so also where other progress
// doesn't know of it.
void StorageManager::KeepIdentity(StorageTree& fresh) const {
    StorageCommon &own = tree_->Common, &other = fresh.Common;
    const auto keep = [](const auto& known, auto& field) {
        if (!known->empty()) field.Stamp(known.Get());
    };
    keep(own.DeviceId, other.DeviceId);
    const bool isSomebodyElse = other.PlayerId != 0 && other.PlayerId != own.PlayerId;
    if (isSomebodyElse || !other.FacebookId->empty()) return;
    keep(own.FacebookId, other.FacebookId);
    keep(own.FacebookName, other.FacebookName);
    keep(own.FacebookEmail, other.FacebookEmail);
}

// The old records get the new values, so whoever holds one sees them at once. Records in lists and maps are
// new ones: their holders listen to the event and look them up again.
void StorageManager::Replace(StorageTree& fresh, std::uint64_t version, const std::string& pushId) {
    tree_->TakeOver(fresh);
    sitting_.clear();
    LocalVersion = playedVersion_ = remoteVersionACK_ = remoteVersionSYN_ = version;
    playedFrame_ = -1;
    if (!pushId.empty()) tree_->Common.FirebaseInstanceId = pushId;
    EventManager::Instance().Trigger<ProfileReplacedEvent>().Data(tree_->Common.PlayerId == 0).Trigger();
    SaveToLocal();
}

void StorageManager::SetRemoteVersionACK(std::uint64_t version) {
    DebugUtil::Log("[storage] changed remote_verion_ack to {0}", version);
    remoteVersionACK_ = version;
    SyncForce = true;
}

void StorageManager::SetRemoteVersionSYN(std::uint64_t version) {
    DebugUtil::Log("[storage] changed remote_verion_syn to {0}", version);
    remoteVersionSYN_ = version;
    SyncForce = true;
}
