/*
 * Answers requests for lists with SUCCESS and leaves the answer as it came, so whoever asks sees
 * an empty list and no error. HasNone registers one such handler for a pair of message types, and
 * the topic calls it for pair after pair.
 */
#include "GameServer.h"
#include "protocol/account.pb.h"
#include "protocol/activity.pb.h"
#include "protocol/ad_mediation.pb.h"
#include "protocol/bundle_activity.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/leaderboard_api.pb.h"
#include "protocol/shop.pb.h"

using namespace QuorraKit::Network::API::Protocol;

// The types can't be deduced from `server`, so a call must name both, and the answer must be the
// one that belongs to the request.
template <class Request, class Answer>
static void HasNone(GameServer& server) {
    server.On<Request, Answer>([](const Request&, Answer&, const Visitor&) { return SUCCESS; });
}

// Lists of things that this server doesn't know. The game never asks for them, but its makers can.
static const Topic lists([](GameServer& server) {
    HasNone<CListInvited, SListInvited>(server);
    HasNone<CGetAdMediationConfigs, SGetAdMediationConfigs>(server);
    HasNone<CGetActivities, SGetActivities>(server);
    HasNone<CGetResActivities, SGetResActivities>(server);
    HasNone<CGetActivityTimes, SGetActivityTimes>(server);
    HasNone<CGetBundles, SGetBundles>(server);
    HasNone<CGetResBundles, SGetResBundles>(server);
    HasNone<CGetNewResBundles, SGetNewResBundles>(server);
    HasNone<CGetShopConfig, SGetShopConfig>(server);
    HasNone<CListLeaderboard, SListLeaderboard>(server);
    HasNone<CListLeaderboardFriends, SListLeaderboardFriends>(server);
    HasNone<CListMultipleLeaderboards, SListMultipleLeaderboards>(server);
});
