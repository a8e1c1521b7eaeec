/*
 * Holds what the server knows of the player, tells it about his device and account, and estimates
 * whether he will buy something. Init() loads the local copy first, so there is something to go by
 * until the answer of Sync() replaces it; after that Frame() repeats the work on two timers. The
 * estimate, type_, is shared by FetchPlayerPurchaseType(), which weighs what is at hand, and
 * TakeOverride(), which comes later with the answer about campaigns.
 */
#include "config/segmentation/spare/PlayerPropertiesManager.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>
#include <utility>
#include <vector>

#include "config/segmentation/ChangeableConfig.h"
#include "config/segmentation/UserGroupConfigManager.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "protocol/others.pb.h"
#include "protocol/personas_api.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/formats/Base64.h"

using namespace QuorraKit::Network::API::Protocol;
using enum PlayerPurchaseType;

namespace {

REGISTER_COMPONENT(PlayerPropertiesManager);

constexpr float secondsBetweenSyncs = 120, secondsBetweenUploads = 300;
constexpr const char* savedAs = "PlayerPropertiesPb";

Ref<StorageCommon> Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

Personas PersonasOf(const StorageCommon& common) {
    Personas player;
    player.set_player_id(common.PlayerId);
    player.set_player_type(AccountManager::Instance().HasBindFacebook());
    player.set_platform("android");
    player.set_installed_at(common.InstalledAt);
    player.set_device_memory(std::to_string(DeviceHelper::GetTotalMemory()));
    player.set_device_model(DeviceHelper::GetDeviceModel());
    player.set_device_type(DeviceHelper::GetDeviceType());
    player.set_device_os_version(DeviceHelper::GetOSName());
    player.set_device_language(DeviceHelper::GetLanguage());
    player.set_network_type(DeviceHelper::GetNetworkName());
    player.set_client_version(common.NaviveVersion);
    player.set_country(common.Country);
    player.set_res_version(common.ResVersion);
    player.set_device_id(common.DeviceId);
    player.set_email(common.Email);
    player.set_facebook_email(common.FacebookEmail);
    player.set_facebook_name(common.FacebookName);
    player.set_facebook_id(common.FacebookId);
    return player;
}

// {"summer sale": 2}: the first campaign that is the player's and says something.
PlayerPurchaseType TypeIn(const std::string& campaign, const std::string& text) {
    NamedList<int> types;
    std::vector<JsonFault> faults;  // A value that is no number says nothing.
    try {
        if (!text.empty())
            types = Json::Read<NamedList<int>>(text, {.faults = &faults, .textIsNumber = true});
    } catch (const JsonError&) {
        return UNKNOWN;
    }
    // For the campaign "US Summer Sale" the entry {"summer sale": 2} matches and gives the type
    // with the number 2. An entry below 1 is passed over even if its name fits, and the search
    // goes on.
    const auto found = std::ranges::find_if(types, [&](const auto& type) {
        return type.second >= 1 && PlayerPropertiesManager::FuzzyContains(campaign, type.first);
    });
    return found == types.end() ? UNKNOWN : PlayerPurchaseType(found->second);
}

}  // namespace

PlayerPropertiesManager::PlayerPropertiesManager() : personas_(std::make_unique<Personas>()) {}
// Defined here, where Personas is a complete type, as the unique_ptr needs for deleting it.
PlayerPropertiesManager::~PlayerPropertiesManager() = default;

void PlayerPropertiesManager::Init(Callback<bool> synced) {
    Load();
    Sync(std::move(synced));
    Upload();
    FetchPlayerPurchaseType();
}

void PlayerPropertiesManager::Frame() {
    syncTimer_ += Clock::FrameTime();
    uploadTimer_ += Clock::FrameTime();
    // The timer starts again from 0, so what it has run over is dropped. The purchase type is
    // worked out before the campaigns are asked about, so a player just found to be PAID costs no
    // request.
    if (syncTimer_ >= secondsBetweenSyncs) {
        syncTimer_ = 0;
        Sync();
        FetchPlayerPurchaseType();
        if (type_ != PAID) FetchMarketingOverrides(Bound(this, &PlayerPropertiesManager::TakeOverride));
    }
    // ManualUpload() resets the timer itself, so an upload by hand also puts off the next regular
    // one by 300 seconds.
    if (uploadTimer_ >= secondsBetweenUploads) ManualUpload();
}

// ---- What the server knows ----

// A damaged copy counts as none: the server has it.
void PlayerPropertiesManager::Load() {
    try {
        // Read into an object of its own: a failed parse can leave it half filled, and personas_
        // must not change then.
        Personas stored;
        if (Preferences::Has(savedAs) &&
            stored.ParseFromString(Base64::Decode(Preferences::GetText(savedAs))))
            *personas_ = stored;
    } catch (const std::invalid_argument&) {
    }
}

void PlayerPropertiesManager::Save() const {
    Preferences::SetText(savedAs, Base64::Encode(personas_->SerializeAsString()));
}

