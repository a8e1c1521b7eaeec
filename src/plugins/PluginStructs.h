#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

// What the game and the services of other makers tell each other.

struct Constants {
    enum Error {
        kErrorSuccess = 0,
        kErrorHasInProgress,
        kErrorNetworkError,
        kErrorUserCanceled,
        kErrorParameterError,
        kErrorUnknown,
        kErrorPluginMalformed,
        kErrorNotSupported,
        kErrorChannelError,  // The service has an error of its own.
        kErrorNotInitialize,
        kErrorNotLogin,
        kErrorTokenExpired,
        kErrorTargetNotFound,
        kErrorDelayed,
        kErrorNotReady,
        kErrorAppleCredentialsRevoked
    };
    enum Login {
        kLoginStatusNotLogin = 0,
        kLoginStatusGuestLogin,
        kLoginStatusUserLogin,
        kLoginStatusUnknown
    };
    // What a player is asked for when he signs in.
    enum Permission {
        kUserPermissionLoginToken = 1,
        kUserPermissionBasicInfo,
        kUserPermissionPublish,
        kUserPermissionFriendList
    };
};

enum class AD_Type { Unknown, Interstitial, RewardVideo, CrossPromotion, Banner, OfferWall, Mrec, Count };
enum class AD_Event_Type { Impression, Click };

// Who stands behind a service: the number that it knows the game by, its name and its version.
struct PluginDefine {
    std::string m_PluginParam, m_PluginName, m_PluginVersion;

    // ---- Spare: the game does without these ----

    std::string ToString() const;
};

// How something ended that a service was asked for.
struct SDKError {
    int err = Constants::kErrorSuccess;
    int channelErrno = 0;  // The service's own number, or -1.
    std::string errmsg;

    std::string ToString() const;
};

// Somebody who has signed in with a service. The tokens prove who he is, so no log tells them.
struct UserInfo {
    std::string userId, userName, userToken, email;
    int status = Constants::kLoginStatusNotLogin;
    std::vector<int> userPermissions;
    std::string appleIdentityToken, appleAuthorizationCode;

    // ---- Spare: the game does without these ----

    // Reads one from a list of texts, from there on: number, name, token, mail, status and permissions,
    // "2,4". None when the list is empty; what it lacks stays empty.
    static std::optional<UserInfo> Decode(const std::vector<std::string>& texts, std::size_t startIndex);
};

// An advertisement that is there to be shown, or was.
struct AdsUnitDefine {
    std::string m_PluginParam, m_PluginName;  // The service that it comes from.
    AD_Type m_Type = AD_Type::Unknown;
    float m_EcpmFloor = 0;       // What it pays at least. The best one is shown first,
    int m_Weight = 0;            // and of equals the one with more weight.
    bool m_Need_Reward = false;  // The player has seen enough of it to be paid.

    // ---- Spare: the game does without these ----

    std::string m_Placement;    // Where in the game it is shown.
    bool m_DestorySelf = true;  // It can be shown once.

    // Of a wall of offers: how long it may take to open, and who hears whether it has, and whether it paid.
    int m_wait_request_millisecond = 0;
    Callback<bool> show_pre_callback, show_post_callback;

    // The name that it keeps, whatever becomes of the service's.
    const std::string& GetKey();
    std::string m_Key;
};
