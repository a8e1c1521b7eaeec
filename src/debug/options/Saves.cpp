// Makes the player forget: whoever works on a feature meets it as on the first day.

#include "ads/AdSubSystem.h"
#include "debug/Shortcuts.h"
#include "debug/options/DebugOptions.h"
#include "deco/story/StorySubSystem.h"
#include "engine/system/Program.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"

namespace {

// Erases chosen parts of the player's saved records. Main, M3 and Tovel look their record up at
// each call and return a reference, so the functions below write into the storage itself. Most
// resets only change the record, some pass through FromTheTitle and begin the game anew
// afterwards, and ForgetAll ends the program.
StorageMain& Main() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
StorageM3Game& M3() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }
StorageTovel& Tovel() { return *StorageManager::Instance().GetStorage<StorageTovel>(); }

// For what can be seen: rooms, levels and events.
DebugOption::Action FromTheTitle(void (*reset)()) {
    // The reset runs first, so that the new beginning finds the changed record. Only a plain
    // function pointer is taken, which is why the lambdas handed in from the table capture
    // nothing.
    return [reset] {
        reset();
        Shortcuts::BeginAnew();
    };
}

void ForgetAll() {
    // Everything is cleared before the program quits, and no screen is led back to as in the other
    // resets.
    StorageManager::Instance().ClearAll();
    Program::Quit();
}

void ForgetStory() {
    Main().StoryData.FinishedStoryTrigger.Clear();
    Main().StoryData.FinishedStoryGroup.Clear();
    // The triggers are set up again only after both lists are empty. In the other order they would
    // be set up while the finished stories still stood in the record.
    StorySubSystem::Instance().InitStoryTrigger();
}

void ForgetTiles() {
    // Effects of tiles and nodes gained from chests lie in the same InventoryData but stay, since
    // they have buttons of their own.
    Main().InventoryData.TileGroupInBag.Clear();
    Main().InventoryData.NewTileList.Clear();
    Main().InventoryData.FullTileList.Clear();
}

void ForgetOffers() {
    // Both the groups now on offer and those already opened are forgotten. To keep the offers and
    // only reset their times, there is ShowOffersAgain.
    Main().ShopPack.OpeningPackGroup.Clear();
    Main().ShopPack.OpenedPackgroup.Clear();
}

void ShowOffersAgain() {
    // The offers themselves stay in the map. The binding is const, but offer points to the stored
    // record, so the zeros arrive there.
    for (const auto& [id, offer] : Main().ShopPack.OpeningPackGroup) offer->ShowedTime = offer->PopupTime = 0;
}

void ForgetVideos() {
    // The time of the last interstitial is not touched here and has its own button, ClearINTCD.
    Main().AdData.AdPlayRecords.Clear();
    Main().AdData.PlayedInterstitalToday = 0;
}

void ForgetWonPieces() {
    // The gained items, the new ones and the rooms they belong to are cleared together, so that
    // none of the three lists speaks of an item that the others have lost.
    Main().HomeData.GainedNodeItems.Clear();
    Main().HomeData.NewItems.Clear();
    Main().HomeData.NodeItemRoom.Clear();
}

void ForgetLike() {
    Tovel().LikeUsData.IsLiked = false;
    Tovel().LikeUsData.Dt = 0;
}

// The list and the place within it go back to 0 together. The time of the last popup stays, as
// ClearRVShopPopupRecord takes care of it.
void ForgetVideoShop() { Main().AdData.CurRVShopListID = Main().AdData.CurRVShopListIndex = 0; }

void ForgetBalloons() {
    M3().BalloonGotNumber = 0;
    M3().BalloonLastBuyTime = 0;
}

void ForgetMarket() {
    // This must be a reference: a copy would be cleared and the save left as it was.
    StorageAdData& saved = Main().AdData;
    saved.RVMarketActivateTime = 0;
    saved.RVMarketAdCount.Clear();
    saved.RVMarketClaimData.Clear();
    saved.RVMarketPosIndex.Clear();
}

void ForgetCard() {
    // The coupons and the purchase records go along with the card's end time, so this forgets more
    // than the card.
    StorageIAP& saved = Main().IAPData;
    saved.MastercardEndTime = 0;
    saved.ShopCoupons.Clear();
    saved.IAPRecords.Clear();
    saved.LastBeginMasterCardLevelCoinTime = 0;
    saved.LastTipCouponExpireInLobby = 0;
}

void ForgetSlotMachine() {
    // Only this one activity is reset. ClearAllActivity empties the whole ActivityData, and this
    // record with it.
    StorageActivityThanksGiving& saved = Main().ActivityData.ThanksGiving2021;
    saved.CurDaySlotCount = saved.SlotAccCount = 0;
    saved.RoomNodesHitCounts.Clear();
    saved.LastSlotTime = 0;
}

