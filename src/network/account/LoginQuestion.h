#pragma once

#include "plugins/IUserLogin.h"

// One kind of question to a service with which the player signs in, and who waits for the answer. Each caller
// gets one: an error when there is no service, or when a newer caller takes his place.
class LoginQuestion : public Object {
public:
    explicit LoginQuestion(const char* name) : name_(name) {}

    // Whether the service is to be asked: then this caller hears what it answers.
    bool Ask(const IUserLogin* service, UserLoginCallback callback);
    bool IsOpen() const { return bool(waiting_); }
    // The answers to this question come with this event.
    void Hear(UserLoginDispatcher::Event& event);

private:
    void Answer(const std::string& pluginId, const std::optional<UserInfo>& user, const SDKError& error);

    const char* name_;
    UserLoginCallback waiting_;
};
