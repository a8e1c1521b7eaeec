/*
 * Turns coupon links into goods, by way of ids kept on the device. OnWorking stores an id, and
 * TryClaimCoupons asks the server for those it isn't asking for already; the answer ends in Give
 * or, after a final error, in Refuse. An id waits until it is refused or until the progress that
 * lists it in GivenCoupons is saved, so a claim that was cut short is taken up by a later call.
 */
#include "social/DeepLinkModel.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <stdexcept>

#include "config/ConfigurationController.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/coupon.pb.h"
#include "protocol/error_code.pb.h"
#include "scenes/SceneFsm.h"
#include "storage/CappedSum.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyAsTime.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"
#include "util/formats/ColumnText.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

constexpr const char* storedLinks = "DeepLinkRawQueryString";

// The coupons that wait, in the order of their links. What can't be read must not keep anybody from playing.
std::vector<std::string> Waiting() {
    std::vector<std::string> ids;
    try {
        for (const auto& [name, value] : Utils::ParseQueryString(Utils::ReadFromLocal(storedLinks, "")))
            if (name == "couponId" && !value.empty()) ids.push_back(value);
    } catch (const std::exception&) {
        DebugUtil::LogWarning("the stored links are damaged");
        // Deleted, or the same text would fail again at each reading.
        Preferences::Delete(storedLinks);
    }
    return ids;
}

void Keep(const std::vector<std::string>& ids) {
    if (ids.empty()) return Preferences::Delete(storedLinks);
    // The ids a and b become "route=coupon&couponId=a&couponId=b", which Waiting reads back in the
    // same order.
    std::string query = "route=coupon";
    for (const std::string& id : ids) query += "&couponId=" + id;
    Utils::SaveToLocal(storedLinks, query);
}

void Forget(const std::string& id) {
    std::vector<std::string> ids = Waiting();
    // Writes only when the id was really there.
    if (std::erase(ids, id)) Keep(ids);
}

// Whether the game can give it; an error line when it can't. A negative amount arrives as a very large one.
bool CanGive(const Coupon::Reward& reward) {
    constexpr std::uint32_t most = std::numeric_limits<int>::max();
    try {
        // Nothing above 2147483647 passes, so the cast to int in RewardsOf keeps the value.
        if (reward.reward_value() > most) throw std::invalid_argument("it is too large");
        const int id = ReadNumber(reward.reward_type());
        // Numbers from FirstTiles on pass without a look at the table; a lower one must have a
        // picture there.
        return id >= ResData::FirstTiles ||
               !MainDataConfigManager::Instance().GetResourceImage(id).atlas.empty();
    } catch (const std::invalid_argument& error) {
        DebugUtil::LogError("a coupon's reward: {0}", error.what());
        return false;
    }
}

// Of two rewards of the same kind the last one counts.
std::vector<ResData> RewardsOf(const Coupon& coupon) {
    std::map<int, int> rewards;
    for (const Coupon::Reward& reward : coupon.rewards())
        if (CanGive(reward)) rewards[ReadNumber(reward.reward_type())] = int(reward.reward_value());
    // Plain energy leaves the list and comes back as time. Where the coupon brings such time as
    // well, the two are added up to a cap; otherwise the sum starts from 0.
    if (const auto energy = rewards.extract(int(ResourceId::Energy))) {
        int& time = rewards[int(ResourceId::infinity_energy)];
        time = CappedSum(time, EnergyAsTime(energy.mapped()));
    }
    std::vector<ResData> goods;
    for (const auto& [id, amount] : rewards) goods.push_back(RewardOf(id, amount));
    return goods;
}

std::uint64_t Player() { return StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId; }

StorageList<std::string>& GivenCoupons() {
    return StorageManager::Instance().GetStorage<StorageMain>()->GivenCoupons;
}

}  // namespace

