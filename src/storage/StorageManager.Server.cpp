#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <random>
#include <span>
#include <sstream>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "protocol/ProtocolText.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "storage/StorageManager.h"
#include "storage/StorageTree.h"
#include "util/DebugUtil.h"
#include "util/formats/Sha1.h"

// The server keeps a copy of the player's progress for his other devices. What must never happen: progress
// that gives way to other progress which hasn't grown out of it, unless the player has said so.

using namespace QuorraKit::Network::API::Protocol;

namespace {

// Sittings that are marked. A player with more of them elsewhere is asked, at worst, which progress is his.
constexpr std::size_t mostMarks = 100;

constinit bool (*mayReplace)() = [] { return true; };

void Report(BiEventCommon::CommonGameEventType type, const std::vector<std::string>& params = {}) {
    BIManager::Instance().SendCommonGameEvent(type, params);
}

std::string Word(bool value) { return value ? "True" : "False"; }

bool IsLoggedIn() { return AccountManager::HasInstance() && AccountManager::Instance().HasLogin(); }

// How much the player had done when a sitting was last offered to the server. An older game didn't say.
struct Mark {
    std::string sitting;
    int deeds = -1;
};

std::vector<Mark> MarksIn(const StorageCommon& progress) {
    std::vector<Mark> marks;
    std::istringstream words(progress.Uploads.Get());
    for (std::string word; words >> word;) {
        const auto colon = word.find(':');
        marks.push_back({word.substr(0, colon)});
        if (colon != word.npos) marks.back().deeds = std::atoi(word.c_str() + colon + 1);
    }
    return marks;
}

void Write(std::span<const Mark> marks, StorageCommon& progress) {
    std::string text;
    for (const auto& [sitting, deeds] : marks.last(std::min(marks.size(), mostMarks)))
        text += fmt::format("{}:{} ", sitting, deeds);
    progress.Uploads.Stamp(text);
}

bool Holds(const std::vector<Mark>& marks, const Mark& one) {
    return std::ranges::any_of(
        marks, [&](const Mark& mark) { return mark.sitting == one.sitting && mark.deeds >= one.deeds; });
}

// How much the player has done there. Less than the last mark says means that an older game was here, which
// doesn't count: whatever he has done in that one is one deed more.
int DeedsIn(const StorageCommon& progress) {
    const auto marks = MarksIn(progress);
    const int marked = marks.empty() ? 0 : std::max(marks.back().deeds, 0);
    return progress.Deeds < marked ? marked + 1 : progress.Deeds;
}

// Whether the player has done something since the last mark, as far as there is one.
bool HasUnmarked(const StorageCommon& progress) {
    const auto marks = MarksIn(progress);
    return marks.empty() || DeedsIn(progress) > marks.back().deeds;
}

// An older game leaves no mark where the player has done something in it. So whoever gets its progress from
// the server leaves one there, the same on all devices: else each would take the other's for something new.
void MarkOlderGame(StorageCommon& progress, const std::string& json) {
    if (!HasUnmarked(progress)) return;
    std::vector<Mark> marks = MarksIn(progress);
    marks.push_back({Sha1::HashEx(json).substr(0, 16), DeedsIn(progress)});
    progress.Deeds.Stamp(marks.back().deeds);
    Write(marks, progress);
}

void Read(const Profile& server, StorageTree& tree) {
    ReadStorage(server.json(), tree);
    MarkOlderGame(tree.Common, server.json());
}

// Whether all that the player has done there, if anything, is part of this progress, or was given up for it.
bool IsIn(const StorageCommon& progress, const StorageCommon& other) {
    if (HasUnmarked(other)) return false;
    const auto marks = MarksIn(other);
    const bool isUntouched = marks.size() == 1 && marks.back().deeds == 0;
    return isUntouched || Holds(MarksIn(progress), marks.back());
}

}  // namespace

void StorageManager::SetMayReplace(bool (*newMayReplace)()) { mayReplace = newMayReplace; }

