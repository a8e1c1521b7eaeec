// Interstitials: when one may come, and the time without them that a player can win.

#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "ads/AdDataConfigManager.h"
#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "core/timers/TimeScheduler.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/MirelBI.h"
#include "plugins/PluginStructs.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResourceId.h"
#include "storage/resources/Reward.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

namespace {

constexpr int firstHour = 3;  // The interstitials' day begins then.

StorageMain& Kept() { return *StorageManager::Instance().GetStorage<StorageMain>(); }

const AdCommonDataJson& Rules() { return AdDataConfigManager::Instance().GetPlayerData(); }

// A placement without a row for this kind of player counts as closed.
bool IsFailedByInterstitalConfiged(const std::string& placement) {
    const auto* row =
        AdDataConfigManager::Instance().GetInterstitialData(AdSubSystem::Instance().CurUserType(), placement);
    return !row || row->ifOpen == 0;
}

bool IsFailedInterstitalByNoAdsPaid(const std::string&) { return Kept().RemoveAd; }

// With a setting of 10, nine passed levels still fail and ten are enough.
bool IsFailedByInterstitialLevelReached(const std::string&) {
    return InGameLevelSubSystem::Instance().GetPassedLevelCount() < Rules().adSettingLevel;
}

// Turning the clock brings none sooner: as long as the program runs, its own time has to pass as well.
bool HasReallyPassed(std::int64_t saved, std::optional<double> since, int seconds) {
    // The saved time is compared in milliseconds, the program's own in seconds. Without a moment
    // from this run only the saved time counts; with one, 60 seconds have to pass on both clocks.
    return TimeUtils::HasPassed(saved, std::int64_t(seconds) * 1000) &&
           (!since || Clock::RealTime() - *since >= seconds);
}

// Asking also turns the day: after three o'clock the count goes back to 0 before it is compared.
// With a limit of 5 the sixth is refused.
bool IsReachInterstitialDailyLimit() {
    StorageAdData& saved = Kept().AdData;
    if (CommonUtils::IsTimeOverNextClock(saved.InterstitalDayTimestamp, firstHour)) {
        saved.InterstitalDayTimestamp = CommonUtils::GetCurTime();
        saved.PlayedInterstitalToday = 0;
    }
    return saved.PlayedInterstitalToday >= Rules().intTotalPerDay;
}

}  // namespace

void AdSubSystem::RegisterInterstitialChecks() {
    const auto add = [](int reason, AdLogicManager::Check fails) {
        AdLogicManager::Instance().RegisterFailDelegate(AD_Type::Interstitial, reason, std::move(fails));
    };
    add(BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_CONFIG_DISABLE, IsFailedByInterstitalConfiged);
    add(BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_PAID, IsFailedInterstitalByNoAdsPaid);
    add(BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_NEWUSERLEVEL, IsFailedByInterstitialLevelReached);
    // A saved 0 means that the player has never seen one, so there is nothing to wait for.
    add(BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_COMMON_COOLDOWN, [this](const std::string&) {
        return Kept().AdData.LastInterstitalTime != 0 &&
               !HasReallyPassed(Kept().AdData.LastInterstitalTime, lastInterstitial_, Rules().adsMinInterval);
    });
    add(BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_DAILY_START_COOLDOWN, [this](const std::string&) {
        return !HasReallyPassed(Kept().AdData.LoginTime, dayBegan_, Rules().adOpenTime);
    });
}

// The daily limit and the won time are asked here and aren't among the registered checks, so
// ShouldShow alone doesn't know of them. Each refusal reaches analytics, except where there is no
// advertising at all.
bool AdSubSystem::CanPlayInterstitial(const std::string& position) {
    if (!HasAds()) return false;
    const auto refuse = [&](const std::string& why) {
        BIManager::Instance().SendCommonMonetizationAdEvent(
            BiEventCommon::COMMON_MONETIZATION_EVENT_INTERSTITIAL_AD_SHOULD_NOT_DISPLAY, position,
            BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_CUSTOM, {why});
        return false;
    };
    if (IsReachInterstitialDailyLimit()) {
        DebugUtil::Log("Cur played interst {0} limit {1}", Kept().AdData.PlayedInterstitalToday.Get(),
                       Rules().intTotalPerDay);
        // Analytics get group and kind together: group 200 and kind 3 give "200_3".
        return refuse(fmt::format("{}_{}", GetCurPlatformUserGroup(), CurUserType()));
    }
    if (IsInNoAdsTime()) return refuse("RV_NO_INT");
    return AdLogicManager::Instance().ShouldShow(AD_Type::Interstitial, position, true);
}

