// Which rows of the advertising tables hold for a player: those of his group, by the country or campaign that
// he comes from, and of his kind, by whether and when he has paid.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/UserTypeRules.h"
#include "engine/data/Json.h"
#include "network/APIManager.h"
#include "network/MirelBI.h"
#include "protocol/others.pb.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageMain.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/formats/FindRow.h"
#include "util/formats/TableDate.h"

using QuorraKit::Network::API::Protocol::CGetConfig;
using QuorraKit::Network::API::Protocol::SGetConfig;
using enum CommercialUserType;

namespace {

constexpr int newcomers = 200, everybody = 700;

StorageMain& Kept() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
StorageCommon& Player() { return *StorageManager::Instance().GetStorage<StorageCommon>(); }
const AdTable& Table() { return AdDataConfigManager::Instance().table; }

// Turns are counted anew for whoever gets another wheel.
void BeginWheelAnew(bool isCountedAnew = true) {
    Kept().Spin.SpinJackpotCount = 0;  // The next turn draws it.
    if (isCountedAnew) Kept().Spin.SpinCount = 0;
}

}  // namespace

// A stored 0 means that no group has been given yet, and reads as newcomers here. Code that must
// tell the two apart, such as CheckPlatformUserType, looks at the stored field itself.
int AdSubSystem::GetCurPlatformUserGroup() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->AdData.PlatformGroup > 0 ? saved->AdData.PlatformGroup : newcomers;
}

int AdSubSystem::CurUserType() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->AdData.UserGroup > 0 ? saved->AdData.UserGroup : int(JustEntered);
}

// ---- Kinds ----

void AdSubSystem::InitUserGroup() { SetUserGroup(JustEntered); }

// Falls back to the first run on this device while the account's install time is unknown. Both are
// in milliseconds, so 5,400,000 of them give 1.5 hours.
double AdSubSystem::HoursSinceInstall() {
    const auto known = std::int64_t(Player().InstalledAt.Get());
    const std::int64_t since = known > 0 ? known : Kept().LocalFirstRunTimeStamp.Get();
    return double(CommonUtils::GetUTCTime() - since) / 3600000;
}

// May be called again and again: once the player is of this kind or a higher one, SetUserGroup
// returns without doing anything.
void AdSubSystem::CheckUserGroupByTime() {
    if (Player().RevenueUSDCents == 0 && HoursSinceInstall() >= 96) SetUserGroup(NotPaidWithin96hours);
}

static bool IsKnown(CommercialUserType type) {
    return AdDataConfigManager::Instance().GetCommonData(int(type)) != nullptr;
}

// Expects the payment to be among the records already. With none or with two of them nothing
// happens, so later payments don't change the kind here.
void AdSubSystem::OnIAPItemPaid(const BaseEvent&) {
    if (Kept().IAPData.IAPRecords.Count() == 1)
        SetUserGroup(UserTypeRules::AtFirstPayment(HoursSinceInstall(), IsKnown), true);
}

// A kind can only rise here, by its number. One that the server has forced holds against
// everything but a purchase, and the first change that does get through lifts the force.
void AdSubSystem::SetUserGroup(CommercialUserType type, bool isPurchase) {
    StorageAdData& saved = Kept().AdData;
    if (saved.UserGroup >= int(type)) return;
    if (saved.IsForceServerSubUserType && !isPurchase)
        return DebugUtil::Log("Can't SetUserGroup {0} for cur is server forced {1}", int(type),
                              saved.UserGroup.Get());
    // A kind without a row in the tables is passed over silently, and the player keeps the one he
    // has.
    if (!IsKnown(type)) return;
    DebugUtil::Log("Set New usergroup {0} for platfrom type {1}", int(type), GetCurPlatformUserGroup());
    saved.UserGroup = int(type);
    saved.IsForceServerSubUserType = false;
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_USER_GROUP, std::to_string(int(type)));
    BeginWheelAnew();
}

