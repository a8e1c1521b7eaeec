/*
 * Holds the routes of the game's requests, and finds rows among them. Each row joins the name of a
 * message type to a method, a path and the way it travels; Find looks a row up by that name, and
 * APIEntries hands out the whole table for readers that search otherwise. The table is a
 * compile-time constant, so pointers and spans into it stay valid as long as the program runs.
 */
#include "network/formats/APIConfig.h"

#include <algorithm>
#include <iterator>

namespace {

// Names for the bare flags in the rows, which are filled in by position. A row that sets
// ignoreAuth has to give timeout and gzip first, even when they equal the defaults:
// CListAnnouncements writes 10 and unpacked only to reach anybody.
constexpr bool unpacked = false, packed = true;
constexpr bool anybody = true;

// The set is the last field of APIEntry, so a row written by position would have to repeat each
// default before it. Rows made here keep the default timeout, gzip, ignoreAuth and scheme.
constexpr APIEntry InSet(std::string_view set, std::string_view request, std::string_view method,
                         std::string_view uri) {
    APIEntry entry{request, method, uri};
    entry.set = set;
    return entry;
}

// A request's name may stand here only once, since Find stops at the first match. A path may come
// again with another method: /api/profile has a row each for GET, POST and PUT. What a row leaves
// out comes from APIEntry, so CBindEmail has 10 seconds, isn't packed and needs a login.
constexpr APIEntry routes[] = {
    {"CHeartBeat", "GET", "/api/heart_beat"},
    {"CGetConfig", "GET", "/client_config", 10, unpacked, anybody, "http"},
    {"CSendEvents", "POST", "/bi", 10, packed, anybody},

    {"CLogin", "POST", "/api/account/login", 20, unpacked, anybody},
    {"CBindFacebook", "POST", "/api/account/facebook", 20},
    {"CUnbindFacebook", "POST", "/api/account/facebook/logout"},
    {"CBindEmail", "POST", "/api/account/email"},
    {"CUnbindEmail", "POST", "/api/account/email/logout"},
    {"CBindApple", "POST", "/api/account/apple"},
    {"CUnbindApple", "POST", "/api/account/apple/logout"},
    {"CInviteFinished", "POST", "/api/account/invite_finished"},
    {"CListInvited", "GET", "/api/account/list_invited"},
    {"CBindFirebase", "POST", "/api/account/bind_firebase"},
    {"CGetPlayerProperties", "GET", "/api/account/player_properties"},
    {"CCheckDeleteAccount", "GET", "/api/account/check_delete"},
    {"CDeleteAccount", "POST", "/api/account/confirm_delete"},

    {"CGetProfile", "GET", "/api/profile"},
    {"CCreateProfile", "POST", "/api/profile", 60, packed},
    {"CUpdateProfile", "PUT", "/api/profile", 60, packed},

    {"CPreparePayment", "POST", "/api/payment/prepare", 20},
    {"CVerifyPayment", "POST", "/api/payment/verify", 60, packed},
    {"CFulfillPayment", "POST", "/api/payment/fulfill", 20},
    {"CListUnfulfilledPayments", "GET", "/api/payment/unfulfilled", 20},
    {"CCheckSubscription", "GET", "/api/payment/subscription", 60},

    {"CSendUserComplainMessage", "POST", "/api/user_complain"},
    {"CListUserComplainMessage", "GET", "/api/user_complain"},
    {"CCheckUserComplainMessage", "GET", "/api/user_complain/check"},
    {"CAutoSendUserComplainMessage", "POST", "/api/user_complain/auto"},

    {"CListMail", "GET", "/api/mail"},
    {"CClaimMail", "POST", "/api/mail/claim"},
    {"CCheckClaimMail", "POST", "/api/mail/check_claim"},
    {"CCheckClaimMails", "POST", "/api/mail/mul_check_claim"},

    {"CListGifts", "GET", "/api/gift"},
    {"CSendGifts", "POST", "/api/gift/send"},
    {"CClaimGifts", "POST", "/api/gift/claim"},
    {"CAskGifts", "POST", "/api/gift/ask"},
    {"CReplyGifts", "POST", "/api/gift/reply"},
    {"CClaimCoupon", "POST", "/api/coupon/claim"},

    {"CGetAdMediationConfigs", "GET", "/api/ad_mediation"},
    {"CGetActivities", "GET", "/api/activity"},
    {"CGetResActivities", "GET", "/api/activity/res_activity"},
    {"CGetActivityTimes", "GET", "/api/activity/time_activity"},
    {"CListAnnouncements", "GET", "/announcement", 10, unpacked, anybody},
    {"CUploadFile", "POST", "/api/helpers/upload_file", 30, packed},
    {"CGetBundles", "GET", "/api/bundle_activity"},
    {"CGetResBundles", "GET", "/api/bundle_activity/res_bundles"},
    {"CGetNewResBundles", "GET", "/api/bundle_activity/new_res_bundles"},
    {"CGetShopConfig", "GET", "/api/shop"},
    {"CCheckSubPayments", "GET", "/api/payment/check_subscription", 60},
    {"CGetTestGroups", "GET", "/api/account/test_groups", 60},
    {"CGetSegmentationConfig", "GET", "/api/segmentation_config"},
    {"CGetProfileFixList", "POST", "/api/profile/fix"},
    {"CDeleteProfileFix", "DELETE", "/api/profile/fix"},

    InSet("AbtestAPIConfig", "CGetABTestConfig", "GET", "/api/abtest"),
    InSet("LeaderboardAPIConfig", "CListLeaderboard", "GET", "/api/leaderboard"),
    InSet("LeaderboardAPIConfig", "CListLeaderboardFriends", "GET", "/api/leaderboard/friends"),
    InSet("LeaderboardAPIConfig", "CUpdateLeaderboard", "POST", "/api/leaderboard"),
    InSet("LeaderboardAPIConfig", "CListMultipleLeaderboards", "GET", "/api/leaderboard/mul"),
    InSet("LeaderboardAPIConfig", "CUpdateMultipleLeaderboards", "POST", "/api/leaderboard/mul"),
    InSet("LeaderboardAPIConfig", "CGetMultipleLeaderboardsMeInfo", "GET", "/api/leaderboard/mul_me"),
    InSet("LeaderboardAPIConfig", "CQuitMultipleLeaderboards", "POST", "/api/leaderboard/mul_quit"),
    InSet("PersonasAPIConfig", "CGetPersonas", "GET", "/api/personas"),
    InSet("PersonasAPIConfig", "CUpdatePersonas", "POST", "/api/personas"),
};

}  // namespace

std::span<const APIEntry> APIConfig::APIEntries() { return routes; }

// The set only hides rows. With "LeaderboardAPIConfig", CLogin is found because its row has no
// set, CListLeaderboard because the sets agree, and CGetPersonas isn't found. A name that no row
// has as its set hides each row that belongs to one.
const APIEntry* APIConfig::Find(std::string_view request, std::string_view set) {
    const auto found = std::ranges::find(routes, request, &APIEntry::request);
    if (found == std::end(routes)) return nullptr;
    return found->set.empty() || set.empty() || found->set == set ? found : nullptr;
}
