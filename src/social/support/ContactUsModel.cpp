/*
 * Carries the talk between the player and the server: it asks for unread answers, fetches the list
 * and sends what he wrote. Two things are held between calls, the draft and the message whose
 * arrival isn't confirmed. Sending fills the second and the server's answer clears it, so a retry
 * after a failure sends the same message again. Both are dropped when the player changes.
 */
#include "social/support/ContactUsModel.h"

#include "config/ConfigurationController.h"
#include "network/APIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "protocol/error_code.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/RedPointCenter.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

REGISTER_COMPONENT(ContactUsModel);

bool ContactUsModel::HasSupport() { return ConfigurationController::Instance().HasAPIServer(); }

// What one player writes is not for the next one's talk.
void ContactUsModel::InitImmediately() {
    AccountManager::Instance().PlayerChanging.Add(Bound(this, [this] {
        Draft.clear();
        unconfirmed_.Clear();
    }));
}

void ContactUsModel::CheckAnswer() {
    if (!APIManager::Instance().CanReachServer()) return;
    const auto answered = [](const SCheckUserComplainMessage& answer) {
        // A "no" leaves the dot as it is; the window puts it out once it has loaded the talk.
        if (answer.result()) RedPointCenter::Instance().Set("menu.set.contact_us", 1);
    };
    APIManager::Instance().Send<CCheckUserComplainMessage, SCheckUserComplainMessage>({}, answered);
}

void ContactUsModel::GetMessageList(Callback<const Messages&> answered, Callback<> failed) {
    const auto tell = [failed](ErrorCode code, const std::string& reason, const Messages*) {
        DebugUtil::LogWarning("ContactUs get messageList failed errno = {0} errmsg = {1}", int(code), reason);
        failed();
    };
    APIManager::Instance().Send<CListUserComplainMessage, Messages>({}, std::move(answered), tell);
}

void ContactUsModel::SenMyMessage(const std::string& text, Callback<const Message&> sent, Callback<> failed) {
    // The same text as the unconfirmed one keeps its old created_at, which makes the retry equal
    // to the first try. Once confirmed it is cleared, so the same words written later become a new
    // message with a new time.
    if (unconfirmed_.message() != text) unconfirmed_ = Write(text);
    // The message is captured as a copy, because unconfirmed_ may be cleared or replaced before
    // `sent` gets it.
    const auto answered = [this, sent, message = unconfirmed_](const SSendUserComplainMessage&) {
        // A newer message may have taken the place meanwhile. If this one was written at 100 and
        // the newer at 105, the times differ and the newer stays unconfirmed.
        if (unconfirmed_.created_at() == message.created_at()) unconfirmed_.Clear();
        // A draft that has changed since the sending is kept.
        if (Draft == message.message()) Draft.clear();
        sent(message);
    };
    const auto tell = [failed](ErrorCode code, const std::string& reason, const SSendUserComplainMessage*) {
        DebugUtil::LogWarning("ContactUs send message failed errno = {0} errmsg = {1}", int(code), reason);
        failed();
    };
    CSendUserComplainMessage request;
    *request.mutable_message() = unconfirmed_;
    APIManager::Instance().Send<CSendUserComplainMessage, SSendUserComplainMessage>(
        request, Bound(this, answered), tell);
}

// With the message goes what the support would ask the player for.
ContactUsModel::Message ContactUsModel::Write(const std::string& text) {
    const auto player = StorageManager::Instance().GetStorage<StorageCommon>();
    Message message;
    message.set_player_id(player->PlayerId);
    message.set_message(text);
    message.set_created_at(std::uint64_t(CommonUtils::GetUTCTime()));
    // The address that the player gave goes first; the one from Facebook fills in only when that
    // is empty.
    message.set_email(player->Email->empty() ? player->FacebookEmail.Get() : player->Email.Get());
    message.set_revenue_usd_cents(player->RevenueUSDCents);
    message.set_last_level(std::uint32_t(InGameLevelSubSystem::Instance().GetPassedLevelCount()));
    message.set_device_type(DeviceHelper::GetDeviceType());
    message.set_device_model(DeviceHelper::GetDeviceModel());
    message.set_device_memory(std::to_string(DeviceHelper::GetTotalMemory()));
    message.set_network_type(DeviceHelper::GetNetworkName());
    message.set_res_version(player->ResVersion);
    message.set_native_version(std::to_string(QuorraNativeBridge::AndroidVersionCode()));
    message.set_platform(Platform(DeviceHelper::GetPlatform()));
    return message;
}
