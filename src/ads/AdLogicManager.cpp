/*
 * Decides whether an advertisement may be shown, plays it, and reports to analytics what became of
 * it. ShouldShow goes through the registered checks. Play wraps the call in a Request that Ask
 * hands to the ad services, and each outcome passes through End, whose flags on the request keep
 * rewards and answers from repeating. Two routines run beside this from Created on: one lets
 * placement monitors look around, the other waits to load interstitials.
 */
#include "ads/AdLogicManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "ads/AdPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "core/timers/DelayActionManager.h"
#include "core/timers/TimeScheduler.h"
#include "network/BIManager.h"
#include "network/MirelBI.h"
#include "plugins/SDK.h"
#include "plugins/ads/AdsManager.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

namespace {

REGISTER_COMPONENT(AdLogicManager);

// What analytics call the moments of a kind of advertisement.
struct Events {
    int isRefused, isAsked, isSeen;
};
// Every type other than RewardVideo gets the interstitial events.
Events EventsOf(AD_Type type) {
    if (type == AD_Type::RewardVideo)
        return {BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_SHOULD_NOT_DISPLAY,
                BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_DISPLAY,
                BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_DISPLAY_SUCCESS};
    return {BiEventCommon::COMMON_MONETIZATION_EVENT_INTERSTITIAL_AD_SHOULD_NOT_DISPLAY,
            BiEventCommon::COMMON_MONETIZATION_EVENT_INTERSTITIAL_AD_DISPLAY,
            BiEventCommon::COMMON_MONETIZATION_EVENT_INTERSTITIAL_AD_DISPLAY_SUCCESS};
}

// Windows ask again and again: of many refusals in a row the last one is told, after so many milliseconds.
int DelayOf(AD_Type type, int reason) {
    const auto isOneOf = [reason](std::initializer_list<int> reasons) {
        return std::ranges::find(reasons, reason) != reasons.end();
    };
    // The same reason can wait differently by type: reason 3 waits 1000 for an interstitial and
    // 5100 for a video. Reasons not listed have no delay.
    if (type == AD_Type::Interstitial) return isOneOf({2, 3, 6, 7, 8}) ? 1000 : 0;
    return isOneOf({3, 4, 6}) ? 5100 : reason == 7 ? 5200 : 0;
}

AdsManager& Services() { return *SDK::Instance().m_AdsManager; }

// Which rows of the tables hold for the player, "700_101": so the makers compare them.
std::string Group() {
    auto& ads = AdSubSystem::Instance();
    return fmt::format("{}_{}", ads.GetCurPlatformUserGroup(), ads.CurUserType());
}

// Campaigns look for players who watch many videos in a day, counted by UTC.
void AddRewardWatchCount() {
    constexpr std::int64_t day = 24 * 60 * 60;
    constexpr std::tuple<int, int, const char*> milestones[] = {{15, 0x1, "RV_DIDREWARD_STAGE_1"},
                                                                {20, 0x10, "RV_DIDREWARD_STAGE_2"},
                                                                {30, 0x100, "RV_DIDREWARD_STAGE_3"},
                                                                {50, 0x1000, "RV_DIDREWARD_STAGE_4"}};
    StorageCommon& saved = *StorageManager::Instance().GetStorage<StorageCommon>();
    const std::int64_t now = CommonUtils::GetUTCTime() / 1000;
    // AdCountResetTime is the next UTC midnight in seconds. A new day starts once it has passed,
    // and also when it lies more than a day ahead, as after a clock was set back.
    if (saved.AdCountResetTime < now || saved.AdCountResetTime > now + day) {
        // Whole days are counted and one is added: 200000 / 86400 gives 2, so the reset falls at 3
        // * 86400 = 259200.
        saved.AdCountResetTime = (now / day + 1) * day;
        saved.AdCountStageState = 0;
        saved.AdRewardWatchedCount = 0;
    }
    saved.AdRewardWatchedCount += 1;
    for (const auto& [count, mark, name] : milestones) {
        // Each milestone has its own bit, so it is sent once a day. At the 20th video the state is
        // 0x1: the first is skipped, the second is sent, and the state becomes 0x11.
        if (saved.AdRewardWatchedCount < count || (saved.AdCountStageState & mark)) continue;
        saved.AdCountStageState = saved.AdCountStageState | mark;
        MirelBI::DoThirdPartyEvt(name);
    }
}

}  // namespace

void AdLogicManager::Created() {
    Start(CheckMonitorPlacement());
    Start(CheckInterstitialLoad());
}

// ---- Before ----

void AdLogicManager::RegisterFailDelegate(AD_Type type, int reason, Check fails) {
    // A second check for the same type and reason replaces the first.
    fails_[type][reason] = std::move(fails);
}