// Unlike SetUserGroup this can also lower the kind, as far as MayForce lets it for someone who has
// or hasn't paid. The mark it leaves keeps CheckUserGroupByTime from raising the kind afterwards.
void AdSubSystem::ServerForceSetUserGroup(CommercialUserType type) {
    const int current = CurUserType();
    if (current == int(type)) return;
    if (!IsKnown(type))
        return DebugUtil::LogError("Can't ServerForceSetUserGroup {0} for cur platformgroup {1} has no it",
                                   int(type), GetCurPlatformUserGroup());
    const bool hasPaid = PurchaseSubSystem::Instance().IsPlayerPaid();
    if (!UserTypeRules::MayForce(CommercialUserType(current), type, hasPaid))
        return DebugUtil::Log("{0} Player Can't Use ServerForceSetUserGroup cur {1} dest {2}",
                              hasPaid ? "Paid" : "Free", current, int(type));
    Kept().AdData.UserGroup = int(type);
    Kept().AdData.IsForceServerSubUserType = true;
    DebugUtil::Log("ServerForceSetUserGroup {0} for platfrom type {1}", int(type), GetCurPlatformUserGroup());
    // The drawn jackpot is dropped, but the turns taken so far still count.
    BeginWheelAnew(false);
}

// ---- Groups ----

void AdSubSystem::CheckPlatformUserType() {
    // Null for a country without a row of its own; both uses below have to allow for that.
    const InitPlatformGroupJson* country =
        FindRow(Table().initplatformgroup, &InitPlatformGroupJson::country, Player().Country.Get());
    if (Kept().AdData.PlatformGroup == 0) {
        DebugUtil::Log("{0} has {1} platform group", Player().Country.Get(),
                       country ? "its own" : "the rest's");
        // This first group goes through MoveTo and not SetPlatformUserGroup, so the wheel isn't
        // begun anew and analytics get the reason "0" instead of "1".
        MoveTo(country ? country->platformGroup_Android : everybody, "0", "");
    }
    const std::string network = Player().Marketing.Network;
    // Whoever came without a paid campaign leaves his country's group. With a country row of 300,
    // an organic player in 300 goes to 200; the next call finds 200, which differs from 300, and
    // leaves him there. One who has paid stays in 300.
    if ((network == "Organic" || network == "CrossPromotion") && country &&
        country->platformGroup_Android == GetCurPlatformUserGroup())
        SetPlatformUserGroup(newcomers, "");
    // Comes after the country and the network, so a known campaign has the last word on the group.
    CheckPlatformUserGroup4Campaign();
    // Has to come last: the moves above can change the group, and DoControl may have put a payer
    // back to JustEntered. Passing true raises him even if the server has forced his kind.
    if (GetCurPlatformUserGroup() == everybody && PurchaseSubSystem::Instance().IsPlayerPaid() &&
        CurUserType() <= int(NotPaidWithin96hours))
        SetUserGroup(FirstPayOver96Hours, true);
}

// The group is stored before DoControl runs, because that checks the player's kind against the
// group he is in now.
void AdSubSystem::MoveTo(int group, const std::string& reason, const std::string& campaign) {
    Kept().AdData.PlatformGroup = group;
    DebugUtil::Log("Change platform user type to {0}", group);
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_ADJUST_NETWORK_UPDATE, std::to_string(group), reason,
                           campaign);
    DoControl();
}

// Answers whether the player is in the group afterwards, so true also when he was there before.
// CheckPlatformUserGroup4Campaign relies on this to apply the campaign's kind again.
bool AdSubSystem::SetPlatformUserGroup(int group, const std::string& campaign) {
    const int current = Kept().AdData.PlatformGroup;
    if (current == group) return true;
    // A payer keeps the group he has, but one who has none yet may still get his first.
    if (current != 0 && PurchaseSubSystem::Instance().IsPlayerPaid()) {
        DebugUtil::Log("Paid player doesn't change platform from {0} to {1}", current, group);
        return false;
    }
    MoveTo(group, "1", campaign);
    BeginWheelAnew();
    return true;
}

