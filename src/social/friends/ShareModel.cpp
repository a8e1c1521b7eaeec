/*
 * Gives the player something to send to others: words with an invitation link, or a picture kept
 * as a file. SystemInvite goes straight to Hand, which fills the clipboard and opens a notice. A
 * room picture goes from the camera to SharePicture, which has Keep write the file first and calls
 * Hand only when that has worked. A failure on that way therefore leaves the clipboard as it was
 * and ends in one general notice. Pictures carry the same invitation link as a plain invitation.
 */
#include "social/friends/ShareModel.h"

#include <fmt/chrono.h>

#include <ctime>
#include <exception>
#include <filesystem>

#include "assets/FilePathTools.h"
#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "engine/data/FileWriter.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Machine.h"
#include "engine/time/Clock.h"
#include "plugins/QuorraNativeBridge.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/popups/NoticeController.h"
#include "util/CameraManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/PhotoGraphBuilder.h"

namespace {

REGISTER_COMPONENT(ShareModel);

std::string Localized(const char* key) { return LocalizationManager::Instance().GetLocalizedString(key); }

void TellFailure() {
    CommonUtils::OpenCommonConfirmWindow({.DescString = Localized("&key.UI_friends_failed")});
}

// The game's name in the lower right corner of what the camera sees, for as long as a picture takes.
class Sign {
public:
    // Sizes follow the view, so the sign takes the same share of the picture at any zoom. With a
    // view 10 wide the sign is 2.4 wide and 0.8 high, and its centre lies 1.4 from the right edge
    // and 0.6 from the lower one.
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
    // The scene object doesn't go with the reference held here; without this call the sign would
    // stay in the room after the picture.
    ~Sign() { object_.Destroy(); }
    // A copy would destroy the same object a second time.
    Sign(const Sign&) = delete;

private:
    SceneObject& object_;
};

}  // namespace

std::string ShareModel::CombineUrl(const std::string& urlName, const std::string& suffixName) const {
    const std::string& server = ConfigurationController::Instance().APIServerURL();
    // An empty link is a valid result: Hand then copies the words alone.
    if (server.empty()) return {};
    // The suffix goes into the query as it stands, so callers have to escape values that may hold
    // an ampersand or a space.
    return server + "/landing_page/" + urlName +
           "?locale=" + LocalizationManager::Instance().GetCurrentLocale() + "&" + suffixName;
}

std::string ShareModel::CombineImageUrl(const std::string& urlName, const std::string& suffixName) const {
    // Nothing is put between this address and "share/", so the configured address has to end with
    // its own slash.
    const std::string files = ConfigurationController::Instance().ResServerURL();
    return files.empty() ? "" : files + "share/" + urlName + "/" + suffixName + ".jpg";
}

// ---- The way out ----

void ShareModel::Hand(const Message& message, const std::string& notice, const char* title) {
    // The line break belongs to the link, so words without one don't end in an empty line.
    QuorraNativeBridge::Copy(message.link.empty() ? message.words : message.words + "\r\n" + message.link);
    CommonUtils::OpenCommonConfirmWindow({.TitleText = title, .DescString = notice});
}

// ---- What there is to tell ----

ShareModel::Message ShareModel::Invitation() const {
    const std::uint64_t player = StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId;
    return {Localized("&key.UI_social_invite_share_msg"),
            CombineUrl("invite", "invite_code=" + std::to_string(player)),
            CombineImageUrl("invite", "share_invite_1")};
}

void ShareModel::SystemInvite() const { Hand(Invitation(), Localized("&key.UI_social_invite_copied")); }

// ---- Pictures ----

void ShareModel::ShareRoom() const {
    Camera* camera = CameraManager::MainCamera();
    std::string picture;
    // Without a camera the picture stays empty, and SharePicture reports that as a failure.
    if (camera) {
        // The sign lives only in this block, so it is gone again before a notice opens.
        const Sign sign(*camera);
        picture = PhotoGraphBuilder(camera).CamCapture();
    }
    SharePicture(picture, Localized("&key.UI_share_room_msg"));
}

void ShareModel::SharePicture(const std::string& jpeg, const std::string& words) const {
    const std::string folder = jpeg.empty() ? "" : Keep(jpeg);
    // Both an empty picture and one that couldn't be written arrive here as an empty folder.
    if (folder.empty()) return TellFailure();
    Hand({words, Invitation().link},
         LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_share_picture_kept", folder),
         "&key.UI_share_picture_title");
}

// A new file each time: nothing that the player has kept there before is lost. Gives the folder, or nothing.
std::string ShareModel::Keep(const std::string& jpeg) {
    std::filesystem::path folder = Machine::PicturesFolder();
    if (folder.empty()) folder = FilePathTools::persistentDataPath_Platform() + "/Share";
    // The clock counts in thousandths of a second, the formatting below needs whole seconds.
    const std::time_t now = Clock::WallTime() / 1000;
    // Dots part the hours, minutes and seconds, as in 13.07.09, because Windows allows no colon in
    // a file name.
    const auto file =
        folder / fmt::format("{} {:%Y-%m-%d %H.%M.%S}.jpg", Localized("&key.Game_Name"), fmt::localtime(now));
    // A full disk or a forbidden folder must not end the game: what is thrown here becomes an
    // empty string, which SharePicture takes for failure.
    try {
        FileWriter::Replace(file, jpeg);
        DebugUtil::Log("file saved : {0}", file.string());
        return folder.string();
    } catch (const std::exception& error) {
        DebugUtil::LogError("the picture can't be kept: {0}", error.what());
        return {};
    }
}
