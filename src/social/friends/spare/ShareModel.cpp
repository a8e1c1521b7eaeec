/*
 * Shares through the social network and falls back to the clipboard. The methods for achievements,
 * cards and restaurants each build a message of words, page link and picture address, and pass it
 * to Share. UploadImageAndShare has to go to the server first, since its message needs the address
 * that the upload brings back. Its waiting window opens before the request and is closed by
 * whichever answer comes, success or failure.
 */
#include "social/friends/ShareModel.h"

#include <stdexcept>

#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/system/Http.h"
#include "network/APIManager.h"
#include "network/account/FacebookManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "protocol/ProtocolText.h"
#include "protocol/error_code.pb.h"
#include "protocol/helpers.pb.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/spare/WaitingManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

using namespace QuorraKit::Network::API::Protocol;

static std::string Localized(const char* key) {
    return LocalizationManager::Instance().GetLocalizedString(key);
}

void ShareModel::Share(const Message& message, const char* notice) const {
    DebugUtil::Log("Share : {0}, with the picture {1}", message.words, message.picture);
    auto& network = FacebookManager::Instance();
    const std::string& page = MainDataConfigManager::Instance().GlobalConfig().facebook_page_id;
    // When the messenger has taken the message, nothing else may run, or the player would share
    // twice.
    if (network.MessangerShare(message.link, message.picture, page, Localized("&key.Game_Name"),
                               message.words, Localized("&key.UI_home_play_text")))
        return;
    // The feed gets the link alone; the words and the picture address stay behind. Only the
    // clipboard way below uses the notice.
    if (QuorraNativeBridge::IsFacebookInstalled())
        network.FeedShare(message.link, {}, {}, {});
    else
        Hand(message, Localized(notice));
}

void ShareModel::MessagerInvite() const { Share(Invitation(), "&key.UI_social_invite_copied"); }

void ShareModel::ShareAchievement(const std::string& achievementName) const {
    // The name stands plain in the words but escaped in the link, where an ampersand in it would
    // begin another parameter.
    Share({LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_share_achievement_msg",
                                                                        achievementName),
           CombineUrl("achivements", "name=" + Http::Escape(achievementName)),
           CombineImageUrl("achievement", "share_achievement_1")});
}

void ShareModel::ShareGalleryCard(int cardId) const {
    Share({Localized("&key.UI_social_share_gallery_msg"),
           CombineUrl("gallery_share", "id=" + std::to_string(cardId)),
           CombineImageUrl("gallery_share", "share_Gallery_1")});
}

void ShareModel::ShareRestaurant(int index) const {
    // Index 3 gives the query map=map3 and the picture share/map3/share_level_3.jpg.
    const std::string number = std::to_string(index);
    Share({Localized("&key.UI_share_unlock_restaurant_msg"), CombineUrl("share", "map=map" + number),
           CombineImageUrl("map" + number, "share_level_" + number)});
}

void ShareModel::UploadImageAndShare(const std::string& jpeg, const std::string& linkUrlName,
                                     const std::string& titleName, const std::string& words) const {
    // Thrown before the waiting window opens, so none is left standing.
    if (jpeg.empty()) throw std::invalid_argument(titleName + " data cannot be null");
    // Runs after this call has returned, and therefore holds copies of the texts instead of
    // references.
    const auto uploaded = [=, this](const SUploadFile& answer) {
        WaitingManager::Instance().CloseWindow();
        DebugUtil::Log("Upload image success : {0}, imageUrl : {1}", titleName, answer.file_rul());
        // The picture's address is itself a parameter here and must be escaped; the message below
        // takes it unescaped, as an address of its own.
        const std::string query =
            "name=" + Http::Escape(titleName) + "&imgUrl=" + Http::Escape(answer.file_rul());
        Share({words, CombineUrl(linkUrlName, query), answer.file_rul()});
    };
    // Uses nothing of the model, so unlike the success handler it isn't bound to it.
    const auto failed = [titleName](ErrorCode code, const std::string& reason, const SUploadFile*) {
        WaitingManager::Instance().CloseWindow();
        DebugUtil::LogWarning("Upload image failed {0} {1} {2}", titleName, ValueText(code), reason);
        CommonUtils::OpenCommonConfirmWindow({.DescString = Localized("&key.UI_friends_failed")});
    };
    CUploadFile request;
    request.mutable_file()->set_file_type("jpg");
    request.mutable_file()->set_file_data(jpeg);
    // Opened before sending, so that even an immediate answer finds a window to close.
    WaitingManager::Instance().OpenWindow();
    APIManager::Instance().Send<CUploadFile, SUploadFile>(request, Bound(this, uploaded), failed);
}
