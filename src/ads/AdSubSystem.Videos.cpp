// Videos for a reward: when one can be offered, and what it brings.

#include <algorithm>
#include <memory>
#include <utility>

#include "ads/AdDataConfigManager.h"
#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/timers/TimeScheduler.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Touch.h"
#include "network/MirelBI.h"
#include "plugins/PluginStructs.h"
#include "plugins/SDK.h"
#include "plugins/ads/AdsManager.h"
#include "protocol/bi.pb.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/Props.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/TimeUtils.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

namespace {

// Decides whether a video for a reward may be offered, plays it and hands out what it brings.
// RegisterChecks tells AdLogicManager what speaks against a video, so it has to run before
// CanPlayRV is asked where there is advertising. PlayRV splits the end of a video in two: one step
// counts it and gives the reward, the next closes the advertisement and answers the caller. The
// offer of a missing prop, the daily bonus and the box after a win add their own conditions to
// CanPlayRV. Play counts, times and the pause between boxes are kept in the saved ad data.
StorageAdData& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->AdData; }
const AdDataConfigManager& Table() { return AdDataConfigManager::Instance(); }
int WonLevels() { return InGameLevelSubSystem::Instance().GetPassedLevelCount(); }

// The row depends on the kind of user as well as on the placement. Without one, the two limits
// below don't apply and there is no bonus from the table.
const RvAdDataJson* RowOf(const std::string& placement) {
    return Table().GetRVData(AdSubSystem::Instance().CurUserType(), placement);
}

void AnswerSoon(Callback<bool> answer, bool isSeen) {
    // The answer waits for the next frame, so the caller's own code has finished before it is
    // called back.
    TimeScheduler::NextFrame([answer = std::move(answer), isSeen] { answer(isSeen); });
}

// What costs a video where there is advertising, and nothing elsewhere.
bool IsGift(const std::string& placement) {
    return placement == ConstDefine::DailyBonusRV || placement == ConstDefine::SpinRV;
}

// All other placements have rules of their own, or are rare enough.
bool IsLimited(const std::string& placement) {
    static const std::string limited[] = {ConstDefine::InGameReviveRV,
                                          ConstDefine::InGameFreePropsRV,
                                          ConstDefine::BuyEnergyRV,
                                          ConstDefine::DailyBonusRV,
                                          ConstDefine::LevelWinRV,
                                          ConstDefine::InGameFreeShuffleRV,
                                          ConstDefine::NormalDoubleLevelRewards};
    return std::ranges::find(limited, placement) != std::end(limited);
}

void CountVideo(const std::string& placement) {
    StorageManager::Instance().NotePlay();
    // Videos of unlimited placements are counted too. The time is read twice later: by the daily
    // limit, to see whether the count is from today, and by the pause between two videos.
    auto& records = Kept().AdPlayRecords;
    const Ref<StorageAdPlayRecord> record = records.GetOrAdd(placement);
    record->PlayCount += 1;
    record->LastPlayTime = CommonUtils::GetCurTime();
}

// What the placement itself brings.
std::vector<ResData> GiveBonus(const std::string& placement) {
    const RvAdDataJson* row = IsLimited(placement) ? RowOf(placement) : nullptr;
    // A row may exist only for its limits; a bonus of 0 or less means that it brings nothing
    // itself.
    if (!row || row->bonus <= 0) return {};
    return UserData::Instance().Give(
        Table().GetBonus(row->bonus),
        {BiEventRovanti::ITEM_CHANGE_REASON_ADS, InGameLevelSubSystem::Instance().GetLevelCountText(),
         AdSubSystem::ReportedLevel(), placement});
}

// Some products come with the promise that videos pay without being watched.
bool HasPrivilegeToSkipRV() {
    // One product of the list is enough.
    const auto products = IapDataConfigManager::Instance().GetPrivilegeData(PrivilegeType::SkipAdWhenRV);
    return std::ranges::any_of(products, [](const std::string& product) {
        return PurchaseSubSystem::Instance().HasBoughtProduct(product);
    });
}

}  // namespace

// ---- What speaks against one ----