void StorageManager::NotePlay() {
    if (!tree_) return;
    tree_->Common.Deeds.Stamp(DeedsIn(tree_->Common) + 1);
    tree_->Common.PlayedAt.Stamp(DeviceHelper::CurrentTimeMillis());
    tree_->Common.PlayedDeeds.Stamp(tree_->Common.Deeds);
    playedFrame_ = Clock::FrameCount();
    playedVersion_ = LocalVersion;
}

// When the player has done something, the next offer leaves a mark in the progress, and whoever goes on from
// there, on whatever device, takes it along. So any two progresses show whether one has grown out of the
// other, whichever answers were lost. Each sitting has one mark, which grows with it.
Profile StorageManager::Offer() {
    StorageCommon& progress = tree_->Common;
    if (HasUnmarked(progress)) {
        std::vector<Mark> marks = MarksIn(progress);
        if (marks.empty() || marks.back().sitting != sitting_) {
            std::random_device chance;
            sitting_ = fmt::format("{:08x}{:08x}", chance(), chance());
            marks.push_back({sitting_});
        }
        progress.Deeds.Stamp(DeedsIn(progress));
        marks.back().deeds = progress.Deeds;
        Write(marks, progress);
    }
    Profile profile;
    profile.set_json(ToJson());
    profile.set_version(LocalVersion);
    return profile;
}

// ---- Questions to the server ----

// Only the last question counts. An answer that comes after the next one was asked is as good as lost.
int StorageManager::BeginAsking() {
    syncLock = true;
    return ++asking_;
}

bool StorageManager::IsLate(int asking, const Callback<bool>& callback) const {
    if (asking == asking_) return false;
    callback(false);
    return true;
}

void StorageManager::ForgetServer() {
    ++asking_;
    syncLock = isDecided_ = wasChoiceOpen_ = false;
    conflict_ = nullptr;
    SetRemoteVersionACK(0);
    SetRemoteVersionSYN(0);
    std::exchange(resolved_, {})(false);
}

void StorageManager::MoveServerCopy() {
    sinceUpload_ += Clock::RealFrameTime();
    if (isDecided_ && mayReplace()) Decide();

    const bool isTime = sinceUpload_ > remoteInterval_ || SyncForceRemote;
    if (!isTime || !uploadEnable || syncLock || InConflict() || LocalVersion <= remoteVersionACK_) return;
    if (!IsLoggedIn() || !APIManager::Instance().HasNetwork()) return;
    sinceUpload_ = 0;
    SyncForceRemote = false;
    UploadProfile();
}

bool StorageManager::SayFarewell() {
    const bool isAlone = !IsLoggedIn() || !APIManager::Instance().HasNetwork();
    if (!tree_ || !uploadEnable || isAlone || InConflict()) return true;
    if (syncLock) return false;
    if (LocalVersion <= remoteVersionACK_ || ++farewells_ > 2) return true;
    SyncForceRemote = true;
    return false;
}

// A request goes out once the disk knows of it: whoever is killed right after it must recognise his own
// progress when he comes back.
void StorageManager::UploadProfile() {
    if (!IsLoggedIn() || syncLock) return;
    if (remoteVersionACK_ >= remoteVersionSYN_) SetRemoteVersionSYN(LocalVersion);
    CUpdateProfile request;
    *request.mutable_profile() = Offer();
    request.set_old_version(remoteVersionACK_);
    DebugUtil::Log("start upload profile : {0} bytes", request.profile().json().size());

    const int asking = BeginAsking();
    const auto answered = [=, this, sent = LocalVersion](const SUpdateProfile& answer) {
        if (IsLate(asking, {})) return;
        syncLock = false;
        const std::uint64_t version = answer.has_profile() ? answer.profile().version() : sent;
        DebugUtil::Log("upload profile successs, version  = {0}", version);
        if (remoteVersionACK_ < version) SetRemoteVersionACK(version);
    };
    const auto failed = [=, this](ErrorCode code, const std::string& reason, const SUpdateProfile* answer) {
        if (IsLate(asking, {})) return;
        DebugUtil::LogWarning("upload profile error {0}   {1}", ValueText(code), reason);
        if (code == PROFILE_NOT_EXISTS_ERROR) {
            return CreateProfile([](bool isDone) {
                DebugUtil::Log("create profile when upload not exists result: {0}", Word(isDone));
            });
        }
        syncLock = false;
        if (code == PROFILE_VERSION_CONFLICTION_ERROR && answer && answer->has_profile())
            OnServerProfileConfict(answer->profile(), {});
    };
    AfterSaved(Bound(this, [=, this] {
        if (asking != asking_) return;
        APIManager::Instance().Send<CUpdateProfile, SUpdateProfile>(request, Bound(this, answered),
                                                                    Bound(this, failed));
    }));
}

