#include "activity/pass/BattlePassSubSystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <sstream>

#include "activity/pass/BattlePassConfigManager.h"
#include "assets/ResourcesManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "network/MirelBI.h"
#include "shop/Delivery.h"
#include "shop/PurchaseItem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/Exchange.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

using enum BiEventRovanti::GameEventType;
using enum BiEventRovanti::ItemChangeReason;

namespace {

BattlePassConfigManager& Config() { return BattlePassConfigManager::Instance(); }

// Asked for each time: the whole progress may be replaced.
StorageBattlePass& Progress() { return StorageManager::Instance().GetStorage<StorageMain>()->BattlePassData; }

// ---- Seasons ----

// Whether a record is of this season, and not of an earlier year's. A season may have been moved by some
// days. A record of a later year has come from a clock that was ahead, or is behind now: it goes on.
bool IsOf(const BattlePassControlDataJson& pass, const StorageOneBattlePass& record) {
    return record.StartDate > pass.OpenTime.AddDays(-180).Milliseconds();
}

bool IsTimeFor(const BattlePassControlDataJson& pass) {
    const DateTime now = DateTime::Now();
    return now > pass.OpenTime && now < pass.EndTime;
}

// The last season that began before this one.
int SeasonBefore(const StorageOneBattlePass& pass) {
    const StorageOneBattlePass* last = nullptr;
    for (const auto& [id, record] : Progress().BattlePassData)
        if (record->StartDate < pass.StartDate && (!last || record->StartDate > last->StartDate))
            last = record.get();
    return last ? last->ID : 0;
}

// A new place for a record that gives way to another year's.
StorageOneBattlePass& PlaceForReplaced() {
    auto& replaced = Progress().Replaced;
    int key = replaced.Count();
    while (replaced.Contains(key)) ++key;
    return *replaced.Add(key);
}

// Of a season's records the last that has begun counts. One from the future was made while the clock was
// ahead, and waits for its year.
void BringBackRecords() {
    StorageBattlePass& saved = Progress();
    const auto hasBegun = [now = DateTime::Now().Milliseconds()](const StorageOneBattlePass& record) {
        return record.StartDate <= now;
    };
    for (const auto& [key, other] : saved.Replaced) {
        const auto record = saved.BattlePassData.Get(other->ID);
        if (!record || !hasBegun(*other) || (hasBegun(*record) && record->StartDate >= other->StartDate))
            continue;
        Exchange(*record, *other);
        if (saved.CurBattlePassID == record->ID) saved.CurBattlePassID = 0;  // That season begins once more.
    }
}

// ---- Rewards ----

const BattlePassLevelData* FindLevel(int id, int level) {
    const BattlePassData* pass = Config().GetBattlePass(id);
    if (!pass) return nullptr;
    const auto found = std::ranges::find(pass->Levels, level, &BattlePassLevelData::level);
    return found == pass->Levels.end() ? nullptr : &*found;
}

StorageList<int>& Taken(StorageOneBattlePass& record, PassSide side) {
    return side == PassSide::Golden ? record.ClaimedPaidLevels : record.ClaimedFreeLevels;
}

bool HasTakenAll(const BattlePassData& pass, const StorageList<int>& taken) {
    return std::ranges::all_of(pass.Levels, [&](const auto& level) { return taken.Contains(level.level); });
}

// A set that it completes is used from then on.
std::vector<ResData> Give(const std::vector<BattlePassBonusDataJson>& bonuses) {
    std::vector<ResData> rewards;
    for (const auto& bonus : bonuses) rewards.push_back(BattlePassConfigManager::ToResData(bonus));
    rewards = UserData::Instance().Give(rewards, {ITEM_CHANGE_REASON_BATTLE_PASS});
    auto& inventory = InventorySubSystem::Instance();
    for (const ResData& reward : rewards) {
        if (reward.kind != ResData::Kind::Tiles || !inventory.IsTileDone(reward.id)) continue;
        DebugUtil::Log("auto set battlepass tile {0}", reward.id);
        inventory.SetCurTile(reward.id);
    }
    return rewards;
}

// ---- The golden side, and how it is paid for ----

constexpr const char* ruleName = "BattlePass";

// The golden side belongs to the pass whose number and start came with the payment. When that can't be shown
// any more, or nobody knows which it was, the running one takes its place: the money isn't gone for nothing.
std::vector<ResData> OpenGoldenSide(const PurchaseItem& product, const std::string& sale) {
    StorageBattlePass& saved = Progress();
    int sold = 0;
    std::int64_t start = 0;
    std::istringstream(sale) >> sold >> start;
    // While the clock is wrong it may be waiting for its year.
    for (const auto& [key, other] : saved.Replaced)
        if (other->ID == sold && other->StartDate == start) other->IsPaid = true;
    const int running = saved.CurBattlePassID, last = saved.LastBattlePassID;
    const auto bought = saved.BattlePassData.Get(sold);
    if (!bought || bought->StartDate != start || (sold != running && sold != last)) sold = running;
    for (const int id : {sold, running, last}) {
        const auto pass = saved.BattlePassData.Get(id);
        if (!pass || pass->IsPaid) continue;
        pass->IsPaid = true;
        return {};
    }
    DebugUtil::LogError("{0}: there is no battle pass that it could open", product.product_id);
    return {};
}

// Whoever has just bought the golden side sees it in its window. Otherwise a crown says that it has come.
void ShowGoldenSide(const PurchaseItem&, const Delivery&, Callback<> seen) {
    if (UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIBattleBuy)) return seen();
    const ResData crown{.sprite = ResourcesManager::Instance().GetSpriteVariant("UIPassAtlas", "crown")};
    UIGetRewardController::ShowGiven({crown}, std::move(seen));
}

