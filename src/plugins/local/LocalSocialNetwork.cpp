/*
 * Plays a social network without any server. Who has signed in is kept in the preferences under
 * one key: LogIn writes it, LogOut deletes it, and Me reads it anew for CurrentToken and Graph.
 * Answer and Soon put callbacks off by a frame, so that callers meet the same delay as with a real
 * service.
 */
#include "plugins/local/LocalSocialNetwork.h"

#include <algorithm>
#include <limits>

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "framework/RoutineManager.h"
#include "plugins/local/UISignInController.h"

namespace {

constexpr const char* rememberedAs = "LocalSocialNetwork";

// What it tells of its members, in the form that the game knows.
struct Person {
    std::string id, name;
    FIELDS(Person, id, name)
};
// The list is wrapped in `data`, so that friends are written like
// {"data":[{"id":"leo","name":"Leo"}]}.
struct People {
    std::vector<Person> data;
    FIELDS(People, data)
};

// Both parameters are taken by value: the routine goes on after its caller has returned, when
// references would be dangling.
Routine AnswerSoon(SocialNetwork::Answered answered, SocialNetwork::Result result) {
    co_await NextFrame();
    answered(result);
}

void Answer(const SocialNetwork::Answered& answered, const SocialNetwork::Result& result) {
    RoutineManager::Instance().StartRoutine(AnswerSoon(answered, result));
}

Routine Soon(Callback<> then) {
    co_await NextFrame();
    then();
}

}  // namespace

// The list is made once and never changes, so pointers into it stay valid and two members can be
// told apart by address.
const std::vector<LocalSocialNetwork::Member>& LocalSocialNetwork::Members() {
    static const std::vector<Member> members = {
        {"mia", "Mia", "Fox"}, {"leo", "Leo", "Panda"}, {"nora", "Nora", "Cat"}, {"finn", "Finn", "Rabbit"}};
    return members;
}

// Null when the remembered text is no member's id.
const LocalSocialNetwork::Member* LocalSocialNetwork::Me() const {
    const auto found = std::ranges::find(Members(), Preferences::GetText(rememberedAs), &Member::id);
    return found == Members().end() ? nullptr : &*found;
}

void LocalSocialNetwork::Initialize(Callback<> initialized, Callback<bool>) {
    // True at once, while the callback comes a frame later.
    isInitialized_ = true;
    RoutineManager::Instance().StartRoutine(Soon(std::move(initialized)));
}

void LocalSocialNetwork::LogIn(const std::vector<std::string>&, Answered answered) {
    // No answer ever comes in this mood, which lets one try how the game copes with waiting.
    if (mood == Mood::IsSilent) return;
    if (mood == Mood::Refuses) return Answer(answered, {.isCancelled = true});
    if (mood == Mood::Fails) return Answer(answered, {.error = "the local network has a bad day"});
    const auto chosen = [answered](const std::string& id) {
        // Stored before the answer goes out, so that CurrentToken already knows the member when
        // the listener asks. An empty id means that nobody was chosen: it counts as cancelled, and
        // whoever was remembered stays.
        if (!id.empty()) Preferences::SetText(rememberedAs, id);
        answered({.isCancelled = id.empty()});
    };
    if (!UISignInController::Ask(chosen)) Answer(answered, {.error = "nobody can be asked"});
}

void LocalSocialNetwork::LogOut() { Preferences::Delete(rememberedAs); }

std::optional<SocialNetwork::Token> LocalSocialNetwork::CurrentToken() const {
    const Member* me = Me();
    if (!me) return {};
    // For Mia the text is "local:mia". The largest possible time means that the token never runs
    // out.
    return Token{.text = std::string("local:") + me->id,
                 .userId = me->id,
                 .expires = std::numeric_limits<std::int64_t>::max(),
                 .permissions = {"public_profile", "email", "user_friends"}};
}

void LocalSocialNetwork::ReauthorizeDataAccess(Callback<> over) {
    RoutineManager::Instance().StartRoutine(Soon(std::move(over)));
}

void LocalSocialNetwork::Graph(const std::string& path, Answered answered, const Parameters&) {
    const Member* me = Me();
    if (!me) return Answer(answered, {.error = "nobody has signed in"});
    // Only a path that begins with "/me?" asks for the player himself; any other, such as
    // "/me/friends", gets the friends. Signed in as Mia, that is Leo, Nora and Finn.
    if (path.starts_with("/me?")) return Answer(answered, {.text = Json::Write(Person{me->id, me->name})});
    People friends;
    for (const Member& member : Members())
        if (&member != me) friends.data.push_back({member.id, member.name});
    Answer(answered, {.text = Json::Write(friends)});
}

void LocalSocialNetwork::RequestApp(const std::string&, Answered answered) { Answer(answered, {}); }
