/*
 * Puts together the daily video gift and hands it over. Today starts from the bonus in the tables,
 * raises it for owners of a membership card and appends the event's share; Give passes such a list
 * to the player's data and answers what that returns. Neither keeps any state, so whoever shows a
 * gift has to hold on to the list and pass it to Give.
 */
#include "shop/bonus/DailyGift.h"

#include <algorithm>
#include <iterator>

#include "activity/ActivitySubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

static constexpr const char* placement = ConstDefine::DailyBonusRV;

std::vector<ResData> DailyGift::Today() {
    const auto& tables = AdDataConfigManager::Instance();
    std::vector<ResData> gift = tables.GetVideoBonus(placement);
    if (gift.empty()) {
        DebugUtil::LogError("Can't find bonus for {0} in usergroup {1}", placement,
                            AdSubSystem::Instance().CurUserType());
        // Leaves before the additions, because gift[0] is read below and an event's goods mustn't
        // come alone.
        return {};
    }
    if (PurchaseSubSystem::Instance().IsMasterCardUser()) {
        const AdGlobalDataJson& more = tables.GlobalData();
        // Diamonds are raised only as the first entry: 20 in the tables and 5 extra make 25.
        // Another resource there stays as it is.
        if (ResourceId(gift[0].id) == ResourceId::Diamond)
            gift[0] = RewardOf(gift[0].id, gift[0].num.Num() + more.DailyBonusAddByMasterCard);
        if (more.DailyBonusAddBubbleByMasterCard > 0)
            gift.push_back(
                RewardOf(ResourceId::RESOURCE_ITEM_MATCH_ID, more.DailyBonusAddBubbleByMasterCard));
    }
    // These have to stay last: the window counts them off the end to find out whether there is a
    // second gift of its own.
    std::ranges::copy(ActivitySubSystem::Instance().AddDailyBonus(), std::back_inserter(gift));
    return gift;
}

std::vector<ResData> DailyGift::Give(const std::vector<ResData>& gift) {
    return UserData::Instance().Give(
        gift, {BiEventRovanti::ITEM_CHANGE_REASON_ADS, InGameLevelSubSystem::Instance().GetLevelCountText(),
               "0", placement});
}