std::optional<std::string> SaleOf(const PurchaseItem& product) {
    const auto& passes = Config().GetBattlePassAllControl();
    const bool opensOne =
        std::ranges::count(passes, product.id, &BattlePassControlDataJson::purchase_item) > 0;
    return opensOne ? std::optional(std::string()) : std::nullopt;
}

const DeliveryRule goldenSide{ruleName,
                              {.give = OpenGoldenSide, .show = ShowGoldenSide, .recognise = SaleOf}};

}  // namespace

BattlePassSubSystem::BattlePassSubSystem() {
    CoinModel::Instance().Spent.Add(Bound(this, &BattlePassSubSystem::CoinCost));
}

// ---- Which pass ----

int BattlePassSubSystem::CurBattlePassID() const { return Progress().CurBattlePassID; }

// One that the tables no longer know has nothing to show.
int BattlePassSubSystem::FinishedBattlePassID() const {
    const int last = Progress().LastBattlePassID;
    const auto& passes = Config().GetBattlePassAllControl();
    return std::ranges::count(passes, last, &BattlePassControlDataJson::id) > 0 ? last : 0;
}

// A pass also ends when its season is still to come: the clock was ahead, and has been set right.
void BattlePassSubSystem::UpdateBattlePass() {
    BringBackRecords();
    if (!HasRunningBattlePass()) return;
    const int id = CurBattlePassID();
    const BattlePassControlDataJson* pass = Config().GetBattlePassControl(id);
    const DateTime now = DateTime::Now();
    if (pass && now >= pass->OpenTime && now <= pass->EndTime && IsOf(*pass, *GetBattlePassStorage(id)))
        return;
    DebugUtil::Log("battlepass {0} over time finished", id);
    const bool isToCome = pass && now < pass->OpenTime;
    Progress().LastBattlePassID = isToCome ? SeasonBefore(*GetBattlePassStorage(id)) : id;
    Progress().CurBattlePassID = 0;
}

void BattlePassSubSystem::TryActivateBattlePass() {
    Config().UpdateSeasons();
    const int wins = InGameLevelSubSystem::Instance().GetPassedLevelCount();
    for (const BattlePassControlDataJson& pass : Config().GetBattlePassAllControl())
        if (IsTimeFor(pass) && wins >= pass.open_level) return Begin(pass);
}

