/*
 * Stands between the player's buttons and the board: it checks whether an action is allowed, takes
 * the price where there is one, and tells the board by a dispatched notice with a count, rather
 * than moving tiles itself. The level's data, the player's resources and the current board are
 * asked for anew in each call, so nothing is kept here. Once the level is over, props, purchases
 * and revival are all refused.
 */
#include "tilegame/board/M3GameHelper.h"

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "network/MirelBI.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/Props.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/PlayEnd.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugUtil.h"

namespace M3GameHelper {

namespace {

void OfferProps(ResourceId prop) {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUYPROP_REMOVE_POPUP, "false");
    const BoostDataJson* boost = MainDataConfigManager::Instance().GetBoost(int(prop));
    if (!boost) return DebugUtil::LogError("There is no row for prop {0}", int(prop));
    UIManager::Instance().OpenWindow(UINameConst::UIFREEPROPS, {*boost});
}

void TellBoard(const char* notice, int count) {
    auto data = std::make_shared<EventData>();
    data->Integer = count;
    EventDispatcher::Instance().DispatchEvent(notice, data);
}

}  // namespace

// Lack of the prop is looked at before the state of the board, so a player without one gets the
// offer even while tiles fly. successCallback runs only at the very end; a refusal returns without
// calling it, and the caller may try again, as UseProp does frame after frame.
void UseGameProp(int propId, Callback<> successCallback, bool isFree) {
    const Prop* prop = FindProp(propId);
    if (!prop) return DebugUtil::LogError("{0} is no prop", propId);
    auto& user = UserData::Instance();
    if (!isFree && !user.CanAford(prop->id, 1))
        return PackGroupSubSystem::Instance().CheckPopupForLack(prop->lack, {},
                                                                [prop] { OfferProps(prop->id); });

    const M3GameManager* manager = M3GameManager::Instance();
    auto& level = LevelDataModel::Instance();
    if (!manager || !manager->IsPlaying() || level.IsOver() || level.IsInItemCD()) return;
    const M3Board& board = manager->Board();
    if (board.Banner().HasFlyingTiles() || !prop->hasWork(board)) return;

    // Paying comes after all the other checks, so a refused use costs nothing, and before the
    // notice, so a failed payment moves no tile.
    if (!isFree && !user.Pay(prop->id, 1, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_BOOST_USE,
                             std::to_string(board.TileClickCount()), std::to_string(level.CurrLevelID()),
                             std::to_string(level.CurLevelFinalDiff)))
        return;
    level.UseItemSuccess(propId, 1);
    TellBoard(prop->notice, 1);
    successCallback();
}

bool PayDiamonds(int price, BiEventRovanti::ItemChangeReason reason) {
    const auto& level = LevelDataModel::Instance();
    if (level.IsOver()) return false;
    return UserData::Instance().Pay(ResourceId::Diamond, price, reason,
                                    InGameLevelSubSystem::Instance().GetLevelCountText(),
                                    std::to_string(level.CurrLevelID()));
}

// costAmount is the price of one piece: at 10, with a buyCount of 3, 30 diamonds go and 3 props
// come.
bool BuyGameProps(const BoostDataJson& boost) {
    constexpr auto reason = BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_BOOST_BUY;
    if (!PayDiamonds(boost.costAmount * boost.buyCount, reason)) return false;
    UserData::Instance().Give({RewardOf(boost.id, boost.buyCount)},
                              {reason, InGameLevelSubSystem::Instance().GetLevelCountText(),
                               std::to_string(LevelDataModel::Instance().CurrLevelID())});
    return true;
}

void Resurrect() {
    const auto& config = M3ConfigManager::Instance().GlobalData();
    auto& level = LevelDataModel::Instance();
    if (level.IsOver()) return;
    PlayEnd::Instance().Accept();
    level.GamePause(false);
    level.RecordResurrect();
    M3GameManager* board = M3GameManager::Instance();
    if (board && config.FastCrashAddTimeAtRevive > 0)
        board->AddFastCrashTime(config.FastCrashAddTimeAtRevive);
    // The clock gets its seconds before this notice, which goes out even where no extra time is
    // configured.
    TellBoard(M3GameEvent::M3_BACK_STEP, config.Revive_Back_Number);
}

}  // namespace M3GameHelper
