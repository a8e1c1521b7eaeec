/*
 * Plays a social network on the device alone: a sign-in stores a member's id and the day in the
 * preferences, and later calls work out from these who the player is. LogIn and Graph obey the
 * shared mood, which can make them fail. Results made here go through Answer and arrive a frame
 * later, while the sign-in window calls back by itself. Reports become single lines for note_.
 */
#include "standins/LocalSocialNetwork.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

#include "config/ConfigurationController.h"
#include "core/timers/TimeScheduler.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/time/Clock.h"
#include "standins/UISignInController.h"
#include "standins/formats/LocalMembers.h"

namespace {

constexpr const char* signedInOn = "LocalSocialNetworkDay";  // Since 1970.
constexpr std::int64_t day = 24 * 60 * 60 * 1000;
constexpr int daysOfSignIn = 60;  // As with the real ones.

std::int64_t Today() { return Clock::WallTime() / day; }

// What it tells of its members, in the form that the game knows.
struct Face {
    std::string url;
    FIELDS(Face, url)
};
struct Picture {
    Face data;
    FIELDS(Picture, data)
};
struct Person {
    std::string id, name;
    Picture picture;
    FIELDS(Person, id, name, picture)
};
struct People {
    std::vector<Person> data;
    FIELDS(People, data)
};

// Without a resource server the url stays empty. With one, its address has to end in a slash, as
// "share/mia.png" is put right behind it.
Person Introduce(const LocalMember& member) {
    const std::string files = ConfigurationController::Instance().ResServerURL();
    return {member.id, member.name, {{files.empty() ? "" : files + "share/" + member.id + ".png"}}};
}

}  // namespace

// The callback and the result are copied into the next frame's task, so the caller's own code has
// finished before the answer comes.
void LocalSocialNetwork::Answer(const Answered& answered, const Result& result) {
    TimeScheduler::NextFrame([answered, result] { answered(result); });
}

// An id that the table doesn't hold counts as nobody. The pointer leads into localMembers itself,
// which Graph relies on.
const LocalMember* LocalSocialNetwork::Me() const {
    const auto found = std::ranges::find(localMembers, Preferences::GetText(rememberedAs), &LocalMember::id);
    return found == std::end(localMembers) ? nullptr : found;
}

void LocalSocialNetwork::Initialize(Callback<> initialized, Callback<bool>) {
    isInitialized_ = true;
    TimeScheduler::NextFrame(std::move(initialized));
}

void LocalSocialNetwork::LogIn(const std::vector<std::string>&, Answered answered) {
    if (mood == Mood::IsSilent) return;
    if (mood == Mood::Refuses) return Answer(answered, {.isCancelled = true});
    if (mood == Mood::Fails) return Answer(answered, {.error = "the local network has a bad day"});
    // An empty id means that the player left; what was remembered then stays. A choice also ends
    // HasNewPassword, so that Graph answers again.
    const auto chosen = [answered](const std::string& id) {
        if (!id.empty()) {
            Preferences::SetText(rememberedAs, id);
            Preferences::SetInt(signedInOn, Today());
            if (mood == Mood::HasNewPassword) mood = Mood::Asks;
        }
        answered({.isCancelled = id.empty()});
    };
    if (!UISignInController::Ask(chosen)) Answer(answered, {.error = "nobody can be asked"});
}

std::optional<SocialNetwork::Token> LocalSocialNetwork::CurrentToken() const {
    const LocalMember* me = Me();
    if (!me) return {};
    // Signed in on day 20000, the token expires at 20060 * 86400000 = 1733184000000. Without a
    // saved day the sixty days count from today.
    return Token{.text = std::string("local:") + me->id,
                 .userId = me->id,
                 .expires = (Preferences::GetInt(signedInOn, Today()) + daysOfSignIn) * day,
                 .permissions = {"public_profile", "email", "user_friends"}};
}

void LocalSocialNetwork::ReauthorizeDataAccess(Callback<> over) { TimeScheduler::NextFrame(std::move(over)); }

void LocalSocialNetwork::Graph(const std::string& path, Answered answered, const Parameters& form) {
    if (!form.empty()) Note("Graph " + path, form);
    const LocalMember* me = Me();
    if (!me) return Answer(answered, {.error = "nobody has signed in"});
    if (mood == Mood::HasNewPassword)
        return Answer(
            answered,
            {.error = "his password has changed",
             .text = R"({"error": {"type": "OAuthException", "code": 190, "error_subcode": 460}})"});
    // The question mark keeps paths such as "/me/friends" out; whatever else is asked gets the
    // friends.
    if (path.starts_with("/me?")) return Answer(answered, {.text = Json::Write(Introduce(*me))});
    People friends;
    // Comparing addresses is enough to leave the player out, as Me points into the same array: for
    // leo the list is mia, nora, finn.
    for (const LocalMember& member : localMembers)
        if (&member != me) friends.data.push_back(Introduce(member));
    Answer(answered, {.text = Json::Write(friends)});
}

// ---- What the game reports ----

void LocalSocialNetwork::Note(const std::string& call, const Parameters& parameters) const {
    // A purchase of 4.99 USD with the parameter level 3 gives "FaceBook LogPurchase 4.99 USD
    // level=3".
    std::string line = "FaceBook " + call;
    for (const auto& [key, value] : parameters) line += fmt::format(" {}={}", key, value);
    note_(line);
}

void LocalSocialNetwork::LogEvent(const std::string& name, double value, const Parameters& parameters) {
    Note(fmt::format("LogEvent {} {}", name, value), parameters);
}

void LocalSocialNetwork::LogPurchase(double price, const std::string& currency,
                                     const Parameters& parameters) {
    Note(fmt::format("LogPurchase {} {}", price, currency), parameters);
}
