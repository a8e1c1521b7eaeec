/*
 * Holds the one callback that waits for a sign-in service. Ask stores it, Hear listens for the
 * service's result, and Answer hands that over and empties the place.
 */
#include "network/account/LoginQuestion.h"

#include <utility>

#include "util/DebugUtil.h"

bool LoginQuestion::Ask(const IUserLogin* service, UserLoginCallback callback) {
    // The old caller is told before the new one is stored; afterwards the error would reach the
    // newcomer.
    Answer("", {}, {.err = Constants::kErrorHasInProgress, .errmsg = "somebody else has asked"});
    waiting_ = std::move(callback);
    if (service) return true;
    Answer("", {}, {.err = Constants::kErrorNotSupported, .errmsg = "there is no such service"});
    return false;
}

// What proves who the player is stays out of the log.
void LoginQuestion::Hear(UserLoginDispatcher::Event& event) {
    event.Add(Bound(this, [this](const std::string& pluginId, const std::optional<UserInfo>& user,
                                 const SDKError& error) {
        if (error.err)
            DebugUtil::LogWarning("{0} {1} failed: {2}", pluginId, name_, error.errmsg);
        else
            DebugUtil::Log("{0} {1}: {2}", pluginId, name_, user ? user->userName : "nobody");
        Answer(pluginId, user, error);
    }));
}

void LoginQuestion::Answer(const std::string& pluginId, const std::optional<UserInfo>& user,
                           const SDKError& error) {
    // Emptied before the call, so a callback may ask again without losing its new question.
    std::exchange(waiting_, {})(pluginId, user, error);
}
