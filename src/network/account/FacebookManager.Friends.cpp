/*
 * Fetches the player's friends from the social network and finds out when he has to sign in again.
 * FetchFriends first asks RequestFBData whether token and data access still hold, and only then
 * the graph, whose JSON becomes the caller's list. A graph error goes to CheckGraphAPIError, which
 * can mark the sign-in as refused; HasSignInExpired reads that mark. A failed fetch gives an empty
 * list, just as having no friends does.
 */
#include <algorithm>
#include <cctype>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Json.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/account/AccountManager.h"
#include "network/account/FacebookManager.h"
#include "plugins/SDK.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

namespace {

// RequestFBData hands these to its callback. FetchFriends tells only isRefused from the rest, so 1
// and 100 both lead to the graph.
constexpr int isAllowed = 100, isAllowedAgain = 1, isRefused = 0;

// What the network says of friends, in its own form.
struct FriendImage {
    int height = 0, width = 0;
    bool is_silhouette = false;
    std::string url;
    FIELDS(FriendImage, height, width, is_silhouette, url)
};
struct FriendPicture {
    FriendImage data;
    FIELDS(FriendPicture, data)
};
struct Friend {
    std::string id, name;
    FriendPicture picture;
    FIELDS(Friend, id, name, picture)
};
// The nesting follows the answer: a list `data` of friends, each with a `picture` whose own `data`
// holds the image.
struct Friends {
    std::vector<Friend> data;
    FIELDS(Friends, data)
};

struct GraphError {
    std::string type;
    int code = 0, error_subcode = 0;
    FIELDS(GraphError, type, code, error_subcode)
};
struct GraphAnswer {
    GraphError error;
    FIELDS(GraphAnswer, error)
};

template <class Event>
void Tell(BiEventCommon::CommonGameEventType type) {
    EventManager::Instance().Trigger<Event>().Trigger();
    BIManager::Instance().SendCommonGameEvent(type, {});
}

// The SDK stays the owner. The pointer can be null, so it is tested before a request starts.
SocialNetwork* Network() { return SDK::Instance().socialNetwork.get(); }

}  // namespace

void FacebookManager::GetFBFriendInGame(FriendsCallback callback) {
    FetchFriends("me/friends?fields=id,name,picture", std::move(callback));
}

void FacebookManager::FetchFriends(const std::string& path, FriendsCallback callback) {
    DebugUtil::Log("FetchFriends {0}", path);
    // Without a bound account the list is empty at once, and no event asks the player to sign in.
    if (!Network() || !AccountManager::Instance().HasBindFacebook()) return callback({});
    const auto answered = [=, this](const SocialNetwork::Result& result) {
        std::vector<FacebookFriendInfoModel> friends;
        if (!result.error.empty()) {
            DebugUtil::LogWarning("Error fetching friends : {0}", result.error);
            CheckGraphAPIError(result);
            return callback(friends);
        }
        try {
            for (const auto& [id, name, picture] : Json::Read<Friends>(result.text).data) {
                // These names are bound by position, not by name, so they must keep the order of
                // FriendImage's members. Swapping height and width there would compile and mix up
                // the sizes.
                const auto& [height, width, isSilhouette, url] = picture.data;
                friends.push_back({id, name, url, height, width, isSilhouette});
            }
        } catch (const std::exception& error) {
            // Caught here so that the caller still gets his answer below when the text can't be
            // read.
            DebugUtil::LogWarning("Error fetching friends : {0}", error.what());
        }
        DebugUtil::Log("Friends Count = {0}", friends.size());
        callback(friends);
    };
    RequestFBData(Bound(this, [=, this](int code) {
        // A missing network also ends in isRefused, since IsSignedIn is false without one.
        code == isRefused ? callback({}) : Network()->Graph(path, Bound(this, answered));
    }));
}

