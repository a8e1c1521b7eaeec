/*
 * Runs the timed offers: when a group of packs may open, which of its packs is current and when it
 * ends. The state lies in two stored tables, OpeningPackGroup for what runs now and
 * OpenedPackgroup for purchases and the times of the last round. TryOpenPackGroup checks payment,
 * worth and occasion before OpenPackGroup starts a group or moves it on. A purchase or the passing
 * of time leads to ClosePackGroup, which carries the times from the first table to the second.
 * Buttons and windows ask IsOffered as well, so a running offer can stay hidden.
 */
#include "shop/packs/PackGroupSubSystem.h"

#include <algorithm>
#include <utility>

#include "ads/AdSubSystem.h"
#include "home/visit/StateInHome.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/UIPackGroupBase.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResourceId.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DateTime.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"
#include "util/formats/FindRow.h"

namespace {

const IapDataConfigManager& Table() { return IapDataConfigManager::Instance(); }
// The live record, not a copy: what is written through it changes the player's storage.
StorageShopPack& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->ShopPack; }
int WonLevels() { return InGameLevelSubSystem::Instance().GetPassedLevelCount(); }

// Answers no, and tells developers why.
template <class... Values>
bool No(const char* why, const Values&... values) {
    // Made to stand behind || in a return, so the log speaks only when the condition before it
    // failed.
    DebugUtil::Log(why, values...);
    return false;
}

// ---- What it sells ----

const PurchaseItem* ItemOf(int pack) {
    const PackDataJson* row = Table().GetPackData(pack);
    return row ? Table().GetPurchaseItem(row->shopItemId) : nullptr;
}

bool Brings(int pack, ResourceId resource) {
    const PurchaseItem* item = ItemOf(pack);
    return item && item->ContainsReward(int(resource));
}

// Whether the player has for good what this pack brings, not only while his membership card runs.
bool HasAlready(int pack) {
    // Such a pack isn't worth buying, yet it may open: OpenPackGroup then counts it as bought and
    // goes on to the next.
    return PurchaseSubSystem::Instance().IsFreeOfAdsForGood() && Brings(pack, ResourceId::RemoveAd);
}

// Without a store, an offer can still be had by watching videos, if it allows that and there are
// ads.
bool CanBePaid(const PackGroup& group) {
    return PurchaseSubSystem::Instance().HasStore() ||
           (group.RVCount() > 0 && AdSubSystem::Instance().HasAds());
}

// Nobody should pay to be free of advertising when none stands in his way, for good or for now. That ends
// with his first payment. Nor does he need what the store holds for him already.
bool IsWorthIt(int pack) {
    const PurchaseItem* item = ItemOf(pack);
    if (!item || item->rewards.empty() || PurchaseSubSystem::Instance().HoldsForGood(*item)) return false;
    const bool seesAds = AdSubSystem::Instance().HasAds() && !PurchaseSubSystem::Instance().IsPlayerPaid() &&
                         !UserData::Instance().GetRes(ResourceId::RemoveAd);
    // A pack that brings RemoveAd needs a player who sees ads; one that brings RemoveAdWithTime
    // also needs that no ad-free time is running. A pack with both has to pass both tests, and one
    // with neither passes whatever the player sees.
    return (seesAds || !Brings(pack, ResourceId::RemoveAd)) &&
           ((seesAds && !AdSubSystem::IsInNoAdsTime()) || !Brings(pack, ResourceId::RemoveAdWithTime));
}

// ---- When it comes back ----

// The year, and the week in it. Weeks begin on Monday.
std::pair<int, int> WeekOf(const DateTime& time) {
    // Sunday is 0 and becomes 6, Monday is 1 and becomes 0.
    const int daysSinceMonday = (time.DayOfWeek() + 6) % 7;
    // The week number rises on Mondays: day 5 of the year as a Sunday gives (5 + 6 - 6) / 7 = 0,
    // and day 6, the Monday after, gives 12 / 7 = 1. Pairs compare by year first.
    return {time.Year(), (time.DayOfYear() + 6 - daysSinceMonday) / 7};
}

}  // namespace