void StorageManager::GetOrCreateProfile(Callback<bool> callback) {
    if (!IsLoggedIn()) return callback(false);
    CGetProfile request;
    request.set_old_version(remoteVersionACK_);
    const int asking = BeginAsking();
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_GET_START);

    const auto answered = [=, this](const SGetProfile&) {
        if (IsLate(asking, callback)) return;
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_GET_SUCESS);
        syncLock = wasChoiceOpen_ = false;
        callback(true);
        EventManager::Instance().Trigger<ProfileFetchedEvent>().Trigger();
    };
    const auto failed = [=, this](ErrorCode code, const std::string& reason, const SGetProfile* answer) {
        if (IsLate(asking, callback)) return;
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_GET_FAILURE, {ValueText(code), reason});
        if (code == PROFILE_NOT_EXISTS_ERROR) return CreateProfile(callback);
        syncLock = false;
        const bool isConflict = code == PROFILE_VERSION_CONFLICTION_ERROR && answer && answer->has_profile();
        if (isConflict)
            OnServerProfileConfict(answer->profile(), callback);
        else
            callback(false);
    };
    APIManager::Instance().Send<CGetProfile, SGetProfile>(request, Bound(this, answered),
                                                          Bound(this, failed));
}

void StorageManager::CreateProfile(Callback<bool> callback) {
    LocalVersion = std::max<std::uint64_t>(LocalVersion, 1);  // 0 is what a device says that has none.
    CCreateProfile request;
    *request.mutable_profile() = Offer();
    const int asking = BeginAsking();
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_CREATE_START);

    const auto answered = [=, this, version = LocalVersion](const SCreateProfile&) {
        if (IsLate(asking, callback)) return;
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_CREATE_SUCCESS);
        DebugUtil::Log("create profile success");
        syncLock = false;
        SetRemoteVersionACK(version);
        callback(true);
        EventManager::Instance().Trigger<ProfileCreatedEvent>().Trigger();
    };
    const auto failed = [=, this](ErrorCode code, const std::string& reason, const SCreateProfile*) {
        if (IsLate(asking, callback)) return;
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_CREATE_FAILURE, {ValueText(code), reason});
        DebugUtil::LogWarning("create profile failed errno = {0} errmsg = {1}", ValueText(code), reason);
        syncLock = false;
        // Who signs in while his first login is under way asks twice, and the other question has made it.
        callback(code == PROFILE_EXISTS_ERROR);
    };
    AfterSaved(Bound(this, [=, this] {
        if (IsLate(asking, callback)) return;
        APIManager::Instance().Send<CCreateProfile, SCreateProfile>(request, Bound(this, answered),
                                                                    Bound(this, failed));
    }));
}

// ---- Two progresses ----

void StorageManager::OnServerProfileConfict(const Profile& serverProfile, Callback<bool> callback) {
    const std::uint64_t version = serverProfile.version();
    DebugUtil::LogWarning(
        "profile conflict: remote_version={0} remote_version_ack={1} remote_version_local={2}, "
        "local_version={3} force={4}",
        version, remoteVersionACK_, remoteVersionSYN_, LocalVersion, Word(serverProfile.force()));
    if (callback) std::exchange(resolved_, callback)(false);
    wasChoiceOpen_ = false;
    conflict_ = std::make_shared<const Profile>(serverProfile);
    Decide();
}