static bool IsFailedByRVWithinLimit(const std::string& placement) {
    const auto record = Kept().AdPlayRecords.Get(placement);
    if (!IsLimited(placement) || !record) return false;
    // Each write is saved, and windows ask all the time.
    if (record->PlayCount != 0 && !CommonUtils::IsToday(record->LastPlayTime)) record->PlayCount = 0;
    const RvAdDataJson* row = RowOf(placement);
    // True speaks against the video. With a limit of 3, a count of 2 still passes and a count of 3
    // doesn't. Because the count must also be above 0, the first video of the day passes whatever
    // the limit is.
    return row && record->PlayCount > 0 && record->PlayCount >= row->limitPerDay;
}

static bool IsFailedByRVCDOK(const std::string& placement) {
    const auto record = Kept().AdPlayRecords.Get(placement);
    // A placement that has not been played yet has no record and so no pause to wait for. The
    // interval is in seconds: 30 becomes 30000 milliseconds.
    const RvAdDataJson* row = IsLimited(placement) && record ? RowOf(placement) : nullptr;
    return row && !TimeUtils::HasPassed(record->LastPlayTime, std::int64_t(row->showInterval) * 1000);
}

// A check answers true when it speaks against the advertisement, which is why the last one turns
// IsReady round. The daily limit and the pause hold for videos only, while the question whether
// one is loaded is put for both types.
void AdSubSystem::RegisterChecks() {
    auto& checks = AdLogicManager::Instance();
    checks.RegisterFailDelegate(AD_Type::RewardVideo,
                                BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_OVERDISPLAY,
                                IsFailedByRVWithinLimit);
    checks.RegisterFailDelegate(AD_Type::RewardVideo,
                                BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_SEPERATE_COOLDOWN,
                                IsFailedByRVCDOK);
    for (const AD_Type type : {AD_Type::RewardVideo, AD_Type::Interstitial})
        checks.RegisterFailDelegate(
            type, BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_NOFILL,
            [type](const std::string&) { return !SDK::Instance().m_AdsManager->IsReady(type); });
    RegisterInterstitialChecks();
}

bool AdSubSystem::CanPlayRV(const std::string& placement) {
    // The checks are registered only where there is advertising, so elsewhere the placement alone
    // decides.
    if (!HasAds()) return IsGift(placement);
    return AdLogicManager::Instance().ShouldShow(AD_Type::RewardVideo, placement, true);
}

bool AdSubSystem::CanShowDailyBonus() {
    // The row is needed even where there is no advertising and the bonus is a gift: a kind of user
    // without one gets no daily bonus.
    return RowOf(ConstDefine::DailyBonusRV) && WonLevels() >= Table().GlobalData().Daily_Bonus_Level &&
           CanPlayRV(ConstDefine::DailyBonusRV);
}

// ---- From the tap to the reward ----

// Where no video comes, the answer is on its way before the reward is given: one that fails delays nobody.
void AdSubSystem::PlayRV(const std::string& placement, Callback<bool> answer, std::function<void()> reward) {
    if (!HasAds()) {
        // For the spin this answers yes in the next frame and gives the reward now; for a
        // placement that isn't a gift it answers no and leaves the reward out.
        const bool isGift = IsGift(placement);
        AnswerSoon(std::move(answer), isGift);
        return isGift && reward ? reward() : void();
    }
    // Only one advertisement runs at a time. A second request gets a no and leaves the running one
    // alone.
    if (playingAd_ != 0) return AnswerSoon(std::move(answer), false);

    // Shared by the two steps: the first fills it, the second reads it to decide whether there is
    // something to show.
    const auto bonus = std::make_shared<std::vector<ResData>>();
    const auto seen = [placement, bonus, reward = std::move(reward)] {
        CountVideo(placement);
        // The box after a win comes on top of it.
        if (!reward || placement == ConstDefine::LevelWinRV) *bonus = GiveBonus(placement);
        if (reward) reward();
    };
    const auto show = [this, bonus, answer = std::move(answer)](bool isSeen) {
        if (playingAd_ == 1) EndAd();  // Not an interstitial that has followed the "no".
        // With a bonus, the answer is handed to the reward window; without one the caller hears at
        // once. An unseen video gets its no here and no window.
        if (!isSeen || bonus->empty()) return answer(isSeen);
        UIGetRewardController::ShowGiven(*bonus, [answer] { answer(true); });
    };
    // Set before both ways part, because the closing step ends the advertisement only if it finds
    // this mark. It also turns away a second tap while a skipped video waits for its answer.
    BeginAd(1);
    if (HasPrivilegeToSkipRV()) {
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SKIP_RV, placement);
        // The closing step is put off to the next frame and the reward is given right now, so the
        // bonus is already filled when the closing step looks at it.
        AnswerSoon(show, true);
        return seen();
    }
    SkipAPauseInt();
    AdLogicManager::Instance().Play(AD_Type::RewardVideo, placement, seen, show);
}

