/*
 * Signs the player out, and passes his invitations and shares to the social network. The service
 * and the network are looked up in SDK on each call, and either may be missing: then LogOut
 * answers with an error through its question, and the sharing methods return false.
 */
#include "network/account/FacebookManager.h"

#include <utility>

#include "plugins/SDK.h"

static SocialNetwork* Network() { return SDK::Instance().socialNetwork.get(); }

void FacebookManager::LogOut(UserLoginCallback callback) {
    IUserLogin* service = SDK::Instance().loginService;
    // Ask is false for a null service, so Logout is never called on one.
    if (logout_.Ask(service, std::move(callback))) service->Logout();
}

void FacebookManager::GetFBFriendInvitable(FriendsCallback callback) {
    FetchFriends("/me/invitable_friends?fields=id,name,picture", std::move(callback));
}

bool FacebookManager::AppRequest(const std::string& message) {
    if (Network()) Network()->RequestApp(message, LogAnswer);
    // True says only that there is a network; how the request ends goes to LogAnswer.
    return Network();
}

bool FacebookManager::MessangerShare(const std::string& linkUrl, const std::string& imageUrl,
                                     const std::string& pageId, const std::string& title,
                                     const std::string& subTitle, const std::string& buttonText) {
    // Here the network's own result counts too, unlike in AppRequest and FeedShare.
    return Network() && Network()->ShareMessage({{"link", linkUrl},
                                                 {"image", imageUrl},
                                                 {"page", pageId},
                                                 {"title", title},
                                                 {"subtitle", subTitle},
                                                 {"button", buttonText}});
}

bool FacebookManager::FeedShare(const std::string& link, const std::string& linkName,
                                const std::string& linkDescription, const std::string& picture) {
    if (Network()) Network()->ShareLink(link, linkName, linkDescription, picture);
    return Network();
}
