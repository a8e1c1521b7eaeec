#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <sstream>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/time/Clock.h"
#include "game/scenes/Attention.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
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

constexpr double uploadInterval = 30;  // Seconds.
// Who has offered more than that without an answer is asked, at worst, which progress is his.
constexpr std::size_t mostOffers = 32;
// The same for whoever has played so many times on other devices since.
constexpr std::size_t mostMarks = 32;

void Report(BiEventCommon::CommonGameEventType type, const std::vector<std::string>& params = {}) {
    BIManager::Instance().SendCommonGameEvent(type, params);
}

std::string Word(bool value) { return value ? "True" : "False"; }

bool IsLoggedIn() { return AccountManager::HasInstance() && AccountManager::Instance().HasLogin(); }

std::string MarksIn(const Profile& profile) {
    StorageTree tree;
    return ReadStorage(profile.json(), tree) ? tree.Common.Uploads.Get() : "";
}

std::string LastOf(std::string marks) {
    while (marks.ends_with(' ')) marks.pop_back();
    return marks.substr(marks.rfind(' ') + 1);
}

// What tells it from all progress in which somebody has done something else.
std::string MarkOf(const Profile& profile) {
    const std::string marks = MarksIn(profile);
    return marks.empty() ? Sha1::HashEx(profile.json()) : LastOf(marks);
}

}  // namespace

// ---- What the device has offered ----

// When the player has done something, the next offer leaves a mark in the progress, and whoever goes on from
// there, on whatever device, takes it along. So a device that never heard an answer recognises what has grown
// out of its own, and sees whether anybody has played there. One mark for each sitting is enough.
Profile StorageManager::Offer() {
    std::string marks = tree_->Common.Uploads;
    if (HasNewPlay() || marks.empty()) {
        if (!lastMark_.empty() && marks.ends_with(lastMark_)) marks.resize(marks.size() - lastMark_.size());
        std::random_device chance;
        lastMark_ = fmt::format("{:08x}{:08x} ", chance(), chance());
        marks += lastMark_;
        if (marks.size() > mostMarks * lastMark_.size()) marks.erase(0, lastMark_.size());
        tree_->Common.Uploads.Stamp(marks);
    }
    Profile profile;
    profile.set_json(ToJson());
    profile.set_version(LocalVersion);
    offers_.push_back({LocalVersion, LastOf(marks)});
    // Only the first one of a row of lost answers, or a late one, can be what the server has.
    if (offers_.size() > mostOffers) offers_.erase(offers_.begin() + mostOffers / 2);
    return profile;
}

// The version of its last offer that this has grown out of; 0 without one.
std::uint64_t StorageManager::OfferedVersionIn(const Profile& profile) const {
    const std::string marks = MarksIn(profile);
    const auto isIn = [&](const Offered& offer) { return marks.find(offer.mark) != marks.npos; };
    const auto found = std::find_if(offers_.rbegin(), offers_.rend(), isIn);
    return found == offers_.rend() ? 0 : found->version;
}

std::string StorageManager::OffersText() const {
    std::string text = " ";  // The cipher takes no empty one.
    for (const auto& [version, mark] : offers_) text += std::to_string(version) + ' ' + mark + ' ';
    return text;
}

void StorageManager::ReadOffers(const std::string& text) {
    std::istringstream words(text);
    offers_.clear();
    for (Offered offer; words >> offer.version >> offer.mark;) offers_.push_back(offer);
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
    syncLock = InConflict = isDecided_ = wasChoiceOpen_ = false;
    SetRemoteVersionACK(0);
    SetRemoteVersionSYN(0);
    std::exchange(resolved_, {})(false);
}

void StorageManager::MoveServerCopy() {
    sinceUpload_ += Clock::RealFrameTime();
    if (isDecided_ && Attention::MayReplaceProgress()) CarryOutDecision();

    const bool isTime = sinceUpload_ > uploadInterval || SyncForceRemote;
    if (!isTime || syncLock || InConflict || LocalVersion <= remoteVersionACK_) return;
    if (!IsLoggedIn() || !APIManager::Instance().HasNetwork()) return;
    sinceUpload_ = 0;
    SyncForceRemote = false;
    UploadProfile();
}

