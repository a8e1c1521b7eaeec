/*
 * Gives out coupons that are described in a JSON document and remembers in a table who has claimed
 * which. A request looks up the coupon by its id, Claim decides and writes down the claim, and
 * only then is the answer filled with the rewards. The rewards are just told to the game; nothing
 * here adds them to an account.
 */
#include <algorithm>
#include <chrono>
#include <map>
#include <string>

#include "GameServer.h"
#include "engine/data/Fields.h"
#include "engine/data/Json.h"
#include "protocol/coupon.pb.h"
#include "protocol/error_code.pb.h"
#include "util/formats/TableDate.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

struct StoredCoupon {
    std::string title, message;
    std::map<std::string, int> rewards;  // Amounts by the number of their resource.
    std::string end;                     // "2027-12-31 18:00", UTC; empty: never.
    int players = 0;                     // How many can have it; 0: everybody.
    FIELDS(StoredCoupon, title, message, rewards, end, players)

    // Milliseconds since 1970.
    std::int64_t End() const {
        using namespace std::chrono;
        // 0 stands for no end, both in Claim and in the answer.
        if (end.empty()) return 0;
        const TableDate date = TableDate::Read(end);
        // sys_days counts days of UTC, so the server's own zone doesn't matter. "1970-01-02 01:30"
        // gives 86,400,000 + 5,400,000 = 91,800,000.
        const sys_days day = year(date.year) / date.month / date.day;
        return milliseconds(day.time_since_epoch() + hours(date.hour) + minutes(date.minute)).count();
    }
};

// Whether this player may have it now. Whoever has it already gets it again, for the first answer may be
// lost.
ErrorCode Claim(Database& memory, const std::string& id, const StoredCoupon& coupon, const Visitor& visitor) {
    const auto player = std::int64_t(visitor.player);
    // All owners, not just this player, as their number is needed for the limit below.
    const auto owners = memory.Run("SELECT player FROM coupons WHERE coupon = ?", {id});
    // Has to come before the checks of end and limit: an owner who asks again would otherwise be
    // refused, with a coupon for one player even because of his own claim.
    if (std::ranges::any_of(owners, [&](const auto& row) { return row.Number(0) == player; })) return SUCCESS;
    if (coupon.End() && std::int64_t(GameServer::Now()) > coupon.End()) return COUPON_EXPIRE_ERROR;
    // With players at 2, the third player finds two owners and gets COUPON_NO_MORE_ERROR; a coupon
    // for one has an error of its own.
    if (coupon.players && int(owners.size()) >= coupon.players)
        return coupon.players == 1 ? COUPON_ALREADY_CLAIMED_ERROR : COUPON_NO_MORE_ERROR;
    memory.Run("INSERT INTO coupons VALUES (?, ?)", {id, player});
    return SUCCESS;
}

}  // namespace

// Gifts that a link leads to.
static const Topic coupons([](GameServer& server) {
    server.Memory().Run("CREATE TABLE IF NOT EXISTS coupons (coupon, player, PRIMARY KEY (coupon, player))");
    server.BeginDocument("server/coupons", R"({
    "WELCOME": {"title": "Welcome!", "message": "Something for your new home.", "rewards": {"101": 30}}
})");

    server.On<CClaimCoupon, SClaimCoupon>([&](const CClaimCoupon& request, SClaimCoupon& answer,
                                              const Visitor& visitor) {
        const auto all = Json::Read<std::map<std::string, StoredCoupon>>(server.Document("server/coupons"));
        const auto found = all.find(request.coupon_id());
        if (found == all.end()) return COUPON_NOT_EXISTS_ERROR;
        // These refer into all, which therefore has to live until the answer is filled.
        const auto& [id, stored] = *found;
        const ErrorCode code = Claim(server.Memory(), id, stored, visitor);
        if (code != SUCCESS) return code;
        Coupon& coupon = *answer.mutable_coupon();
        coupon.set_coupon_id(id);
        coupon.set_title(stored.title);
        coupon.set_message(stored.message);
        coupon.set_expire(std::uint64_t(stored.End()));
        for (const auto& [resource, amount] : stored.rewards) {
            Coupon::Reward& reward = *coupon.add_rewards();
            reward.set_reward_type(resource);
            reward.set_reward_value(std::uint32_t(amount));
        }
        return SUCCESS;
    });
});