bool PackGroupSubSystem::IsItsDay(const PackGroup& group) const {
    if (IsPackGroupIsOpening(group.id())) return No("PackGroup {0} has opened for time", group.id());
    const auto before = Kept().OpenedPackgroup.Get(group.id());
    if (!before) return No("PackGroup {0} on cond 4 can't open for it has never opened", group.id());
    // The clock counts from the last opening, while the wait inside CanOpen counts from the last
    // end. Both have to be over.
    return CanOpen(group) && CommonUtils::IsTimeOverNextClock(before->LastOpenTime, group.OpenUnlockTime());
}

bool PackGroupSubSystem::IsItsWeek(const PackGroup& group) const {
    const auto before = Kept().OpenedPackgroup.Get(group.id());
    if (!before || IsPackGroupIsOpening(group.id())) return false;
    const DateTime now = DateTime::Now(), end = DateTime::FromMilliseconds(before->EndTime);
    // An offer that ended this week has had its turn, so it waits for a later week.
    if (end <= now && WeekOf(now) <= WeekOf(end))
        return No("PackGroup {0} on cond 7 can't open for it still in week {1}", group.id(),
                  WeekOf(end).second);
    // These are the last two entries of the trigger levels, so the table has to give at least two.
    const auto [day, hour] = group.OpenWeekTime();
    return (now.DayOfWeek() >= day && now.Hour() >= hour) ||
           No("PackGroup {0} on cond 7 can't open for week day and time not archive", group.id());
}

bool PackGroupSubSystem::IsOccasion(const PackGroup& group, PackGroupOpenCond cond, int levels) const {
    const int id = group.id();
    const std::vector<int>& triggers = group.OpenLevels();
    const auto running = GetOpeningPackGroup(id);
    // The home asks at every visit, and an offer goes on only when the player has played since.
    const bool hasPlayed = !running || running->OpenLevel != levels;
    // Neither running nor on record. CanOpen would say yes to such an offer in any case, so the
    // conditions that need isNew don't ask it.
    const bool isNew = !running && !Kept().OpenedPackgroup.Contains(id);
    switch (cond) {
        case PackGroupOpenCond::LevelPassCount:
            // Only an exact hit counts: with triggers 5 and 10, a player at 6 has to wait for 10.
            return hasPlayed && std::ranges::count(triggers, levels) > 0 && CanOpen(group);
        case PackGroupOpenCond::FirstFail:
            // The number of levels plays no part; whoever asks with this condition has judged the
            // occasion.
            return CanOpen(group);
        case PackGroupOpenCond::LoopPassedCount:
            // With 5 as the first trigger it comes at 5, 10, 15 and so on. That trigger must exist
            // and not be 0.
            return hasPlayed && levels % triggers.front() == 0 && CanOpen(group);
        case PackGroupOpenCond::UnlockSinceLastOpenTime:
            return IsItsDay(group);
        case PackGroupOpenCond::OverLevelCountButNeverOpened:
            // At least, not exactly, so a player who is already far beyond the level still gets
            // the offer.
            return isNew ? levels >= triggers.front()
                         : No("PackGroup {0} on cond 5 can't open for it has opened", id);
        case PackGroupOpenCond::BuyPackGroup:
            return false;  // PackGroupBought looks for that.
        case PackGroupOpenCond::WeeklyTimeAfterUnlocked:
            return IsItsWeek(group);
        case PackGroupOpenCond::LackOfDiamondAndNeverUnlocked:
            return isNew || No("PackGroup {0} on cond 8 can't open for it has opened", id);
    }
    return false;
}

// ---- How an offer runs ----

const PackGroup* PackGroupSubSystem::TryOpenPackGroup(PackGroupOpenCond cond, int levels) {
    // The order of the table decides, and one call opens one group at most.
    for (const PackGroup* group : Table().GetPackGroupByCond(cond)) {
        const int pack = NextPack(*group);
        // What the player has already may pass too, so that opening can skip over it. A group
        // returned from here may therefore have been closed again at once.
        if (CanBePaid(*group) && (IsWorthIt(pack) || HasAlready(pack)) && IsOccasion(*group, cond, levels)) {
            OpenPackGroup(*group);
            return group;
        }
        if (cond == PackGroupOpenCond::FirstFail) break;  // The others have to wait for another occasion.
    }
    return nullptr;
}

// One win can open an offer of each kind. When levels is the current count, a group under both
// conditions that still runs isn't moved on twice: the first opening noted that count in
// OpenLevel.
void PackGroupSubSystem::LevelPassed(int levels) {
    TryOpenPackGroup(PackGroupOpenCond::LevelPassCount, levels);
    TryOpenPackGroup(PackGroupOpenCond::LoopPassedCount, levels);
}