// Progress gives way without a question when the other has all that was done in it. To take the server's may
// have to wait for the end of a level: whoever has won that has something to lose, so it is decided anew
// then.
void StorageManager::Decide() {
    const Profile& server = *conflict_;
    const std::uint64_t version = server.version();
    StorageTree tree;
    Read(server, tree);
    const StorageCommon &own = tree_->Common, &other = tree.Common;
    const bool hasOthers = IsIn(own, other);
    const bool isOwn = hasOthers && other.DeviceId == own.DeviceId.Get();  // The server's answer was lost.
    const bool isKnown = version == remoteVersionACK_ || (isOwn && version == remoteVersionSYN_);
    if (!server.force() && version && isKnown) {
        SetRemoteVersionACK(version);
        SetRemoteVersionSYN(version);
        isDecided_ = false;
        conflict_ = nullptr;
        return std::exchange(resolved_, {})(true);
    }

    // Whatever the server has that is newer has grown out of what it has confirmed.
    const bool hasGrownOn = version > remoteVersionACK_ && playedVersion_ <= remoteVersionACK_;
    const bool hasNews = !hasGrownOn && !IsIn(other, own);
    isDecided_ = server.force() || (!isOwn && !hasNews);
    if (!isDecided_) return hasOthers ? GoOnFrom(version, hasNews) : AskPlayer();
    if (mayReplace()) TakeServerProgress(Profile(server));
}

void StorageManager::AskPlayer() {
    isDecided_ = false;
    SyncForce = true;  // Should the player quit, the choice is still open at the next start.
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_CONFLICT,
           {std::to_string(conflict_->version()), std::to_string(remoteVersionACK_),
            std::to_string(remoteVersionSYN_), std::to_string(LocalVersion), Word(conflict_->force())});
    EventManager::Instance().Trigger<ProfileConflictEvent>().Data(conflict_).Trigger();
}

// What can't be read never takes the place of anything.
bool StorageManager::TakeServerProgress(const Profile& profile) {
    const std::uint64_t player = tree_->Common.PlayerId;
    if (!ReplaceTree(profile.json(), profile.version())) {
        if (isDecided_) AskPlayer();
        return false;
    }
    const bool isNobodys = tree_->Common.PlayerId == 0;
    tree_->Common.PlayerId = player;  // The player who is logged in got it from his own account.
    MarkOlderGame(tree_->Common, profile.json());
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_REPLACED, {Word(isNobodys)});
    EndConflict(true);
    return true;
}

bool StorageManager::ResolveProfileConfict(const Profile& serverProfile, bool useServer) {
    if (!InConflict()) return true;
    if (useServer) return TakeServerProgress(Profile(serverProfile));
    KeepReplaced(serverProfile.json());
    // What the player gives up is marked as well: no other device asks him about it again.
    StorageTree tree;
    Read(serverProfile, tree);
    const int deeds = std::max(DeedsIn(tree_->Common), DeedsIn(tree.Common));
    std::vector<Mark> marks = MarksIn(tree.Common);
    const std::vector<Mark> own = MarksIn(tree_->Common);
    std::erase_if(marks, [&](const Mark& mark) { return Holds(own, mark); });
    marks.insert(marks.end(), own.begin(), own.end());
    Write(marks, tree_->Common);
    tree_->Common.Deeds.Stamp(deeds);
    NotePlay();
    GoOnFrom(serverProfile.version(), true);
    return true;
}

// The device's progress takes the place of the server's.
void StorageManager::GoOnFrom(std::uint64_t version, bool hasNews) {
    SetRemoteVersionACK(version);
    SetRemoteVersionSYN(version);
    LocalVersion = std::max(LocalVersion, version + 1);
    playedVersion_ = hasNews ? LocalVersion : std::min(playedVersion_, version);
    SyncForceRemote = true;
    EndConflict(false);
}

void StorageManager::EndConflict(bool isServers) {
    isDecided_ = false;
    conflict_ = nullptr;
    SaveToLocal();
    EventManager::Instance().Trigger<ProfileResolvedEvent>().Data(isServers).Trigger();
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_CONFLICT_RESOLVED, {Word(isServers)});
    std::exchange(resolved_, {})(true);
}
