/*
 * Decides when the player may be asked to like the game or to sign in, at most once a day each,
 * from marks in the saved StorageTovel. The question about liking only reads its marks: whoever
 * shows it must call RecordLikeUsPopToday, or it may come again the same day. PopFBLoginFirst sets
 * its own mark.
 */
#include "social/friends/FBModel.h"
#include "network/account/AccountManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

static Ref<StorageTovel> Tovel() { return StorageManager::Instance().GetStorage<StorageTovel>(); }

// Unlike SocialSubSystem it asks friends only, and doesn't mind how far they have come.
bool FBModel::ShouldPopUpFBLikeUs() const {
    const StorageTovelLikeUs& likes = Tovel()->LikeUsData;
    // The first reason found wins and is the one logged; no reason at all means yes.
    const char* reason = nullptr;
    if (!AccountManager::Instance().HasBindFacebook())
        reason = "the player hasn't signed in";
    else if (likes.IsLiked)
        reason = "he has liked the game already";
    else if (CommonUtils::IsToday(likes.Dt))
        reason = "he was asked today";
    DebugUtil::Log("Like Us: {0}", reason ? reason : "he may be asked");
    return !reason;
}

void FBModel::LikeUs() { Tovel()->LikeUsData.IsLiked = true; }
void FBModel::RecordLikeUsPopToday() { Tovel()->LikeUsData.Dt = CommonUtils::GetCurTime(); }

bool FBModel::ShouldShowFBBindingIcon() const { return !AccountManager::Instance().HasBindFacebook(); }

bool FBModel::IsShouldPopFBLoginFirst() const {
    // Both times are kept in thousandths of a second and compared in seconds.
    return IsOpen() && ShouldShowFBBindingIcon() &&
           !Utils::IsSameDay(CommonUtils::GetTimeStamp() / 1000, Tovel()->FacebookLoginLastPopTime / 1000);
}

void FBModel::PopFBLoginFirst() {
    // Marked before the window opens, so the attempt itself uses up the day.
    Tovel()->FacebookLoginLastPopTime = CommonUtils::GetTimeStamp();
    UIManager::Instance().OpenHomeWindow(UINameConst::FBLoginFirst);
}
