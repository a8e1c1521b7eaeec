#include "tilegame/board/M3GameHelper.h"

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "network/MirelBI.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/PlayEnd.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugUtil.h"

namespace M3GameHelper {

namespace {

using enum ResourceId;

void OfferProps(ResourceId prop) {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUYPROP_REMOVE_POPUP, "false");
    const BoostDataJson* boost = MainDataConfigManager::Instance().GetBoost(int(prop));
    if (!boost) return DebugUtil::LogError("There is no row for prop {0}", int(prop));
    UIManager::Instance().OpenWindow(UINameConst::UIFREEPROPS, {*boost});
}

bool HasWork(const M3Board& board, ResourceId prop) {
    switch (prop) {
        case RESOURCE_ITEM_BACK_ID:
            return board.Banner().CanBackLast();
        case RESOURCE_ITEM_MATCH_ID:
            return board.CanAutoMatch();
        case RESOURCE_ITEM_REFRESH_ID:
            return board.CanShuffle();
        default:
            return false;
    }
}

void SendTilesBack(int tiles) {
    auto data = std::make_shared<EventData>();
    data->Integer = tiles;
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_BACK_STEP, data);
}

void TellBoard(ResourceId prop) {
    auto& events = EventDispatcher::Instance();
    if (prop == RESOURCE_ITEM_MATCH_ID) events.DispatchEvent(M3GameEvent::M3_AUTO_MATCH);
    if (prop == RESOURCE_ITEM_REFRESH_ID) events.DispatchEvent(M3GameEvent::M3_REFRESH_CURR_LEVEL);
    if (prop == RESOURCE_ITEM_BACK_ID) SendTilesBack(1);
}

}  // namespace

void UseGameProp(int propId, Callback<> successCallback, bool unlimited) {
    const auto prop = ResourceId(propId);
    auto& user = UserData::Instance();
    if (!unlimited && !user.CanAford(prop, 1)) {
        const auto lack = prop == RESOURCE_ITEM_REFRESH_ID ? PackGroupPopupType::LackOfShuffle
                                                           : PackGroupPopupType::LackOfRemove;
        return PackGroupSubSystem::Instance().CheckPopupForLack(lack, {}, [prop] { OfferProps(prop); });
    }

    const M3GameManager* manager = M3GameManager::Instance();
    auto& level = LevelDataModel::Instance();
    if (!manager || !manager->IsPlaying() || level.IsOver() || level.IsInItemCD()) return;
    const M3Board& board = manager->Board();
    if (board.Banner().HasFlyingTiles() || !HasWork(board, prop)) return;

    if (!unlimited)
        user.CosumeRes(prop, 1, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_BOOST_USE,
                       std::to_string(board.TileClickCount()), std::to_string(level.CurrLevelID()),
                       std::to_string(level.CurLevelFinalDiff));
    level.UseItemSuccess(propId, 1);
    TellBoard(prop);
    successCallback();
}

bool PayDiamonds(int price, BiEventRovanti::ItemChangeReason reason) {
    const auto& level = LevelDataModel::Instance();
    if (level.IsOver()) return false;
    return price < 1 || DiamondModel::Instance().CostDiamond(
                            price, reason, true, InGameLevelSubSystem::Instance().GetLevelCountText(),
                            std::to_string(level.CurrLevelID()));
}

void BuyGameProps(const BoostDataJson& boost, Callback<> onSuccess, Callback<> onFailed) {
    const int price = boost.costAmount * boost.buyCount;
    PayDiamonds(price, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_BOOST_BUY) ? onSuccess() : onFailed();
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
    SendTilesBack(config.Revive_Back_Number);
}

}  // namespace M3GameHelper
