#include "home/visit/HomeChecks.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "activity/ActivitySubSystem.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/downloads/UIDownLoadFinishController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/rooms/RoomNode.h"
#include "home/visit/StateInHome.h"
#include "network/DeviceHelper.h"
#include "scenes/Attention.h"
#include "scenes/ClientMgr.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "shop/wheel/WheelPrize.h"
#include "social/DeepLinkModel.h"
#include "social/RateUsModel.h"
#include "social/SocialSubSystem.h"
#include "social/account/SDKEventsHandler.h"
#include "social/friends/FBModel.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UINoInternetHintController.h"

namespace {

AdSubSystem& Ads() { return AdSubSystem::Instance(); }
ActivitySubSystem& Events() { return ActivitySubSystem::Instance(); }
InGameLevelSubSystem& Levels() { return InGameLevelSubSystem::Instance(); }

// Shows nothing: what comes of it arrives later.
bool AskForNews() {
    PurchaseSubSystem::Instance().CheckUnfulfilledPayments();
    return false;
}

// The gift that a link has led to. A link that does nothing would look like a fault.
bool ShowCoupon() {
    auto& links = DeepLinkModel::Instance();
    if (std::exchange(links.IsRefused, false)) {
        const auto& texts = LocalizationManager::Instance();
        CommonUtils::OpenCommonConfirmWindow(
            {.DescString = texts.GetLocalizedString("&key.UI_coupon_refused_text"), .HasCloseButton = false});
        return true;
    }
    return !links.CouponList.empty() && UIManager::Instance().OpenWindow(UINameConst::UICoupon);
}

bool ShowNoInternet() {
    const auto& texts = LocalizationManager::Instance();
    return UINoInternetHintController::Show(
        texts.GetLocalizedString("&key.UI_no_internet_HomeResource_Title"),
        texts.GetLocalizedString("&key.UI_no_internet_HomeResource_tips"));
}

// Rooms that still lack files come by themselves. Whoever has come far enough to need them, and can't get
// them that way, hears of it.
bool ShowDownloads() {
    auto& updates = ResourceUpdateSubSystem::Instance();
    if (!updates.HasRoomResToDownLoad()) return false;
    const auto network = DeviceHelper::GetNetworkStatus();
    const bool needsThem = Levels().GetPassedLevelCount() >=
                           MainDataConfigManager::Instance().GlobalConfig().Download_Room_Level;
    if (updates.CanAutoDownload())
        updates.DownloadRoomRes();
    else if (needsThem && network == DeviceHelper::NetworkStatus::Cellular)
        return UIManager::Instance().OpenWindow(UINameConst::UIDownLoading);
    else if (needsThem && network == DeviceHelper::NetworkStatus::NoNetwork)
        return ShowNoInternet();
    return updates.IsRoomInDownloading(RoomManager::Instance().GetCurrentUnlockedRoomId()) &&
           UIManager::Instance().OpenWindow(UINameConst::UIDownLoading);
}

bool HasRushNews() { return Levels().ShouldShowLevelRush() && !LevelDataModel::Instance().IsEvent(); }

// One of the two is enough for a visit: when a cake has grown, the train has had its turn.
bool ShowLevelTrain() {
    if (!Levels().CheckLevelTrainPopup() || HasRushNews()) return false;
    return UIManager::Instance().OpenWindow(UINameConst::UILevelTrain);
}

// A player who quits before a scene or its lesson has ended doesn't miss it: what his places have set off
// comes at the next visit, and so does the last word on a room that had begun to grow once more.
bool TellMissedStory() {
    auto& stories = StorySubSystem::Instance();
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room) return false;
    if (stories.IsGreetingDue()) return stories.TriggerStory(StoryTriggerType::CloseNameUI, 0);
    const auto tells = [&](const auto& node) {
        return room->Data().IsNodeOwned(node->Id()) &&
               stories.TriggerStory(StoryTriggerType::RoomNode, int(node->Id()));
    };
    return std::ranges::any_of(room->AllNodes(), tells) ||
           (room->IsAllMainNodesFinished() &&
            stories.TriggerStory(StoryTriggerType::CloseCompareNewNOld, room->ResId()));
}

bool TellStory() {
    auto& stories = StorySubSystem::Instance();
    const auto& rooms = RoomManager::Instance();
    const int room = rooms.GetRoomResID(rooms.CurrentInOrMaxUnlockedRoomId());
    if (stories.TriggerStory(StoryTriggerType::EnterRoom, room) || TellMissedStory() ||
        GuideSubSystem::Instance().TeachMissed())
        return true;
    const auto& trip = ClientMgr::Instance().WorldParm;
    return trip && trip->CompletedLevelId >= 1 &&
           stories.TriggerStory(StoryTriggerType::CompleteTileLevel, trip->CompletedLevelId);
}

// In his empty room the player learns first what he is here for. Gifts and letters come when the sofa stands.
bool BeginStory() {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    return room && room->Id() == 1 && room->Data().GetFinishedNodeCount() == 0 && TellStory();
}

bool ShowMail() {
    auto& mails = MailModel::Instance();
    if (FBModel::Instance().TryAddFBAward()) return true;
    std::vector<ResData> late = mails.TakeLatePresents();
    std::ranges::move(FBModel::Instance().TakeLatePresents(), std::back_inserter(late));
    if (!late.empty()) return UIGetRewardController::ShowGiven(late, {});
    const bool isThanked = mails.ClaimMailClaimReward();
    return (mails.HasUntriedMail() && UIManager::Instance().OpenWindow(UINameConst::Mail)) || isThanked;
}