// The same season goes on where it was, whatever the clock has said in between.
void BattlePassSubSystem::Begin(const BattlePassControlDataJson& pass) {
    StorageBattlePass& saved = Progress();
    const Ref<StorageOneBattlePass> record = saved.BattlePassData.GetOrAdd(pass.id);
    if (record->ID == pass.id && !IsOf(pass, *record)) Exchange(*record, PlaceForReplaced());
    const bool goesOn = IsOf(pass, *record), wasLast = saved.LastBattlePassID == pass.id;
    if (!goesOn) {
        record->ID = pass.id;
        record->StartDate = pass.OpenTime.Milliseconds();
    }
    saved.CurBattlePassID = pass.id;
    // A player who was away for a year has nothing left to fetch: this season takes the last one's place.
    saved.LastBattlePassID = wasLast && !goesOn ? 0 : SeasonBefore(*record);
    DebugUtil::Log("Start BattlePass {0}", pass.id);
}

Ref<StorageOneBattlePass> BattlePassSubSystem::GetBattlePassStorage(int id) {
    auto& passes = Progress().BattlePassData;
    if (const auto known = passes.Get(id)) return known;
    DebugUtil::LogError("Can't find battle pass {0} in storage!!!", id);
    const auto made = passes.Add(id);
    made->ID = id;
    return made;
}

// ---- Getting on ----

void BattlePassSubSystem::LevelPassed() {
    UpdateBattlePass();
    if (!HasRunningBattlePass()) TryActivateBattlePass();
}

void BattlePassSubSystem::LevelVictroy() { ExpSourceActivate(BattlePassExpType::LevelWin, 1); }

void BattlePassSubSystem::CoinCost(int num) {
    constexpr int coinsPerUnit = 100;
    if (!HasRunningBattlePass()) return;
    const auto record = GetBattlePassStorage(CurBattlePassID());
    record->AccCoin += std::abs(num);
    if (record->AccCoin < coinsPerUnit) return;
    ExpSourceActivate(BattlePassExpType::Cost100Coin, record->AccCoin / coinsPerUnit);
    record->AccCoin = record->AccCoin % coinsPerUnit;
}

void BattlePassSubSystem::ExpSourceActivate(BattlePassExpType type, int count) {
    const int id = CurBattlePassID();
    const BattlePassControlDataJson* pass =
        HasRunningBattlePass() ? Config().GetBattlePassControl(id) : nullptr;
    if (!pass) return;
    for (const int source : pass->exp_source) {
        const BattlePassExpDataJson* points = Config().GetExpData(source);
        if (!points || points->type != int(type)) continue;
        GetBattlePassStorage(id)->Exp += count * points->exp;
        return EarnFinalRewards(*pass);
    }
}

// What goes beyond the last level comes back as rewards, again and again.
void BattlePassSubSystem::EarnFinalRewards(const BattlePassControlDataJson& pass) {
    const BattlePassData* track = Config().GetBattlePass(pass.id);
    const auto record = GetBattlePassStorage(pass.id);
    if (!track || !pass.HasFinalRecycleReward() || record->Exp <= track->FullExp) return;
    const int earned = (record->Exp - track->FullExp) / pass.last_reward_exp;
    record->UnclaimedFinalReward += earned;
    record->Exp -= earned * pass.last_reward_exp;
}

// ---- Rewards ----

bool BattlePassSubSystem::HasGoldenSide(int id) {
    return PurchaseSubSystem::Instance().HasStore() || GetBattlePassStorage(id)->IsPaid;
}

PassReward BattlePassSubSystem::StateOf(int id, int level, PassSide side) {
    const BattlePassLevelData* row = FindLevel(id, level);
    const auto record = GetBattlePassStorage(id);
    if (!row || record->Exp < row->exp) return PassReward::Ahead;
    if (Taken(*record, side).Contains(level)) return PassReward::Taken;
    return side == PassSide::Golden && !record->IsPaid ? PassReward::Locked : PassReward::Ready;
}