bool AdLogicManager::ShouldShow(AD_Type type, const std::string& placement, bool withAnalytics) {
    for (const auto& [reason, fails] : fails_[type]) {
        // A check answers true when it forbids the advertisement, and the first to do so decides
        // the reason that is reported.
        if (!fails(placement)) continue;
        // Callers that only want to know leave no log line and no event.
        if (!withAnalytics) return false;
        DebugUtil::Log("{0} can't show an advertisement now, for reason {1}", placement, reason);
        // The placement is the key, so a later refusal there for another reason takes the place of
        // one still waiting.
        DelayActionManager::Instance().DebounceInMainThread(
            placement, DelayOf(type, reason), [type, placement, reason = reason] {
                BIManager::Instance().SendCommonMonetizationAdEvent(EventsOf(type).isRefused, placement,
                                                                    reason, {});
            });
        return false;
    }
    return true;
}

// ---- From the request to its answer ----

void AdLogicManager::Play(AD_Type type, const std::string& placement, std::function<void()> seen,
                          Callback<bool> answer) {
    // The group is noted now, so the reports of asking and of seeing name the same one even if the
    // player's group changes in between.
    Ask(std::make_shared<Request>(Request{type, placement, {Group()}, std::move(seen), std::move(answer)}));
}

void AdLogicManager::Ask(const std::shared_ptr<Request>& request) {
    DebugUtil::Log("{0} asks for an advertisement", request->placement);
    auto& reports = BIManager::Instance();
    reports.SendCommonMonetizationAdEvent(EventsOf(request->type).isAsked, request->placement, 0,
                                          request->group);
    reports.LocalBackupImmediately();
    SetSpecialOrder();
    // Set before the services are called, so EndUnseen can find this request from the start. It
    // shares the request with the callback below, and so they see the same flags.
    running_ = request;
    const Callback<bool> ended = Bound(this, [this, request](bool isSeen) { End(*request, isSeen); });
    // A refused start is answered as unseen, but a frame later, so that the caller's Play has
    // returned before its answer comes.
    if (!Services().Play(request->type, ended, request->placement))
        TimeScheduler::NextFrame([ended] { ended(false); });
}

// Services may tell the end late, twice or never.
void AdLogicManager::End(Request& request, bool isSeen) {
    const bool isVideo = request.type == AD_Type::RewardVideo;
    // True only for the first report of being seen. An unseen end leaves the flag alone, so a late
    // success still counts.
    const bool isNew = isSeen && !std::exchange(request.isSeen, true);
    if (isNew) {
        BIManager::Instance().SendCommonMonetizationAdEvent(EventsOf(request.type).isSeen, request.placement,
                                                            0, request.group);
        if (isVideo) AddRewardWatchCount();
        // Runs before the answer, so what was earned is given before anybody shows it. For a video
        // ended as unseen and then as seen, the answers are false and true, and this runs once. An
        // interstitial is answered only the first time.
        request.seen();
    }
    // A video may come when the player has given up on it. Then he still hears what it has brought.
    if (std::exchange(request.isAnswered, true) && !(isVideo && isNew)) return;
    // An unseen end gets this far only as the first answer, so a cancellation is reported at most
    // once per request.
    if (isVideo && !isSeen)
        BIManager::Instance().SendCommonMonetizationAdEvent(
            BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_USER_CANCELED, request.placement, 0, {});
    request.answer(isSeen);
}

void AdLogicManager::EndUnseen() {
    // A copy of the pointer keeps the request alive while its answer runs, even if that answer
    // starts another advertisement and replaces running_.
    const std::shared_ptr<Request> request = running_;
    if (!request || request->isAnswered) return;
    Services().EndUnseen(request->type);
    // If the services have already called back in the line above, the request is answered and this
    // does nothing more.
    End(*request, false);
}

// ---- Beside them ----

// A player who has paid to see no interstitials isn't sent any.
Routine AdLogicManager::CheckInterstitialLoad() {
    const auto& rules = fails_[AD_Type::Interstitial];
    const auto isPaid = [&rules] {
        const auto rule = rules.find(BiEventCommon::COMMON_MONETIZATION_EVENT_REASON_AD_PAID);
        // While no such check is registered the player counts as paid, so loading waits until the
        // check exists and answers false.
        return rule == rules.end() || rule->second("");
    };
    // Waits before the first look, then looks every two seconds. Loading is asked for once and the
    // routine ends.
    do co_await Seconds(2);
    while (isPaid());
    Services().HandleLoad(AD_Type::Interstitial);
}

void AdLogicManager::RegisterPlacementMonitor(AdPlacementMonitor& monitor) {
    looks_.Add(Bound(&monitor, &AdPlacementMonitor::Check));
}

Routine AdLogicManager::CheckMonitorPlacement() {
    while (true) {
        // Calls the Check of each registered monitor about ten times a second, so those checks
        // have to stay cheap.
        looks_();
        co_await Seconds(0.1f);
    }
}