bool HasCompletedTiles() {
    return StorageManager::Instance().GetStorage<StorageMain>()->InventoryData.FullTileList.Count() > 0;
}

// What the wheel has brought to somebody who was gone before it stopped.
bool ShowWheelPrize() {
    const auto prize = Ads().TakeSpinPrize();
    return prize && UIGetRewardController::ShowGiven({WheelPrize::Entry(*prize)}, {});
}

// The wheel doesn't turn for a player who has just started the game, unless he can turn it twice.
bool TurnWheel() {
    const bool comesFromTitle = ClientMgr::Instance().EnterScene == SceneType::Login;
    return (!comesFromTitle || AdDataConfigManager::Instance().UseReRollSpin()) && Ads().AutoPopupSpin();
}

// Shows nothing yet: that waits for its turn.
bool BeginOffers() {
    auto& offers = PackGroupSubSystem::Instance();
    const int levels = Levels().GetPassedLevelCount();
    const std::pair<PackGroupOpenCond, int> occasions[] = {
        {PackGroupOpenCond::LevelPassCount, levels},
        {PackGroupOpenCond::LoopPassedCount, levels},
        {PackGroupOpenCond::OverLevelCountButNeverOpened, levels},
        {PackGroupOpenCond::UnlockSinceLastOpenTime, 0},
        {PackGroupOpenCond::WeeklyTimeAfterUnlocked, 0},
    };
    for (const auto& [occasion, value] : occasions) offers.TryOpenPackGroup(occasion, value);
    return false;
}

// The first offer that the player hasn't seen for a while.
bool ShowOffer() {
    auto& offers = PackGroupSubSystem::Instance();
    for (const PackGroup* offer : offers.GetAllOpeningPackGroup())
        if (offers.IsOpeningPackGroupShouldShow(*offer) &&
            offers.OpenPackUI(*offer, PackGroupSubSystem::Reason::Time))
            return true;
    return false;
}

bool HasVideoShopNews() {
    Ads().UpdateRVShopState();
    return Ads().IsRVShopOpen() && Ads().Time2PopUpRVShop();
}

bool HasVideoMarketNews() {
    Ads().UpdateRVMarket();
    return Ads().IsRVMarketOpen() && Ads().Time2PopUpRVMarket();
}

HomeCheck Sale(HomeCheck check) {
    check.sells = [] { return true; };
    check.canWait = true;
    return check;
}

}  // namespace

std::vector<HomeCheck> HomeChecks() {
    constexpr auto Always = HomeCheck::Always, AfterLevel = HomeCheck::AfterLevel;
    return {
        {"Account", Always, SDKEventsHandler::Tell},
        {"Beginning", Always, BeginStory},
        {"Note", Always, Attention::ShowNote},
        {.tag = "ActivityGuide",
         .when = AfterLevel,
         .show = [] { return Events().ActivityDoGuide(); },
         .comesOnce = true},
        {"News", Always, AskForNews},
        {"BeginOffers", Always, BeginOffers},
        {"WheelPrize", Always, ShowWheelPrize},
        {"Coupon", Always, ShowCoupon},
        {"Purchase", Always, [] { return PurchaseSubSystem::Instance().ShowRecovered({}); }},
        {"RoomArrived", Always, UIDownLoadFinishController::ShowArrived},
        {.tag = "Downloads", .when = Always, .show = ShowDownloads, .comesOnce = true},
        {"ActivityReturn", AfterLevel, [] { return Events().PopAtReturnHome(); }},
        {"LevelTrain", AfterLevel, ShowLevelTrain},
        {"LevelRush", AfterLevel, HasRushNews, UINameConst::UILevelRush, 1},
        {"Activity", Always, [] { return Events().PopUpActivity(); }},
        Sale({"CheckRateUs", AfterLevel, [] { return RateUsModel::Instance().ShouldPopUpRateUs(); },
              UINameConst::UIRateUs}),
        Sale({"CheckLikeUs", Always, [] { return SocialSubSystem::Instance().ShouldPopUpFBLikeUs(); },
              UINameConst::UILikeUs}),
        {.tag = "Story", .when = Always, .show = TellStory},
        {.tag = "DailyLoginPopup",
         .when = AfterLevel,
         .show = StateInHome::CheckDailyLoginPopup,
         .canWait = true},
        {.tag = "BattlePass",
         .when = Always,
         .show = [] { return BattlePassSubSystem::Instance().Time2PopUp(); },
         .window = UINameConst::UIBattlePass,
         .sells = [] { return PurchaseSubSystem::Instance().HasStore(); },
         .canWait = true},
        {"RewardMail", Always, ShowMail},
        {"NewTiles", Always, HasCompletedTiles, UINameConst::UINewTile},
        // The wheel turns for a video where there are any, and else for nothing.
        {.tag = "Spin",
         .when = Always,
         .show = TurnWheel,
         .sells = [] { return Ads().HasAds(); },
         .canWait = true},
        Sale({"FullPiggy", Always, [] { return Ads().CanShowBackMainPiggyBank(); }, UINameConst::UISafeBox}),
        Sale({"CheckGift", Always, ShowOffer}),
        Sale({"CheckFurnitureShop", Always, StateInHome::IsCurRoomShouldPopupFurnitureShop,
              UINameConst::UIFurnitureShop}),
        Sale({"CheckRVShop", AfterLevel, HasVideoShopNews, UINameConst::UIRVShop}),
        Sale({"CheckRVMarket", AfterLevel, HasVideoMarketNews, UINameConst::UIRVMarket}),
    };
}