int BattlePassSubSystem::FirstToTake(int id) {
    const BattlePassData* pass = id ? Config().GetBattlePass(id) : nullptr;
    if (!pass) return -1;
    const int levels = int(pass->Levels.size());
    for (int i = 0; i < levels; ++i)
        for (const PassSide side : {PassSide::Free, PassSide::Golden})
            if (StateOf(id, pass->Levels[i].level, side) == PassReward::Ready) return i;
    return GetBattlePassStorage(id)->UnclaimedFinalReward > 0 ? levels : -1;
}

std::vector<ResData> BattlePassSubSystem::TakeReward(int id, int level, PassSide side) {
    if (StateOf(id, level, side) != PassReward::Ready) return {};
    const auto record = GetBattlePassStorage(id);
    const BattlePassLevelData& row = *FindLevel(id, level);
    Taken(*record, side).Add(level);
    std::vector<ResData> rewards = Give(side == PassSide::Golden ? row.paid_rewards : row.free_rewards);
    MirelBI::SendGameEvent(GAME_EVENT_MASTERPASS_REWARD_CLAIM, std::to_string(CurBattlePassID()),
                           std::to_string(level), record->IsPaid ? "True" : "False");
    CheckCurBattlePassFinish(id, side);
    return rewards;
}

void BattlePassSubSystem::CheckCurBattlePassFinish(int id, PassSide side) {
    const BattlePassData* pass = Config().GetBattlePass(id);
    if (pass && HasTakenAll(*pass, Taken(*GetBattlePassStorage(id), side)))
        MirelBI::SendGameEvent(GAME_EVENT_MASTERPASS_ALL_FINISH, std::to_string(CurBattlePassID()),
                               side == PassSide::Golden ? "True" : "False");
}

std::vector<ResData> BattlePassSubSystem::TakeFinalReward(int id) {
    const BattlePassControlDataJson* pass = Config().GetBattlePassControl(id);
    const auto record = GetBattlePassStorage(id);
    if (!pass || record->UnclaimedFinalReward < 1) return {};
    const auto* bonus = Config().GetBonus(record->IsPaid ? pass->last_reward_paid : pass->last_reward_free);
    if (!bonus) return {};
    record->UnclaimedFinalReward -= 1;
    return Give({*bonus});
}

Delivery BattlePassSubSystem::GoldenSideOf(int id) {
    return {ruleName, fmt::format("{} {}", id, GetBattlePassStorage(id)->StartDate.Get())};
}

// ---- At home ----

bool BattlePassSubSystem::Time2PopUp() {
    return HasRunningBattlePass() &&
           TimeUtils::TakeTurn(Progress().LastPopupTime, Config().GlobalData().PopUpInterval);
}

bool BattlePassSubSystem::ShouldShowBattlePassBtn() {
    if (HasRunningBattlePass()) return true;
    if (!HasFinishedBattlePass()) return false;
    const int id = FinishedBattlePassID();
    const BattlePassData* pass = Config().GetBattlePass(id);
    const auto record = Progress().BattlePassData.Get(id);
    if (pass && !record) DebugUtil::LogError("Can't find battle pass {0} in storage", id);
    return pass && record &&
           (!HasTakenAll(*pass, record->ClaimedFreeLevels) ||
            (record->IsPaid && !HasTakenAll(*pass, record->ClaimedPaidLevels)));
}

std::string BattlePassSubSystem::GetCurBattlePassCountTimeText() const {
    const BattlePassControlDataJson* pass =
        HasRunningBattlePass() ? Config().GetBattlePassControl(CurBattlePassID()) : nullptr;
    const std::int64_t left = pass ? pass->EndTime.Milliseconds() - DateTime::Now().Milliseconds() : 0;
    return CommonUtils::GetLeftTimeString(left);
}
