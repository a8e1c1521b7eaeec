#include "social/friends/ShareModel.h"

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

namespace {

REGISTER_COMPONENT(ShareModel);

}  // namespace

std::string ShareModel::CombineUrl(const std::string& urlName, const std::string& suffixName) const {
    return ConfigurationController::Instance().APIServerURL() + "/landing_page/" + urlName +
           "?locale=" + LocalizationManager::Instance().GetCurrentLocale() + "&" + suffixName;
}

void ShareModel::SystemInvite() const {
    const std::uint64_t player = StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId;
    QuorraNativeBridge::Copy(
        LocalizationManager::Instance().GetLocalizedString("&key.UI_social_invite_share_msg") + "\r\n" +
        CombineUrl("invite", "invite_code=" + std::to_string(player)));
}