void AdSubSystem::DoControl() {
    if (!AdDataConfigManager::Instance().GetCommonData(CurUserType())) {
        DebugUtil::LogWarning("Reset UserType: group {0} has no row for {1}", GetCurPlatformUserGroup(),
                              CurUserType());
        // Written directly, since SetUserGroup never lowers a kind.
        Kept().AdData.UserGroup = int(JustEntered);
    }
}

// ---- Campaigns ----

void AdSubSystem::RequestServerCampaignUserGroup() {
    if (hasAskedForCampaigns_ || !APIManager::Instance().CanReachServer()) return;
    // Set before the answer is known, so a failed request isn't repeated. While the server can't
    // be reached nothing is marked, and a later call tries again.
    hasAskedForCampaigns_ = true;
    DebugUtil::Log("Request campaigns_map data from server");
    CGetConfig request;
    request.set_route("campaigns_map");
    const auto answered = [this](const SGetConfig& answer) {
        if (!answer.has_config()) return DebugUtil::Log("Get null campaigns_map");
        try {
            // If reading throws, nothing is assigned and the earlier list stays.
            campaigns_ = Json::Read<NamedList<int>>(answer.config().json(), {.textIsNumber = true});
            for (const auto& [campaign, group] : campaigns_)
                DebugUtil::Log("campaigns_map {0} : {1}", campaign, group);
        } catch (const JsonError& error) {
            DebugUtil::LogError("campaigns_map: {0}", error.what());
        }
    };
    const auto failed = [](auto, const std::string& reason, const SGetConfig*) {
        DebugUtil::LogWarning("Get campaigns_map data fetch error. err = {0}", reason);
    };
    APIManager::Instance().Send<CGetConfig, SGetConfig>(request, Bound(this, answered), failed);
}

// The first of the server's campaigns whose name is a part of the player's one.
const ServerUserGroupDataJson* AdSubSystem::GetDestPlatformGroup4Campaign(const std::string& campaign) const {
    // Order decides, not length: with "US" listed before "US_Video", the campaign "US_Video_3"
    // gets the group of "US". Capitals have to match as well.
    const auto found = std::ranges::find_if(
        campaigns_, [&](const auto& known) { return campaign.find(known.first) != campaign.npos; });
    if (found == campaigns_.end()) {
        DebugUtil::Log("Player campaign {0} not in server config", campaign);
        return nullptr;
    }
    return FindRow(Table().serverusergroup, &ServerUserGroupDataJson::userGroup, found->second,
                   "Get unconfiged server user group {0}");
}

// Only those who came after this rule began belong to the group of their campaign.
void AdSubSystem::CheckPlatformUserGroup4Campaign() {
    const std::string campaign = Player().Marketing.Campaign;
    const std::string begin = AdDataConfigManager::Instance().GlobalData().Campaign_Group_Time;
    const auto installed = std::int64_t(Player().InstalledAt.Get());
    // Until the server's list has arrived there is nothing to compare, so the player stays where
    // he is; a later call can still move him.
    if (installed == 0 || campaign.empty() || campaigns_.empty()) return;
    // Without a beginning in the tables the rule holds for everybody. Someone who installed at
    // that very moment already falls under it.
    if (!begin.empty() && DateTime::FromMilliseconds(installed).ToLocal() < TableDate::Read(begin).Moment())
        return DebugUtil::Log("cur user installat {0} campaign split time {1}: Don't do campaign to old user",
                              installed, begin);
    const ServerUserGroupDataJson* row = GetDestPlatformGroup4Campaign(campaign);
    // A group that has no row in the common table is refused before the move, as no kind of player
    // could be found in it.
    const bool isKnown = row && FindRow(Table().common, &AdCommonDataJson::platform, row->platformGroup);
    if (!isKnown || !SetPlatformUserGroup(row->platformGroup, campaign)) return;
    // Zero means that the campaign names no kind. The force is then lifted, so that time can raise
    // the kind again.
    if (row->subUserType != 0)
        ServerForceSetUserGroup(CommercialUserType(row->subUserType));
    else
        Kept().AdData.IsForceServerSubUserType = false;
}
