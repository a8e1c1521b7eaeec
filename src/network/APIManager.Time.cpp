/*
 * Keeps the server's clock as a pair of times, the server's and the device's at the same moment,
 * and works out the present from their difference. SaveServerTime sets both together, and
 * GetServerTime adds the difference to the device's clock as long as KnowsServerTime trusts the
 * pair. BeatAgain sends the heartbeat that renews it.
 */
#include <utility>

#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/SDK.h"
#include "protocol/ProtocolText.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

constexpr float secondsBetweenBeats = 60;
constexpr std::int64_t longestTrust = 2 * 60 * 60 * 1000;  // Milliseconds.

}  // namespace

void APIManager::SaveServerTime(std::int64_t serverTime) {
    if (serverTime <= 0) return;  // That is no time.
    lastSyncServerTime_ = serverTime;
    lastSyncLocalTime_ = Clock::WallTime();
}

bool APIManager::KnowsServerTime() const {
    const std::int64_t now = Clock::WallTime();
    // A local time of 0 means that the server has told nothing yet.
    return lastSyncLocalTime_ && now >= lastSyncLocalTime_ && now - lastSyncLocalTime_ <= longestTrust;
}

std::int64_t APIManager::GetServerTime() {
    // With a pair of 1,000,000 and 999,400 the offset is 600, so a device time of 1,000,400 gives
    // 1,001,000. Before the first pair the offset is 0.
    const bool isLost = lastSyncLocalTime_ && !KnowsServerTime();
    // Warns once per loss; the flag falls again when the time is trusted.
    if (isLost && !std::exchange(isClockLost_, isLost))
        DebugUtil::LogWarning("时间前调, the clock was changed");
    isClockLost_ = isLost;
    return isLost ? lastSyncServerTime_ : Clock::WallTime() + GetServerTimeOffset();
}

void APIManager::BeatAgain() {
    sinceHeartBeat_ += Clock::RealFrameTime();
    if (sinceHeartBeat_ <= secondsBetweenBeats) return;
    sinceHeartBeat_ = 0;
    HeartBeat();
}

void APIManager::HeartBeat(Callback<> over) {
    const auto answered = [=, this](const SHeartBeat& answer) {
        SaveServerTime(std::int64_t(answer.timestamp()));
        over();
    };
    const auto failed = [=](ErrorCode code, const std::string& reason, const SHeartBeat*) {
        DebugUtil::LogWarning("heart beat errno = {0} errmsg = {1}", ValueText(code), reason);
        over();
    };
    Send<CHeartBeat, SHeartBeat>({}, Bound(this, answered), failed);
    if (AdjustPlugin* adjust = SDK::Instance().adjustPlugin) adjust->TrackEvent("heart_beat", 0, "{}");
}