void ForgetTrain() {
    M3().LevelTrainID = 0;
    M3().ParticipatedTrain.Clear();
}

constexpr int hides = DebugOption::Hides;

// Some entries contain others. ClearPlayedLevels empties the whole M3 record, so the balloons, the
// train, the unlocked boosts and the home chests go with it, and ClearSpinRecord also covers the
// popup time that ClearSpinPopUpTime resets alone. ClearCurRoom asks for the current room and is
// therefore marked InRoom.
const DebugOption options[] = {
    {"DeleteAllStorage", "清空存档", ForgetAll},
    {"PutBackProgress", "恢复被替换的存档",
     FromTheTitle([] { StorageManager::Instance().PutBackReplaced(); })},
    {"ResetDialog", "重置剧情存档", ForgetStory},
    {"ClearChapterRoomStorage", "清除房间存档", FromTheTitle([] { Main().HomeData.Clear(); })},
    {"DelGuide", "重置新手引导", [] { Main().Guide.FinishedGuideStep.Clear(); }},
    {"ClearDailyBonus", "重置每日签到", [] { Main().DailyLoginTime.Clear(); }},
    {"ClearBoostUnlockState", "清空道具解锁状态", [] { M3().BoostUnlockState.Clear(); }},
    {"ClearPlayedLevels", "清空关卡玩过的记录", FromTheTitle([] { M3().Clear(); })},
    {"ClearHomeChest", "清空建筑宝箱获取记录", [] { M3().GainedDecoChest.Clear(); }},
    {"ClearGainedDecos", "清空建筑宝箱获得的建筑点",
     FromTheTitle([] { Main().InventoryData.ChestGainNodes.Clear(); })},
    {"ClearAllTiles", "清空所有牌组", ForgetTiles},
    {"ClearPackGroupRecord", "清空礼包组记录", ForgetOffers},
    {"ClearPackGroupPopuptime", "清空礼包组Popup时间", ShowOffersAgain, hides},
    {"ClearAdData", "清空广告播放记录", ForgetVideos, hides},
    {"ClearINTCD", "清空插屏cd", [] { Main().AdData.LastInterstitalTime = 0; }, hides},
    {"ClearRateUs", "清空rateus记录", [] { Tovel().RateUsData.Clear(); }, hides},
    {"ClearGainedNodeItems", "清空获得的nodeitem记录", FromTheTitle(ForgetWonPieces), hides},
    {"ClearRVShopPopupRecord", "清空rvshop弹出记录", [] { Main().AdData.LastRVShopPopupTime = 0; }, hides},
    {"ClearLikeUs", "清空likeus", ForgetLike, hides},
    {"ClearSpinRecord", "清空spin记录", [] { Main().Spin.Clear(); }, hides},
    {"ClearSpinPopUpTime", "清空spin弹出时间", [] { Main().Spin.LastPopupTime = 0; }, hides},
    {"ClearRVShop", "清空rv shop", ForgetVideoShop, hides},
    {"ClearBalloon", "清空气球记录", ForgetBalloons},
    {"ClearRVMarket", "清空RVMarket", ForgetMarket},
    {"ResetPiggy", "重置小猪银行", [] { AdSubSystem::Instance().Debug_ResetPiggy(); }, hides},
    {"ClearMasterCard", "清空MasterCard数据", ForgetCard},
    {"ClearAllActivity", "清空活动数据", FromTheTitle([] { Main().ActivityData.Clear(); }), hides},
    {"ResetOldRoomMark", "重置新老房间顺序标记", FromTheTitle([] { Main().UseOldHomeData = 0; }), hides},
    {"SetUseNewRoom", "设置使用新房间", FromTheTitle([] { Main().UseOldHomeData = 2; }), hides},
    {"ClearCurRoom", "清空当前房间",
     FromTheTitle([] { RoomManager::Instance().CurrentInRoom()->Data().Reset(); }),
     DebugOption::InRoom | hides},
    {"ClearThanksGivingSlotRecord", "清空感恩节轮盘进度", FromTheTitle(ForgetSlotMachine), hides},
    {"ClearBattlePass", "清空BattlePass", FromTheTitle([] { Main().BattlePassData.Clear(); }), hides},
    {"ClearLevelTrain", "清空LevelTrain", FromTheTitle(ForgetTrain), hides},
    {"ClearTileEffects", "清空TileEffects", [] { Main().InventoryData.TileEffectInBag.Clear(); }, hides},
};
const DebugOptions saves("存档 Storage", options);

}  // namespace
