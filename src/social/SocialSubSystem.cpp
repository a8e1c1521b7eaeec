/*
 * Decides when to invite the player to the page, and thanks him once for going there. The button
 * needs a page, no earlier like and enough passed levels; the popup adds its own timing to that
 * same test. Both depend on the saved LikeUsData, where LikedUs() sets the flag that ends the
 * invitations.
 */
#include "social/SocialSubSystem.h"

#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/Reward.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/Global.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"

namespace {

const GlobalDataJson& Rules() { return MainDataConfigManager::Instance().GlobalConfig(); }
StorageTovelLikeUs& Likes() { return StorageManager::Instance().GetStorage<StorageTovel>()->LikeUsData; }

// A clock that was ahead at the player's first login counts as long ago.
bool IsNew() {
    const double hours = AdSubSystem::Instance().HoursSinceInstall();
    // The limit is in minutes: at 90, a player of 1.4 hours (84 minutes) is new, and one of 1.5
    // hours isn't.
    return hours >= 0 && hours * 60 < Rules().LikeUsNotShowTime;
}

}  // namespace

bool SocialSubSystem::AsksForLike() const {
    return !Global::OwnPage().empty() && !Likes().IsLiked &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >= Rules().LikeUsUnlockLevel;
}

bool SocialSubSystem::ShouldPopUpFBLikeUs() const {
    // The first invitation skips both time checks; they hold back only the repeats.
    return AsksForLike() && (!Likes().Has_popuped || (!IsNew() && !CommonUtils::IsToday(Likes().Dt)));
}

void SocialSubSystem::LikedUs() {
    if (Likes().IsLiked) return;
    // Set before the reward window is shown, so a second call already stops at the check above.
    Likes().IsLiked = true;
    const ResData thanks = RewardOf(ResourceId::Diamond, Rules().LikeUsBonusDiamond);
    UIGetRewardController::Show({thanks}, {}, {UserData::Reason::ITEM_CHANGE_REASON_LIKEUS});
    if (auto* bar = CurrencyUtils::InsUi()) bar->UpdateExtras();
}
