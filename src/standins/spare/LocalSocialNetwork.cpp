/*
 * Forgets the member, and turns requests and shares into notes without sending them to anybody.
 */
#include "standins/LocalSocialNetwork.h"

#include "engine/data/Preferences.h"

// The day of the sign-in stays behind: it is read only when a member is remembered, and LogIn
// writes both.
void LocalSocialNetwork::LogOut() { Preferences::Delete(rememberedAs); }

void LocalSocialNetwork::RequestApp(const std::string& message, Answered answered) {
    Note("RequestApp", {{"message", message}});
    Answer(answered, {});
}

bool LocalSocialNetwork::ShareMessage(const Parameters& message) {
    Note("ShareMessage", message);
    return false;
}

void LocalSocialNetwork::ShareLink(const std::string& link, const std::string& title,
                                   const std::string& description, const std::string& picture) {
    Note("ShareLink", {{"link", link}, {"title", title}, {"description", description}, {"picture", picture}});
}
