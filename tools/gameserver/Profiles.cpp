/*
 * Keeps one profile for each player and lets its version decide who may write. A device names the
 * version it knows. If the stored one differs, nothing is written, and the device gets the stored
 * profile along with the conflict error. Creating works only while the player has no profile.
 */
#include <optional>

#include "GameServer.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

std::optional<Profile> Find(Database& memory, const Visitor& visitor) {
    const auto rows = memory.Run("SELECT version, json, force FROM profiles WHERE player = ?",
                                 {std::int64_t(visitor.player)});
    if (rows.empty()) return {};
    Profile profile;
    profile.set_version(std::uint64_t(rows.front().Number(0)));
    profile.set_json(rows.front().Text(1));
    profile.set_force(rows.front().Number(2));
    return profile;
}

// Replaces the player's whole row. "force" always becomes 0 here, whatever the profile says, and
// the version is stored as a signed number that Find casts back.
void Keep(Database& memory, const Visitor& visitor, const Profile& profile) {
    memory.Run("INSERT OR REPLACE INTO profiles VALUES (?, ?, ?, 0)",
               {std::int64_t(visitor.player), std::int64_t(profile.version()), profile.json()});
}

}  // namespace

// What each player has achieved. A device may only replace the version that its own progress has grown out
// of: in all other cases it gets the stored one to look at.
static const Topic profiles([](GameServer& server) {
    Database& memory = server.Memory();
    memory.Run("CREATE TABLE IF NOT EXISTS profiles (player INTEGER PRIMARY KEY, version, json, force)");

    server.On<CGetProfile, SGetProfile>(
        [&memory](const CGetProfile& request, SGetProfile& answer, const Visitor& visitor) {
            const auto stored = Find(memory, visitor);
            if (!stored) return PROFILE_NOT_EXISTS_ERROR;
            // The device is up to date, so the answer carries no profile.
            if (stored->version() == request.old_version()) return SUCCESS;
            *answer.mutable_profile() = *stored;
            return PROFILE_VERSION_CONFLICTION_ERROR;
        });
    server.On<CCreateProfile, SCreateProfile>(
        [&memory](const CCreateProfile& request, SCreateProfile&, const Visitor& visitor) {
            if (Find(memory, visitor)) return PROFILE_EXISTS_ERROR;
            Keep(memory, visitor, request.profile());
            return SUCCESS;
        });
    server.On<CUpdateProfile, SUpdateProfile>(
        [&memory](const CUpdateProfile& request, SUpdateProfile& answer, const Visitor& visitor) {
            const auto stored = Find(memory, visitor);
            if (!stored) return PROFILE_NOT_EXISTS_ERROR;
            // With version 7 stored, a device that names 6 gets the stored profile back and has to
            // sort it out. One that names 7 goes on and may store its own as 8.
            if (stored->version() != request.old_version()) {
                *answer.mutable_profile() = *stored;
                return PROFILE_VERSION_CONFLICTION_ERROR;
            }
            Keep(memory, visitor, request.profile());
            // Only the version goes back, as the device already has the rest.
            answer.mutable_profile()->set_version(request.profile().version());
            return SUCCESS;
        });
});