// ---- A prop for whoever has none left ----

static bool OfferProp(const Prop& prop) {
    const BoostDataJson* boost = MainDataConfigManager::Instance().GetBoost(int(prop.id));
    if (!boost) return false;
    // The row is copied into the callback, so the callback doesn't depend on the pointer if it
    // runs later. The pause until the next offer begins only when the callback runs.
    PackGroupSubSystem::Instance().CheckPopupForLack(prop.lack, {}, [boost = *boost] {
        Kept().LastRemovePropTimeStamp = CommonUtils::GetCurTime();
        UIManager::Instance().OpenWindow(UINameConst::UIFREEPROPS, {boost});
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUYPROP_REMOVE_POPUP, "true");
    });
    Touch::LetLook();  // The window sells something, and the player was about to tap on his first tile.
    return true;
}

void AdSubSystem::Check4InGamePropUI() {
    const auto& rules = MainDataConfigManager::Instance().GlobalConfig();
    // Checks from the player's progress to the pause, in seconds from the table, and the guide; a
    // running guide must not be covered by an offer.
    if (!HasAds() || WonLevels() < rules.Prop_Remove_Triger_Start ||
        !TimeUtils::HasPassed(Kept().LastRemovePropTimeStamp,
                              std::int64_t(rules.Prop_Remove_Triger_CD) * 1000) ||
        GuideSubSystem::Instance().IsRunning())
        return;
    const auto offer = [this](int id) {
        // The result is used without a check, so only ids that FindProp knows may be passed in.
        // After that the order counts: the window is opened only if he has none left and a video
        // can be played.
        const Prop& prop = *FindProp(id);
        return UserData::Instance().GetRes(prop.id) < 1 && CanPlayRV(prop.video) && OfferProp(prop);
    };
    constexpr int shuffle = int(ResourceId::RESOURCE_ITEM_REFRESH_ID);
    const bool knowsShuffle = M3GameManager::GetBoostUnlockState(shuffle) == BoostUnlockState::UnLocked;
    // At most one window opens. The shuffle goes first if it is unlocked; if it is still locked,
    // or he has one, or no video can be played for it, the matching prop gets its chance.
    if (!knowsShuffle || !offer(shuffle)) offer(int(ResourceId::RESOURCE_ITEM_MATCH_ID));
}

// ---- The box after a win ----

// In so many levels that begin from now on there is none.
static void RestFromBoxes(int levels) { Kept().LevelWinRVCDRound = levels < 1 ? 0 : levels + 1; }

bool AdSubSystem::CanShowLevelWinRV() {
    // The pause is checked before CanPlayRV, so a box that is resting doesn't set off the checks
    // for videos.
    return HasAds() && WonLevels() >= Table().GlobalData().Levelwin_RVreward_level &&
           Kept().LevelWinRVCDRound <= 0 && CanPlayRV(ConstDefine::LevelWinRV);
}

void AdSubSystem::TakeLevelWinRV() {
    // Taking the box and giving it up have a number of levels each in the table, so the two can
    // lead to different pauses.
    RestFromBoxes(Table().GlobalData().Levelwin_RVreward_RV);
    SkipAPauseInt();
}

void AdSubSystem::GiveUpLevelRV() { RestFromBoxes(Table().GlobalData().Levelwin_RVreward_GiveUp); }

void AdSubSystem::LevelStart4LevelWinRV() {
    // The pause is set one higher than the levels to leave out, because the count goes down when a
    // level starts and is read after it is won. For 2 levels it starts at 3: the next two wins see
    // 2 and 1 and bring no box, the third sees 0. The condition stops it at 0.
    if (Kept().LevelWinRVCDRound > 0) Kept().LevelWinRVCDRound -= 1;
}