// From then on the player's progress is settled: what he gets now stays with him.
void DeepLinkModel::InitImmediately() {
    const auto claim = Bound(this, [this](const auto&) { TryClaimCoupons(); });
    EventManager::Instance().Subscribe<ProfileFetchedEvent>(claim);
    EventManager::Instance().Subscribe<ProfileCreatedEvent>(claim);
    EventManager::Instance().Subscribe<ProfileResolvedEvent>(claim);
}

void DeepLinkModel::OnWorking(const DeepLinkEvent& link) {
    const auto coupon = link.rawData.find("couponId");
    if (link.route != "coupon" || coupon == link.rawData.end() || coupon->second.empty()) return;
    const std::string& id = coupon->second;
    // A link that is opened again after its coupon was given counts as refused, and the home hears
    // of it through IsRefused.
    if (GivenCoupons().Contains(id)) return Refuse(id);
    std::vector<std::string> ids = Waiting();
    if (!std::ranges::count(ids, id)) ids.push_back(id);
    // Stored before the server is asked, so the id outlives a game that is killed while it waits.
    Keep(ids);
    TryClaimCoupons();
}

void DeepLinkModel::TryClaimCoupons() {
    const bool hasServer = ConfigurationController::Instance().HasAPIServer();
    const bool mayAsk = AccountManager::Instance().HasLogin() && !StorageManager::Instance().InConflict() &&
                        !SceneFsm::IsInLevel();
    // Waiting returns a list of its own, so Forget and Refuse may rewrite the stored one during
    // the loop.
    for (const std::string& id : Waiting()) {
        if (GivenCoupons().Contains(id))
            Forget(id);
        else if (!hasServer)
            Refuse(id);
        else if (mayAsk && asking_.insert(id).second)
            Claim(id);
    }
}

void DeepLinkModel::Claim(const std::string& id) {
    // The player's number is taken when the request goes out, to be compared with the one at the
    // time of the answer.
    const auto answered = [this, id, player = Player()](const SClaimCoupon& answer) {
        asking_.erase(id);
        // A player who has logged in meanwhile asks in his own name.
        if (player == Player() && !StorageManager::Instance().InConflict()) Give(id, answer.coupon());
    };
    const auto failed = [this, id](ErrorCode code, const std::string&, const SClaimCoupon*) {
        asking_.erase(id);
        // Only these errors are final. After any other, such as a lost connection, the id stays
        // stored and free to be asked for again.
        if (code == COUPON_NOT_EXISTS_ERROR || code == COUPON_ALREADY_CLAIMED_ERROR ||
            code == COUPON_EXPIRE_ERROR)
            Refuse(id);
    };
    CClaimCoupon request;
    request.set_coupon_id(id);
    APIManager::Instance().Send<CClaimCoupon, SClaimCoupon>(request, Bound(this, answered),
                                                            Bound(this, failed));
}

void DeepLinkModel::Refuse(const std::string& id) {
    Forget(id);
    IsRefused = true;
}

// A coupon with nothing that this game knows waits for a newer one.
void DeepLinkModel::Give(const std::string& id, const Coupon& coupon) {
    const std::vector<ResData> rewards = RewardsOf(coupon);
    if (rewards.empty() || GivenCoupons().Contains(id)) return;
    // The id and the goods go into the progress together, before the next save, so neither is
    // saved without the other.
    GivenCoupons().Add(id);
    std::map<int, int> given;
    // The window is to show what Give reports, which needn't be the list it was handed. Entries of
    // the same kind are added up.
    for (const ResData& each : UserData::Instance().Give(
             rewards, {UserData::Reason::ITEM_CHANGE_REASON_MAIL_SYSTEM, "coupon " + id}))
        given[each.id] += each.num.Num();
    CouponList.push_back({given, coupon.title(), coupon.message()});
    // The link goes only after the save. If the game is killed between the two, the next
    // TryClaimCoupons finds the id in GivenCoupons and just forgets the link.
    StorageManager::Instance().AfterSaved(Bound(this, [id] { Forget(id); }));
}