bool PackGroupSubSystem::CanOpen(const PackGroup& group) const {
    // For a running offer the only question is whether a pack is left: with three packs, index 1
    // may go on and index 2 may not. Purchase limit and waiting time matter only between rounds.
    if (const auto running = GetOpeningPackGroup(group.id()))
        return running->CurPackIndex + 1 < int(group.PackData().size()) ||
               No("PackGroup {0} can't be opened for no more index to open now {1} ", group.id(),
                  int(running->CurPackIndex));
    const auto before = Kept().OpenedPackgroup.Get(group.id());
    if (!before) return true;
    // BoughtCount grows with each pack, not each round, so three packs bought in one round use up
    // a limit of 3.
    if (group.maxBuyCount() > 0 && before->BoughtCount >= group.maxBuyCount())
        return No("PackGroup {0} can't be opened for beyond max buy {1} ", group.id(),
                  int(before->BoughtCount));
    return TimeUtils::HasPassed(before->EndTime, group.repeatCDTimeInMs()) ||
           No("PackGroup {0} can't be opened for is in cd wait {1} ", group.id(),
              (before->EndTime + group.repeatCDTimeInMs() - CommonUtils::GetCurTime()) / 1000);
}

// The pack that it would show when it is opened now.
int PackGroupSubSystem::NextPack(const PackGroup& group) const {
    const auto running = GetOpeningPackGroup(group.id());
    const std::size_t next = running ? std::size_t(running->CurPackIndex + 1) : 0;
    // After the last pack it stays with the last. The list must not be empty, or size() - 1 would
    // wrap around.
    return group.PackData()[std::min(next, group.PackData().size() - 1)];
}

// Starts a group, or moves a running one to its next pack, or back to the first with refresh. A
// running one keeps its OpenTime, so moving on doesn't prolong the offer.
void PackGroupSubSystem::OpenPackGroup(const PackGroup& group, bool refresh) {
    auto& running = Kept().OpeningPackGroup;
    if (const auto known = running.Get(group.id())) {
        const int last = int(group.PackData().size()) - 1;
        known->CurPackIndex = refresh ? 0 : std::min(known->CurPackIndex + 1, last);
        // The videos watched belonged to the pack before.
        known->RVCount = 0;
    } else {
        running.Add(group.id())->OpenTime = CommonUtils::GetCurTime();
    }
    // IsOccasion compares this with the count of won levels, to keep the offer from moving on
    // before the player has won another.
    running.Get(group.id())->OpenLevel = WonLevels();

    const PackDataJson* pack = GetCurrentPack(group.id());
    if (!pack || !HasAlready(pack->id)) return;
    DebugUtil::Log("Skip PackGroup {0} for remove ads is true", group.id());
    // This may call OpenPackGroup again for the next pack. It comes to an end because each turn
    // raises the index, until CanOpen finds no pack left and the group closes.
    PackGroupBought(group.id(), pack->id);
}

void PackGroupSubSystem::PackGroupBought(int id, int pack) {
    // The purchase counts in any case, even when the offer has ended or shows another pack by now.
    Kept().OpenedPackgroup.GetOrAdd(id)->BoughtCount += 1;
    // What was paid late may have ended in between, or gone on.
    const PackGroup* group = Table().GetPackGroup(id);
    // Whether it runs is asked first, as GetCurrentPack logs an error for an offer that doesn't.
    const PackDataJson* current = group && IsPackGroupIsOpening(id) ? GetCurrentPack(id) : nullptr;
    if (!current || current->id != pack) return;
    // The group still runs here, so CanOpen asks only for a next pack. Without one, or without
    // this condition, the purchase ends the offer.
    if (group->HasCond(PackGroupOpenCond::BuyPackGroup) && CanOpen(*group)) return OpenPackGroup(*group);
    ClosePackGroup(id);
}