void PlayerPropertiesManager::Sync(Callback<bool> synced) {
    // One question at a time: a call during another is told false at once, and the flag stays set
    // for the first one.
    if (std::exchange(isSyncing_, true)) return synced(false);
    ChangeableConfig::Instance().FetchDataAsync(false);
    const auto answered = [this, synced](const SGetPersonas& answer) {
        *personas_ = answer.personas();
        Save();
        // Cleared before the callback runs, so that the callback may start the next Sync().
        isSyncing_ = false;
        isInitialized_ = true;
        synced(true);
    };
    const auto failed = [this, synced](ErrorCode, const std::string& reason, const SGetPersonas*) {
        UserGroupConfigManager::ReportFailure("CGetPersonas", reason);
        isSyncing_ = false;
        synced(false);
    };
    APIManager::Instance().Send<CGetPersonas, SGetPersonas>({}, Bound(this, answered), Bound(this, failed));
}

void PlayerPropertiesManager::Upload() {
    const auto common = Common();
    if (!common) return;
    CUpdatePersonas request;
    *request.mutable_personas() = PersonasOf(*common);
    const auto failed = [](ErrorCode, const std::string& reason, const SUpdatePersonas*) {
        UserGroupConfigManager::ReportFailure("CUpdatePersonas", reason);
    };
    APIManager::Instance().Send<CUpdatePersonas, SUpdatePersonas>(request, {}, failed);
}

void PlayerPropertiesManager::ManualUpload() {
    uploadTimer_ = 0;
    Upload();
}

// ---- Whether the player will buy something ----

void PlayerPropertiesManager::FetchPlayerPurchaseType() {
    if (const auto common = Common()) {
        // The sources in order of rank: money spent, then an override by marketing, then the flags
        // of Firebase. Without storage only the flags are left.
        const auto predicted = PlayerPurchaseType(common->AdsPredictUserGroup.Get());
        // The saved guess only fills a gap, so it doesn't undo a type that was found since the
        // start.
        if (type_ == UNKNOWN) type_ = predicted;
        if (common->RevenueUSDCents != 0) return void(type_ = PAID);
        if (common->AdsUserGroupMarketingOverride && predicted >= PAID) return void(type_ = predicted);
    }
    const FirebasePlugin* firebase = SDK::Instance().firebasePlugin;
    // Without Firebase, type_ keeps what it has by now.
    if (!firebase || !firebase->IsInitialized()) return;
    ChangeableConfig::Instance().FetchDataAsync(false);
    // The likeliest comes first, and the first flag that is set decides. If none is set, type_
    // stays as it is.
    for (const auto& [flag, type] : {std::pair("purchase_probability_most_likely", HIGH_POSSIBILITY_TO_PAY),
                                     {"purchase_probability_middle", LOW_POSSIBILITY_TO_PAY},
                                     {"purchase_probability_least_likely", NO_POSSIBILITY_TO_PAY}})
        if (firebase->GetService().ValueFlag(flag)) return void(type_ = type);
}

void PlayerPropertiesManager::FetchMarketingOverrides(Callback<PlayerPurchaseType> found) {
    const auto common = Common();
    const std::string campaign = common ? common->Marketing.Campaign.Get() : "";
    // The callback is called on each way out: here without a request, and below after an answer or
    // a failure. UNKNOWN means that there is no override.
    if (campaign.empty()) return found(UNKNOWN);
    CGetConfig request;
    request.set_route("campaigns_group");
    // The campaign is copied into the handler, so the answer is matched against the one that held
    // when the question was sent.
    const auto answered = [=](const SGetConfig& answer) { found(TypeIn(campaign, answer.config().json())); };
    const auto failed = [=](ErrorCode, const std::string& reason, const SGetConfig*) {
        UserGroupConfigManager::ReportFailure("campaigns_group", reason);
        found(UNKNOWN);
    };
    APIManager::Instance().Send<CGetConfig, SGetConfig>(request, answered, failed);
}

void PlayerPropertiesManager::TakeOverride(PlayerPurchaseType type) {
    const auto common = Common();
    // The player may have become PAID while the question was under way, and that outranks a
    // campaign.
    if (type == UNKNOWN || type_ == PAID || !common) return;
    type_ = type;
    // Both are saved together, since FetchPlayerPurchaseType() puts the saved type before the
    // flags of Firebase only if the override is marked.
    common->AdsPredictUserGroup = int(type);
    common->AdsUserGroupMarketingOverride = true;
}

bool PlayerPropertiesManager::FuzzyContains(std::string_view text, std::string_view part) {
    // Drops white space and capitals on both sides: "US Summer Sale" becomes "ussummersale", which
    // contains "summersale". Other signs stay, so "summer_sale" isn't found in it. An empty part
    // is found in every text.
    const auto plain = [](std::string_view words) {
        std::string letters;
        // Unsigned, because std::isspace and std::tolower are undefined for negative values, which
        // a plain char beyond ASCII can have.
        for (const unsigned char letter : words)
            if (!std::isspace(letter)) letters += char(std::tolower(letter));
        return letters;
    };
    return plain(text).find(plain(part)) != std::string::npos;
}
