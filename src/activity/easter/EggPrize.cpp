/*
 * Turns a reward into a picture, an amount and a name for the windows. A place is found through
 * the room of the event, a resource or an effect through the bonus table, where the id is the
 * number of the row and not of the thing itself. Only a resource has an amount and only the other
 * two have a name, so windows can join both strings without asking for the type.
 */
#include "activity/easter/EggPrize.h"

#include "activity/ActivityDataManager.h"
#include "activity/easter/EggPool.h"
#include "config/localization/LocalizationManager.h"
#include "home/rooms/PlaceName.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/resources/Reward.h"
#include "ui/popups/UIUtils.h"

using enum Easter2022EggReward::RewardType;

static const HomeDataConfigManager& Home() { return HomeDataConfigManager::Instance(); }

void EggPrize::ShowPicture(Image* image, const Easter2022EggReward& reward) {
    if (reward.rtype == Node) {
        const int room =
            ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_easter2022).roomID;
        return UIUtils::ShowPicture(image, PlaceIn(room, reward.id));
    }
    const ActivityBonusJson* bonus = ActivityDataManager::Instance().GetActivityBonus(reward.id);
    if (!bonus) return;
    ResData prize = bonus->ToResData();
    prize.sprite_name = bonus->icon_res;
    UIUtils::ShowPicture(image, prize);
}

std::string EggPrize::Amount(const Easter2022EggReward& reward) {
    const ActivityBonusJson* bonus =
        reward.rtype == Resource ? ActivityDataManager::Instance().GetActivityBonus(reward.id) : nullptr;
    return bonus ? RewardOf(bonus->rewardid, reward.num).NumString("×") : "";
}

std::string EggPrize::Name(const Easter2022EggReward& reward) {
    if (reward.rtype == Node) return PlaceName(reward.id);
    const ActivityBonusJson* bonus =
        reward.rtype == Effect ? ActivityDataManager::Instance().GetActivityBonus(reward.id) : nullptr;
    const TileEffectDataJson* effect = bonus ? Home().GetTileEffectData(bonus->rewardid) : nullptr;
    return effect ? LocalizationManager::Instance().GetLocalizedString(effect->name) : "";
}

// Resources are alike when their bonuses lead to the same rewardid, whatever their ids and numbers
// are. Effects and places must agree in all fields, and a resource whose bonus isn't found is like
// nothing, not even itself.
bool EggPrize::AreAlike(const Easter2022EggReward& one, const Easter2022EggReward& other) {
    if (one.rtype != Resource || other.rtype != Resource) return one == other;
    const auto& tables = ActivityDataManager::Instance();
    const ActivityBonusJson *first = tables.GetActivityBonus(one.id),
                            *second = tables.GetActivityBonus(other.id);
    return first && second && first->rewardid == second->rewardid;
}