// Counts one watched video and gives the rewards once there are enough; until then the result is
// empty. The caller keeps videos between calls, so the count goes on even if the offer ends or
// moves on meanwhile.
std::vector<ResData> PackGroupSubSystem::CountVideo(int id, int pack, int& videos) {
    const PackDataJson* current = IsPackGroupIsOpening(id) ? GetCurrentPack(id) : nullptr;
    const auto running =
        current && current->id == pack ? GetOpeningPackGroup(id) : Ref<StorageOpeningPackGroup>();
    // The higher count wins: with 1 from the caller and 2 in storage, this video is the third.
    videos = std::max(videos, running ? int(running->RVCount) : 0) + 1;
    if (running) running->RVCount = videos;
    const PackGroup* group = Table().GetPackGroup(id);
    const PurchaseItem* item = ItemOf(pack);
    if (!group || !item || videos < group->RVCount()) return {};
    const std::vector<ResData> given = UserData::Instance().Give(
        item->rewards, {BiEventRovanti::ITEM_CHANGE_REASON_ADS, ConstDefine::GiftRV});
    // From here on the stored count may be reset or gone with its record, so nothing below reads
    // it.
    PackGroupBought(id, pack);
    return given;
}

void PackGroupSubSystem::ClosePackGroup(int id) {
    const auto running = GetOpeningPackGroup(id);
    if (!running) return DebugUtil::LogError("PackGroup {0} can't find openning data when close", id);
    // An existing record keeps its BoughtCount, so purchases add up over the rounds.
    const auto closed = Kept().OpenedPackgroup.GetOrAdd(id);
    // The wait until the next round starts here; LastOpenTime is what IsItsDay counts from.
    closed->EndTime = CommonUtils::GetCurTime();
    closed->LastOpenTime = running->OpenTime;
    Kept().OpeningPackGroup.Remove(id);
}

void PackGroupSubSystem::UpdateOpeningPackGroup() {
    // The list is a copy made beforehand, so closing a group doesn't disturb the loop over it.
    for (const PackGroup* group : GetAllOpeningPackGroup())
        if (TimeUtils::HasPassed(GetOpeningPackGroup(group->id())->OpenTime, group->existTimeInMs()))
            ClosePackGroup(group->id());
}

void PackGroupSubSystem::RemoveAdItemRestored(const std::string& product) {
    for (const PackGroup* group : GetAllOpeningPackGroup()) {
        const PackDataJson* pack = GetCurrentPack(group->id());
        const PurchaseItem* item = pack ? Table().GetPurchaseItem(pack->shopItemId) : nullptr;
        if (!item || item->product_id != product) continue;
        DebugUtil::Log("Should Buy PackGroup {0}", group->id());
        // A restored purchase counts like a new one: the group moves on or closes.
        PackGroupBought(group->id(), pack->id);
    }
}

// ---- What runs ----

// The one that opened first comes first. Offers that the table doesn't know any more aren't there for the
// player.
std::vector<const PackGroup*> PackGroupSubSystem::GetAllOpeningPackGroup() const {
    std::vector<const PackGroup*> running;
    for (const auto& [id, record] : Kept().OpeningPackGroup)
        if (const PackGroup* group = FindRow(Table().GetAllPackGroup(), &PackGroup::id, id))
            running.push_back(group);
    return running;
}

bool PackGroupSubSystem::IsPackGroupIsOpening(int id) const { return Kept().OpeningPackGroup.Contains(id); }

Ref<StorageOpeningPackGroup> PackGroupSubSystem::GetOpeningPackGroup(int id) const {
    // Empty when the offer doesn't run. Otherwise it leads to the stored record, and CountVideo
    // writes through it.
    return Kept().OpeningPackGroup.Get(id);
}

const PackDataJson* PackGroupSubSystem::GetCurrentPack(int id) const {
    const auto running = GetOpeningPackGroup(id);
    if (!running) {
        DebugUtil::LogError("PackGroup {0} is not opening now", id);
        return nullptr;
    }
    const PackGroup* group = Table().GetPackGroup(id);
    if (!group) return nullptr;
    // An update may have taken packs from it.
    const std::size_t last = group->PackData().size() - 1;
    // With index 4 and three packs left in the table, this gives the one at 2.
    return Table().GetPackData(group->PackData()[std::min(std::size_t(running->CurPackIndex), last)]);
}

bool PackGroupSubSystem::IsPackGroupBought(int id) const {
    const auto before = Kept().OpenedPackgroup.Get(id);
    // Packs that were skipped because the player had them count here too.
    return before && before->BoughtCount > 0;
}

