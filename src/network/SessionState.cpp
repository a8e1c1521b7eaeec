/*
 * Keeps the start of the session and the last tick in Preferences, and reports a session through
 * BIManager once it is over. Init loads what the last run saved and ticks at once, so a break
 * between two runs is judged like one within a run.
 */
#include "network/SessionState.h"

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"

namespace {

constexpr const char* savedAs = "session_state";
constexpr std::uint64_t longestBreak = 30 * 60 * 1000, longestSession = 6 * 60 * 60 * 1000;  // Milliseconds.

}  // namespace

void SessionState::Init() {
    Load();
    Tick();
}

// A clock that was set back makes the break endless, since these numbers know no sign.
void SessionState::Tick() {
    const std::uint64_t now = DeviceHelper::CurrentTimeMillis();
    if (now - lastTickTime > longestBreak || lastTickTime - sessionStartTime > longestSession) {
        QuorraKit::Network::API::Protocol::BiEventCommon::SessionEvent ended;
        ended.set_session_start_time(sessionStartTime);
        // The session ends at its last tick and not now, so the break doesn't count as play: with
        // ticks at 10:00 and 10:40 it ended at 10:00.
        ended.set_session_end_time(lastTickTime);
        BIManager::Instance().SendCommonEvent(ended);
        sessionStartTime = now;
    }
    lastTickTime = now;
    Save();
}

void SessionState::Load() {
    if (!Preferences::Has(savedAs)) return;
    try {
        *this = Json::Read<SessionState>(Preferences::GetText(savedAs));
    } catch (const std::exception& error) {
        // The assignment comes only after a complete read, so a text that can't be read leaves
        // both times as they were.
        DebugUtil::LogWarning("{0}: {1}", savedAs, error.what());
    }
}

void SessionState::Save() const { Preferences::SetText(savedAs, Json::Write(*this)); }