bool StorageManager::SayFarewell() {
    if (!tree_ || !IsLoggedIn() || InConflict || !APIManager::Instance().HasNetwork()) return true;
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
        isConflict ? OnServerProfileConfict(answer->profile(), callback) : callback(false);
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
        callback(false);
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
    InConflict = isDecided_ = wasChoiceOpen_ = false;

    const std::uint64_t offered = OfferedVersionIn(serverProfile);
    const std::string mark = MarkOf(serverProfile);
    const auto holdsNothingElse = [&](const Offered& offer) { return offer.mark == mark; };
    const auto isIt = [&](const Offered& offer) {
        return holdsNothingElse(offer) && offer.version == version;
    };
    if (!serverProfile.force() && version && version == remoteVersionACK_) {
        SetRemoteVersionSYN(version);
        return std::exchange(resolved_, {})(true);
    }
    if (!serverProfile.force() && std::ranges::any_of(offers_, isIt)) {
        SetRemoteVersionACK(version);
        return std::exchange(resolved_, {})(true);
    }

    // What he has done here up to that offer lives on in the server's copy.
    if (playedVersion_ <= offered) playedVersion_ = std::min(playedVersion_, remoteVersionACK_);
    conflict_ = std::make_shared<const Profile>(serverProfile);
    InConflict = true;
    isDecided_ = serverProfile.force() ||
                 ((remoteVersionACK_ || offered) && version > remoteVersionACK_ && !HasNewPlay());
    if (isDecided_) return Attention::MayReplaceProgress() ? CarryOutDecision() : void();
    // Where only time has passed there is nothing to lose.
    if (std::ranges::any_of(offers_, holdsNothingElse))
        return (void)ResolveProfileConfict(serverProfile, false);
    AskPlayer();
}

// That may have had to wait for the end of a level. Whoever has won it has something to lose by now.
void StorageManager::CarryOutDecision() {
    if (!conflict_->force() && HasNewPlay()) return AskPlayer();
    TakeServerProgress(Profile(*conflict_));
}

void StorageManager::AskPlayer() {
    isDecided_ = false;
    SyncForce = true;  // Should he quit, it is still open at the next start.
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
    offers_ = {{profile.version(), MarkOf(profile)}};
    const bool isNobodys = tree_->Common.PlayerId == 0;
    tree_->Common.PlayerId = player;  // Whoever is logged in has got it from his own account.
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_REPLACED, {Word(isNobodys)});
    EndConflict(true);
    return true;
}

bool StorageManager::ResolveProfileConfict(const Profile& serverProfile, bool useServer) {
    if (!InConflict) return true;
    if (useServer) return TakeServerProgress(Profile(serverProfile));
    KeepReplaced(serverProfile.json());
    const std::uint64_t version = serverProfile.version();
    // What this device has offered itself gives way without his word.
    const bool hasChosen = std::ranges::none_of(
        offers_, [mark = MarkOf(serverProfile)](const Offered& offer) { return offer.mark == mark; });
    const bool isPlay = hasChosen || HasNewPlay();
    SetRemoteVersionACK(version);
    SetRemoteVersionSYN(version);
    offers_ = {{version, MarkOf(serverProfile)}};
    LocalVersion = std::max(LocalVersion, version + 1);
    playedVersion_ = isPlay ? LocalVersion : std::min(playedVersion_, version);
    SyncForceRemote = true;
    EndConflict(false);
    return true;
}

bool StorageManager::ResolveProfileConfictWithServer() {
    return !conflict_ || ResolveProfileConfict(*conflict_, true);
}

void StorageManager::EndConflict(bool isServers) {
    InConflict = isDecided_ = false;
    conflict_ = nullptr;
    SaveToLocal();
    EventManager::Instance().Trigger<ProfileResolvedEvent>().Data(isServers).Trigger();
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_PROFILE_CONFLICT_RESOLVED, {Word(isServers)});
    std::exchange(resolved_, {})(true);
}