static bool IsSignedIn() {
    const auto token = Network() ? Network()->CurrentToken() : std::nullopt;
    // A token that runs out at this very moment is already too old: at 1000, one that expires at
    // 1000 fails and one at 1001 passes. The mark of a refused sign-in isn't looked at here;
    // HasSignInExpired adds it.
    return token && token->expires > Clock::WallTime();
}

bool FacebookManager::HasSignInExpired() const {
    return Network() && AccountManager::Instance().HasBindFacebook() && (IsSignInRefused() || !IsSignedIn());
}

void FacebookManager::RequestFBData(Callback<int> callback) {
    if (!IsSignedIn()) {
        DebugUtil::Log("AccessToken is inactive, need ReauthFacebookAccessToken");
        Tell<ReauthFacebookAccessTokenComfirmEvent>(
            BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_ACCESS_TOKEN_COMFIRM);
        // The event only announces that a sign-in is needed. The caller isn't kept waiting for it
        // and is refused now.
        return callback(isRefused);
    }
    if (!Network()->IsDataAccessExpired()) return callback(isAllowed);
    DebugUtil::Log("DataAccess is Expired, need ReauthorizeFacebookDataAccess");
    Tell<ReauthFacebookDataAccessPopEvent>(
        BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_DATA_ACCESS_POP);
    Network()->ReauthorizeDataAccess(Bound(this, [callback] {
        // The end of the renewal brings no result with it, so the expiry is read again to tell
        // success from failure.
        if (Network()->IsDataAccessExpired()) {
            Tell<ReauthFacebookDataAccessFailureEvent>(
                BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_DATA_ACCESS_FAILURE);
            return callback(isRefused);
        }
        Tell<ReauthFacebookDataAccessSuccessEvent>(
            BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_DATA_ACCESS_SUCCESS);
        callback(isAllowedAgain);
    }));
}

// A changed password makes the token useless, whatever its date says. Then the player is asked to sign in
// again: by the window of his friends, and by the title.
void FacebookManager::CheckGraphAPIError(const SocialNetwork::Result& result) {
    BiEventCommon::ErrorEvent event;
    event.set_errno_("FacebookGraphAPIError");
    event.set_errmsg("error : " + result.error);
    // Sent before the text is parsed, so that an error in an unreadable form is reported too.
    BIManager::Instance().SendErrorEvent(event);
    try {
        GraphError error = Json::Read<GraphAnswer>(result.text, {.textIsNumber = true}).error;
        std::ranges::transform(error.type, error.type.begin(),
                               [](unsigned char letter) { return std::tolower(letter); });
        const bool isPasswordChanged = error.code == 190 && error.error_subcode == 460;
        // With ReauthFacebookAccessTokenCareCode on, only 190 with 460 goes on from here; with it
        // off, each OAuth exception does. So 190 with 463 returns in the first case and refuses
        // the sign-in in the second.
        if (error.type != "oauthexception" || (!isPasswordChanged && ReauthFacebookAccessTokenCareCode))
            return;
        // Marked before the event, so that a listener who asks IsSignInRefused already hears yes.
        RefuseSignIn();
        EventManager::Instance().Trigger<ReauthFacebookAccessTokenComfirmEvent>().Trigger();
    } catch (const std::exception& error) {
        DebugUtil::LogWarning("FB.API error json format = {0}", error.what());
    }
}

// ---- Invitations ----

// Nothing but its end is told: the answer can name friends.
void FacebookManager::LogAnswer(const SocialNetwork::Result& result) {
    DebugUtil::Log("app request: {0}", result.error.empty() ? "sent" : result.error);
}

bool FacebookManager::SendRequest(const std::vector<std::string>& facebookIds) {
    // The list is tested first because front() is undefined on an empty one.
    if (Network() && !facebookIds.empty())
        Network()->Graph(facebookIds.front() + "/apprequests", LogAnswer,
                         {{"action_type", "SEND"}, {"message", "Come play"}});
    return false;
}
