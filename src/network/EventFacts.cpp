/*
 * Fills in the facts that go with analytics events. The player's part comes from the save and the
 * account and is left unset when there is no save; the device's part comes from DeviceHelper and
 * the native bridge. Time, network, login, save versions and test groups are added last. User
 * groups, extras and the event's number are not set here: BIManager adds those when it signs and
 * encodes.
 */
#include "network/EventFacts.h"

#include <fmt/format.h>
#include <time.h>

#include "config/segmentation/ChangeableConfig.h"
#include "network/APIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

void AddPlayer(BiEvent::Common& facts, const StorageCommon& saved) {
    const auto& account = AccountManager::Instance();
    facts.set_player_id(saved.PlayerId);
    // The order decides for a player with both: a bound Facebook account counts before an email.
    facts.set_player_type(account.HasBindFacebook() ? PLAYER_TYPE_FACEBOOK
                          : account.HasBindEmail()  ? PLAYER_TYPE_EMAIL
                                                    : PLAYER_TYPE_GUEST);
    facts.set_player_name(saved.Name);
    facts.set_player_email(saved.Email);
    facts.set_facebook_id(saved.FacebookId);
    facts.set_facebook_email(saved.FacebookEmail);
    facts.set_facebook_name(saved.FacebookName);
    facts.set_adid(saved.Adid);
    facts.set_idfa(saved.Idfa);
    facts.set_adjust_id(saved.AdjustId);
    facts.set_installed_at(saved.InstalledAt);
    facts.set_revenue_usd_cents(saved.RevenueUSDCents);
    // The number passes through int, so a group of -1 would arrive as 4294967295.
    facts.set_user_group_ad(std::uint32_t(int(saved.AdsPredictUserGroup)));
    facts.set_campaign_type_code(saved.CampaignTypeCode);
    facts.set_device_country(saved.Country);
    facts.set_resource_version(saved.ResVersion);
}

// Hours ahead of UTC, without summer time: "1", "-3.5".
std::string HoursAheadOfUtc() {
    tzset();
    // timezone counts seconds west of UTC, hence the minus: India's -19800 gives 5.5. Turning it
    // into a double before dividing keeps the half hour.
    return fmt::format("{}", double(-timezone) / 3600);
}

void AddDevice(BiEvent::Common& facts) {
    facts.set_platform(Platform(DeviceHelper::GetPlatform()));
    facts.set_environment("prod");
    facts.set_client_version(std::to_string(QuorraNativeBridge::AndroidVersionCode()));
    facts.set_client_version_name(QuorraNativeBridge::AndroidVersionName());
    facts.set_device_id(DeviceHelper::GetDeviceId());
    facts.set_device_os_name(DeviceHelper::GetOSName());
    // GetOSVersion returns the same text as GetOSName, so both fields are equal.
    facts.set_device_os_version(DeviceHelper::GetOSVersion());
    facts.set_device_screen_resolution(DeviceHelper::GetResolution());
    facts.set_device_language(DeviceHelper::GetLanguage());
    facts.set_device_memory(std::to_string(DeviceHelper::GetTotalMemory()));
    facts.set_device_model(DeviceHelper::GetDeviceModel());
    facts.set_device_type(DeviceHelper::GetDeviceType());
    facts.set_device_timezone(HoursAheadOfUtc());
    facts.set_ip(DeviceHelper::GetLocalIp());
}

}  // namespace

BiEvent::Common EventFacts() {
    BiEvent::Common facts;
    const auto& storage = StorageManager::Instance();
    if (const auto saved = storage.GetStorage<StorageCommon>()) AddPlayer(facts, *saved);
    AddDevice(facts);
    // The server's time when the facts are gathered, not when an event happened. Events signed
    // together share it.
    facts.set_created_at(std::uint64_t(APIManager::Instance().GetServerTime()));
    facts.set_network_type(DeviceHelper::GetNetworkName());
    facts.set_has_network(APIManager::Instance().HasNetwork());
    facts.set_has_login(AccountManager::Instance().HasLogin());
    facts.set_local_version(storage.LocalVersion);
    facts.set_remote_version_ack(storage.RemoteVersionACK());
    facts.set_remote_version_local(storage.RemoteVersionSYN());
    const auto& groups = ChangeableConfig::Instance();
    // Other players' facts carry no test groups at all.
    if (groups.IsTargetPlayer()) facts.set_abtests(groups.GetGroups());
    return facts;
}
