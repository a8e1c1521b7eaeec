// The player's friends, and what he shows them.

#include <fmt/format.h>

#include "debug/panel/network/Questions.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "network/account/FacebookManager.h"
#include "social/friends/FBModel.h"
#include "social/friends/ShareModel.h"
#include "social/friends/spare/FacebookPicMgr.h"
#include "social/friends/spare/ShareUtils.h"
#include "social/mail/MailModel.h"
#include "util/CameraManager.h"
#include "util/PhotoGraphBuilder.h"

namespace {

void CountInvitable() {
    // The number is told from the callback, so the line appears when the list has come, not when
    // the button is pressed.
    FacebookManager::Instance().GetFBFriendInvitable([](const std::vector<FacebookFriendInfoModel>& friends) {
        Questions::Say(fmt::format("{} friends could be invited", friends.size()));
    });
}

void RequestApp() {
    // The result says whether the request went out. What the invited friends do with it isn't
    // awaited here.
    const bool isAsked = FacebookManager::Instance().AppRequest("Come play");
    Questions::Say(isAsked ? "the network is asked to invite somebody" : "there is no network");
}

void ShareLink() {
    const std::string link = ShareModel::Instance().CombineUrl("share", "map=map1");
    // As with AppRequest, true means that the link was handed over, not that somebody has posted
    // it.
    const bool isShared = FacebookManager::Instance().FeedShare(link, "My room", "Come and see", "");
    Questions::Say(isShared ? "the network has the link" : "there is no network");
}

// In the field: a member's number, such as "mia".
void FetchFace() {
    FacebookPicMgr::Instance().GetFacebookPic(
        Questions::text, [](const std::string&, const std::shared_ptr<Texture>& picture) {
            // The picture is a pointer that may be null, so it is tested before its size is read.
            Questions::Say(picture ? fmt::format("a face of {} x {}", picture->Width(), picture->Height())
                                   : "nobody has no face");
        });
}

void ShowPrompts() {
    const auto& friends = FBModel::Instance();
    // The conditions are asked one by one and told as true or false, which shows why a prompt does
    // or doesn't come up without playing up to it.
    Questions::Say(fmt::format("asks for a like: {}, shows the way to sign in: {}, invites to it: {}",
                               friends.ShouldPopUpFBLikeUs(), friends.ShouldShowFBBindingIcon(),
                               friends.IsShouldPopFBLoginFirst()));
    Questions::Say(fmt::format("a letter from a room waits: {}", MailModel::Instance().HasRewardMail()));
}

void LikeUs() {
    FBModel::Instance().LikeUs();
    Questions::Say("he likes us, and isn't asked again");
}
void RecordLikeUsPopToday() {
    FBModel::Instance().RecordLikeUsPopToday();
    Questions::Say("he has been asked for today");
}

// ---- Pictures ----

Pixels Windows() {
    // Takes what the camera of the user interface sees, draws it into a texture and reads the
    // pixels back. If no texture comes of it, the result is an empty Pixels, so whoever calls gets
    // a value in any case and has no pointer to test.
    const auto picture = PhotoGraphBuilder(CameraManager::UICamera()).CamCapture2Texture();
    return picture ? picture->Read() : Pixels();
}

void UploadPicture() {
    // The picture is taken at the moment of the click and goes on as JPEG data, while ShareImg
    // below passes the raw pixels.
    ShareModel::Instance().UploadImageAndShare(Windows().ToJpeg(), "achivements", "first room",
                                               "My first room!");
}

// The entries that call a model straight from a lambda say nothing themselves. An answer line
// appears for them only if the call throws, as Questions::Ask then tells the error. The table is
// matched by name in steps files, so renaming an entry breaks the steps that ask for it.
const Question questions[] = {
    {"FriendsToInvite", CountInvitable},
    {"AppRequest", RequestApp},
    {"ShareLink", ShareLink},
    {"FacebookPic", FetchFace},
    {"Prompts", ShowPrompts},
    {"LikeUs", LikeUs},
    {"RecordLikeUsPopToday", RecordLikeUsPopToday},
    {"PopFBLoginFirst", [] { FBModel::Instance().PopFBLoginFirst(); }},
    {"Invitation", [] { ShareModel::Instance().SystemInvite(); }},
    {"InvitationByMessenger", [] { ShareModel::Instance().MessagerInvite(); }},
    {"ShareAchievement", [] { ShareModel::Instance().ShareAchievement("first_room"); }},
    {"ShareGalleryCard", [] { ShareModel::Instance().ShareGalleryCard(1); }},
    {"ShareRestaurant", [] { ShareModel::Instance().ShareRestaurant(1); }},
    {"ShareImg", [] { ShareUtils::ShareImg(Windows(), "Look at this!"); }},
    {"UploadImageAndShare", UploadPicture},
};
const Questions friends("Friends", questions);

}  // namespace