std::string PackGroupSubSystem::GetPackLeftTimeString(const PackGroup& group) const {
    const auto running = GetOpeningPackGroup(group.id());
    if (!running) return "--:--";
    const std::int64_t left = running->OpenTime + group.existTimeInMs() - CommonUtils::GetCurTime();
    // Time can be up before UpdateOpeningPackGroup has closed the offer, and then left is
    // negative.
    return left < 0 ? "--:--" : TimeSpanExtensions::GetCountdownString(left / 1000);
}

// ---- What the player sees of it ----

bool PackGroupSubSystem::IsOffered(const PackGroup& group) const {
    if (!IsPackGroupIsOpening(group.id()) || !CanBePaid(group)) return false;
    const PackDataJson* pack = GetCurrentPack(group.id());
    return pack && IsWorthIt(pack->id);
}

std::map<std::string, const PackGroup*> PackGroupSubSystem::GetCanOpenPackGroup() const {
    std::map<std::string, const PackGroup*> buttons;
    for (const PackGroup* group : GetAllOpeningPackGroup()) {
        if (group->buttonName().empty() || !IsOffered(*group)) continue;
        // emplace keeps the group that is there, so the first in the list holds the button and a
        // later one is only logged.
        const auto [button, isFree] = buttons.emplace(group->buttonName(), group);
        if (!isFree)
            DebugUtil::LogError("packgroup {0} and {1} are opening same time share same button", group->id(),
                                button->second->id());
    }
    return buttons;
}

bool PackGroupSubSystem::IsFirstPriorityUIButton(const PackGroup& group) const {
    return group.uiButtonGroup() < 1 ||
           std::ranges::none_of(GetAllOpeningPackGroup(), [&](const PackGroup* other) {
               // A rival that isn't offered doesn't take the button away. Equal numbers don't
               // displace each other, so both would have theirs.
               return other->uiButtonGroup() == group.uiButtonGroup() &&
                      other->uiButtonPri() < group.uiButtonPri() && IsOffered(*other);
           });
}

bool PackGroupSubSystem::IsOpeningPackGroupShouldShow(const PackGroup& group) const {
    // An offer for videos shouldn't come up by itself while no video can be played.
    const bool isReady = group.RVCount() < 1 || AdSubSystem::Instance().CanPlayRV(ConstDefine::GiftRV);
    // IsOffered goes first: it makes sure that the record read at the end exists. An interval of 0
    // means that the offer never shows itself.
    return IsOffered(group) && isReady && group.showIntervalInMs() > 0 &&
           WonLevels() >= group.showIntervalLevelThreshold() &&
           TimeUtils::HasPassed(GetOpeningPackGroup(group.id())->ShowedTime, group.showIntervalInMs());
}

UIWindow* PackGroupSubSystem::OpenPackUI(const PackGroup& group, Reason reason, Callback<> bought,
                                         Callback<> closed) {
    auto* window =
        IsOffered(group) ? UIManager::Instance().OpenWindow<UIPackGroupBase>(group.uiPath()) : nullptr;
    // Neither callback runs in this case, so the caller has to go on by itself, as
    // CheckPopupForLack does.
    if (!window) return nullptr;
    const auto running = GetOpeningPackGroup(group.id());
    (reason == Reason::Lack ? running->PopupTime : running->ShowedTime) = CommonUtils::GetCurTime();
    window->BuyCB = std::move(bought);
    window->CloseHandler = std::move(closed);
    window->SetPackGroup(group, reason);
    return window;
}

void PackGroupSubSystem::CheckPopupForLack(PackGroupPopupType type, Callback<> bought, Callback<> closed) {
    // Tries the first group that is offered and has waited long enough. The callbacks are copied,
    // not moved, as closed may still be needed below.
    const auto open = [&] {
        for (const PackGroup* group : Table().GetPackGroupByPopupType(type))
            if (IsOffered(*group) &&
                TimeUtils::HasPassed(GetOpeningPackGroup(group->id())->PopupTime, group->PopupCDInMs()))
                return OpenPackUI(*group, Reason::Lack, bought, closed) != nullptr;
        return false;
    };
    // The interstitial before has had its own turn at home.
    const bool isOpen = type == PackGroupPopupType::IntSuc ? open() : StateInHome::Instance().Offer(open);
    // Whoever waits for the window to close has to hear of it even if none opened.
    if (!isOpen) closed();
}
