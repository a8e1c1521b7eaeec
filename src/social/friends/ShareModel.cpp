#include "social/friends/ShareModel.h"

#include <fmt/chrono.h>

#include <ctime>
#include <exception>
#include <filesystem>

#include "assets/FilePathTools.h"
#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/data/FileWriter.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Machine.h"
#include "engine/time/Clock.h"
#include "network/account/FacebookManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/popups/NoticeController.h"
#include "util/CameraManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/PhotoGraphBuilder.h"
#include "util/StringUtils.h"

namespace {

REGISTER_COMPONENT(ShareModel);

std::string Localized(const char* key) { return LocalizationManager::Instance().GetLocalizedString(key); }

// The game's name in the lower right corner of what the camera sees, for as long as a picture takes.
class Sign {
public:
    explicit Sign(const Camera& camera) : object_(SceneObject::Make("Sign")) {
        const Rect view = camera.View();
        const float width = view.width * 0.24f, edge = view.width * 0.02f;
        object_.layer = Layers::Number("Default");
        auto& name = object_.Add<SpriteRenderer>();
        name.sprite = "TitleAtlas/name";
        name.order = 32000;  // Before everything in the room.
        name.size = {width, width / 3};
        object_.SetPosition({view.x + view.width - edge - width / 2, view.y + edge + width / 6, 0});
    }
    ~Sign() { object_.Destroy(); }
    Sign(const Sign&) = delete;

private:
    SceneObject& object_;
};

}  // namespace

std::string ShareModel::CombineUrl(const std::string& urlName, const std::string& suffixName) const {
    const std::string& server = ConfigurationController::Instance().APIServerURL();
    if (server.empty()) return {};
    return server + "/landing_page/" + urlName +
           "?locale=" + LocalizationManager::Instance().GetCurrentLocale() + "&" + suffixName;
}

std::string ShareModel::InviteUrl() const {
    const std::uint64_t player = StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId;
    return CombineUrl("invite", "invite_code=" + std::to_string(player));
}

void ShareModel::Hand(const std::string& words, const std::string& url, const std::string& notice,
                      const char* title) {
    QuorraNativeBridge::Copy(url.empty() ? words : words + "\r\n" + url);
    CommonUtils::OpenCommonConfirmWindow({.TitleText = title, .DescString = notice});
}

void ShareModel::SystemInvite() const {
    Hand(Localized("&key.UI_social_invite_share_msg"), InviteUrl(),
         Localized("&key.UI_social_invite_copied"));
}

void ShareModel::MessagerInvite() const {
    const auto& config = MainDataConfigManager::Instance().GlobalConfig();
    const bool isShared = FacebookManager::Instance().MessangerShare(
        InviteUrl(), {}, config.facebook_page_id, Localized("&key.Game_Name"),
        Localized("&key.UI_social_invite_share_msg"), Localized("&key.UI_home_play_text"));
    if (!isShared) SystemInvite();
}

void ShareModel::ShareAchievement(const std::string& achievementName) const {
    Hand(LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_share_achievement_msg",
                                                                      achievementName),
         CombineUrl("achivements", "name=" + StringUtils::EscapeForAddress(achievementName)),
         Localized("&key.UI_share_copied"));
}

void ShareModel::ShareGalleryCard(int cardId) const {
    Hand(Localized("&key.UI_social_share_gallery_msg"),
         CombineUrl("gallery_share", "id=" + std::to_string(cardId)), Localized("&key.UI_share_copied"));
}

void ShareModel::ShareRestaurant(int index) const {
    Hand(Localized("&key.UI_share_unlock_restaurant_msg"),
         CombineUrl("share", "map=map" + std::to_string(index)), Localized("&key.UI_share_copied"));
}

void ShareModel::ShareRoom() const {
    if (const std::string folder = KeepPicture(); !folder.empty())
        return Hand(Localized("&key.UI_share_room_msg"), InviteUrl(),
                    LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_share_picture_kept",
                                                                                 folder),
                    "&key.UI_share_picture_title");
    CommonUtils::OpenCommonConfirmWindow({.DescString = Localized("&key.UI_friends_failed")});
}

// A new file each time: nothing that the player has kept there before is lost. Gives the folder, or nothing.
std::string ShareModel::KeepPicture() {
    Camera* camera = CameraManager::MainCamera();
    if (!camera) return {};
    const Sign sign(*camera);
    const std::string picture = PhotoGraphBuilder(camera).CamCapture();
    std::filesystem::path folder = Machine::PicturesFolder();
    if (folder.empty()) folder = FilePathTools::persistentDataPath_Platform() + "/Share";
    const std::time_t now = Clock::WallTime() / 1000;
    if (picture.empty()) return {};
    try {
        FileWriter::Replace(folder / fmt::format("{} {:%Y-%m-%d %H.%M.%S}.jpg", Localized("&key.Game_Name"),
                                                 fmt::localtime(now)),
                            picture);
        return folder.string();
    } catch (const std::exception& error) {
        DebugUtil::LogError("the picture can't be kept: {0}", error.what());
        return {};
    }
}