// Doesn't ask for the daily limit or the won time itself; a caller who wants them kept has to ask
// CanPlayInterstitial first.
void AdSubSystem::PlayInterstital(const std::string& position, Callback<bool> callback) {
    // While another advertisement runs the answer is no. It comes a frame later, so the callback
    // doesn't run before this call has returned.
    if (!HasAds() || playingAd_ != 0)
        return void(TimeScheduler::NextFrame([callback = std::move(callback)] { callback(false); }));
    // Carries the result from seen to answer. Nothing in it means not seen for long enough, an
    // empty list means seen without a gift, and a filled one is shown to the player.
    const auto thanks = std::make_shared<std::optional<std::vector<ResData>>>();
    // One that the player has left at once counts, but earns no thanks.
    const auto seen = [this, position, thanks, begun = Clock::RealTime()] {
        // Both clocks are noted because HasReallyPassed compares both. This stands before the
        // early return, so that the pause and the daily count hold for a short look too.
        lastInterstitial_ = Clock::RealTime();
        Kept().AdData.LastInterstitalTime = CommonUtils::GetCurTime();
        Kept().AdData.PlayedInterstitalToday += 1;
        // With an IntSucTime of 5, one closed after 3 seconds is counted, but *thanks stays unset
        // and the caller hears false.
        if (Clock::RealTime() - begun < AdDataConfigManager::Instance().GlobalData().IntSucTime) return;
        *thanks =
            UserData::Instance().Give(AdDataConfigManager::Instance().GetBonus(Rules().interstitialADReward),
                                      {BiEventRovanti::ITEM_CHANGE_REASON_INT_REWARD, position});
    };
    const auto answer = [this, position, thanks, callback = std::move(callback)](bool isSeen) {
        DebugUtil::Log("OnInterstitalRet {0} {1}", position, isSeen);
        // Comes before any callback, so that whoever is called finds this advertisement over and
        // can start another.
        EndAd();
        if (!*thanks || (*thanks)->empty()) return callback(thanks->has_value());
        // The rewards were given in seen already; this window only shows them, and the caller
        // hears once it is done.
        UIGetRewardController::ShowGiven(
            **thanks, [callback] { callback(true); }, UINameConst::UIGetRewardInt);
    };
    // Has to come before Play: an answer given at once would otherwise end what hasn't begun.
    BeginAd(2);
    AdLogicManager::Instance().Play(AD_Type::Interstitial, position, seen, answer);
}

// ---- Time without them ----

void AdSubSystem::AddNoAdTime(int seconds, BiEventRovanti::ItemChangeReason r, const std::string& data1,
                              const std::string& data2, const std::string& data3, const std::string& data4) {
    UserData::Instance().Give({RewardOf(ResourceId::RemoveAdWithTime, seconds)},
                              {r, data1, data2, data3, data4});
}

// Replaces the time that is left, where AddNoAdTime gives more of it.
void AdSubSystem::DebugSetNoAddTime(int seconds) {
    UserData::Instance().SetRes(ResourceId::RemoveAdWithTime, seconds);
}

bool AdSubSystem::IsInNoAdsTime() { return Kept().AdData.NoADEndTime >= CommonUtils::GetUTCTime(); }

// Whole seconds, rounded down: 1,500 milliseconds give 1. During the last second this is 0
// although IsInNoAdsTime still says yes.
std::int64_t AdSubSystem::GetNoAdsLeftTime() {
    return IsInNoAdsTime() ? (Kept().AdData.NoADEndTime - CommonUtils::GetUTCTime()) / 1000 : 0;
}

std::string AdSubSystem::GetNoAdsLeftTimeString() {
    return TimeSpanExtensions::GetCountdownString(GetNoAdsLeftTime());
}
