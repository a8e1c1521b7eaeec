/*
 * Runs the Easter eggs, which are earned in levels until a daily limit is reached and then smashed
 * for prizes. The end of a level gives the eggs and leaves their number in levelEggs_, from where
 * ShowLevelEggs takes it for its window. Smashing pays the eggs first, then draws and gives one
 * prize for each, so a draw sees what the ones before it have taken. The pool of prizes isn't
 * stored but worked out each time from the room, the inventory and the saved counts.
 */
#include "activity/easter/ActivityEaster2022.h"

#include <algorithm>
#include <utility>

#include "activity/ActivityDataManager.h"
#include "activity/easter/UIEasterSmashEggController.h"
#include "activity/easter/UIFurnitureShopBuyPopupController.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "activity/pass/formats/BattlePassTable.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "levelwindows/LevelWindow.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

using enum BiEventRovanti::ItemChangeReason;
using enum Easter2022EggReward::RewardType;

namespace {

const Easter2022Config& Rules() {
    return ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_easter2022);
}

// Looked up each time: the whole progress may be replaced.
StorageActivityEaster2022& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.Easter2022;
}

// Any other midnight than the next one is over, or was written by a clock that was wrong.
std::int64_t NextMidnight() { return CommonUtils::TimeOnNextClock(DateTime::Now(), 0); }
// The saved count holds only while the reset time stored with it is still the next midnight. After
// that it reads as 0, without anything having to clear it.
int EggsOfToday() {
    return Progress().DailyEggResetTime == NextMidnight() ? int(Progress().CurDayEggCount) : 0;
}

}  // namespace

// ---- Eggs of the levels ----

int ActivityEaster2022::Eggs() const { return UserData::Instance().GetRes(event.currency); }

// The limit decides whether a level gives eggs, not how many. With a limit of 10, 9 eggs today and
// 3 for a win, the day ends at 12.
bool ActivityEaster2022::HasMoreEggToday() const { return EggsOfToday() < Rules().eggLimitPerDay; }

int ActivityEaster2022::GiveLevelEgg(bool is_win) {
    if (!IsRoomReady() || !HasMoreEggToday()) return 0;
    const int eggs = is_win ? Rules().eggWinLevel : Rules().eggFailLevel;
    if (eggs < 1) return 0;
    UserData::Instance().Give({RewardOf(event.currency, eggs)},
                              {ITEM_CHANGE_REASON_EASTER_LEVEL, is_win ? "1" : "0"});
    StorageActivityEaster2022& saved = Progress();
    // The count has to be written before the reset time. With the new time already stored,
    // EggsOfToday would take an old day's count for today's and add to it.
    saved.CurDayEggCount = EggsOfToday() + eggs;
    saved.DailyEggResetTime = NextMidnight();
    saved.FirstEggSent = true;
    return eggs;
}

// The eggs are given here but shown by PopAfterGameSuc; levelEggs_ carries the number from one
// call to the other.
void ActivityEaster2022::LevelWon() { levelEggs_ = GiveLevelEgg(true); }

bool ActivityEaster2022::PopAfterGameSuc(Callback<> next) { return ShowLevelEggs(std::move(next)); }

// Only who has played to the end is comforted; this comes in the call that ends his level.
bool ActivityEaster2022::PopBeforeRetry(Callback<> next) {
    levelEggs_ = GiveLevelEgg(false);
    return ShowLevelEggs(std::move(next));
}

bool ActivityEaster2022::ShowLevelEggs(Callback<> next) {
    // Taking the number out sets it to 0, so the same eggs aren't announced twice.
    const int eggs = std::exchange(levelEggs_, 0);
    if (eggs == 0) return false;
    auto* window = UIManager::Instance().OpenActivityWindow<LevelWindow>(event.Window("GameReward"), {eggs});
    if (window) window->CloseHandler = std::move(next);
    // False means that no window has opened and that next hasn't been handed on, so going on is
    // left to the caller.
    return window;
}

// ---- What is in them ----

EggPool ActivityEaster2022::GetRewardList() const {
    // Each entry pairs a prize with how many of it are left; 0 means that it can't be drawn for
    // now.
    EggPool pool;
    const Room* room = IsRoomReady() ? RoomManager::Instance().GetRoom(GetActivityRoomID()) : nullptr;
    for (const int node : Rules().rewardNodes) {
        // Without a room to ask, all places count as won, so no egg can give one.
        const bool isWon = !room || room->Data().GetNodeStatus(node) != RoomNode::Status::Lock;
        pool.push_back({{Node, node}, isWon ? 0 : 1});
    }
    // An effect is there once, until it is owned. A resource is there as often as the table says,
    // less what was found; the floor of 0 matters when the table has shrunk, as with 5 listed and
    // 7 found.
    for (const auto& [id, count] : Rules().Bonuses()) {
        const ActivityBonusJson* bonus = ActivityDataManager::Instance().GetActivityBonus(id);
        if (!bonus) continue;
        if (bonus->IsEffect())
            pool.push_back(
                {{Effect, id}, InventorySubSystem::Instance().IsTileEffectOwned(bonus->rewardid) ? 0 : 1});
        else
            pool.push_back(
                {{Resource, id, bonus->num}, std::max(count - Progress().GainedBonusFromEgg.Get(id), 0)});
    }
    return pool;
}

bool ActivityEaster2022::IsBigSmash() const { return Eggs() >= Rules().eggWinLevel; }

bool ActivityEaster2022::HasManyEggs() const {
    constexpr int taps = 3;
    return Eggs() >= taps * Rules().eggWinLevel;
}

std::vector<Easter2022EggReward> ActivityEaster2022::SmashEggs() {
    // With 3 eggs for a win and 1 for a loss, 7 eggs are smashed as 3, 3 and 1. Without eggs this
    // comes to 0, and Smash returns an empty list.
    return Smash(IsBigSmash() ? Rules().eggWinLevel : std::min(Eggs(), Rules().eggFailLevel));
}

std::vector<Easter2022EggReward> ActivityEaster2022::Smash(int eggs) {
    if (eggs < 1) return {};
    // Comes before the eggs are paid, so that a pool used up under an older table or progress is
    // renewed for the first draw.
    Refill();
    UserData::Instance().CosumeRes(event.currency, eggs, ITEM_CHANGE_REASON_EASTER_EGG);
    BattlePassSubSystem::Instance().ExpSourceActivate(BattlePassExpType::EasterEggSmash, eggs);
    std::vector<Easter2022EggReward> rewards;
    for (int i = 0; i < eggs; ++i) {
        const Easter2022EggReward reward = GenEggReward();
        // Places go to the end and everything else before the first of them, each group in the
        // order drawn. Coins, a place, then a boost come out as coins, boost, place.
        const auto places = std::ranges::find(rewards, Node, &Easter2022EggReward::rtype);
        rewards.insert(reward.rtype == Node ? rewards.end() : places, reward);
    }
    return rewards;
}

Easter2022EggReward ActivityEaster2022::GenEggReward() {
    const Easter2022EggReward reward = DrawPrize(GetRewardList(), CommonUtils::GetRandomer());
    auto& found = Progress().GainedBonusFromEgg;
    // Only resources are counted here. Places and effects leave the pool through Give, once the
    // room or the inventory has them.
    if (reward.rtype == Resource) found.Set(reward.id, found.Get(reward.id) + 1);
    Give(reward);
    // Runs after the prize is counted and given, since only then does the pool show whether that
    // was the last one.
    Refill();
    return reward;
}

// When everything has been found, the little things begin anew. Another table, or other progress, may leave
// nothing as well.
void ActivityEaster2022::Refill() const {
    if (CountPrizes(GetRewardList()) > 0) return;
    DebugUtil::Log("Refill Easter Bonus Pool");
    // This brings back the resources alone; places and effects that the player has stay out of the
    // pool.
    Progress().GainedBonusFromEgg.Clear();
}

void ActivityEaster2022::Give(const Easter2022EggReward& reward) const {
    if (reward.rtype == Node) return GivePlace(reward.id, "egg");
    // The pointer isn't tested, because the id must come from GetRewardList, which leaves out
    // every bonus without a row.
    const ActivityBonusJson& bonus = *ActivityDataManager::Instance().GetActivityBonus(reward.id);
    UserData::Instance().Give({bonus.ToResData()}, {ITEM_CHANGE_REASON_EASTER_EGG});
}

// Without a ready room or without eggs this returns false, and after_cb is not called from here.
bool ActivityEaster2022::CheckSmashEgg(Callback<> after_cb) {
    return IsRoomReady() && Eggs() > 0 && UIEasterSmashEggController::Show(std::move(after_cb));
}

// ---- At home ----

bool ActivityEaster2022::PopAtReturnHome() { return CheckSmashEgg({}); }

void ActivityEaster2022::OnClickEgg() { UIManager::Instance().OpenActivityWindow(event.Window("")); }

// The player's first eggs come with his next level. Before that there is nothing for him to do.
std::string ActivityEaster2022::GetEntranceOnMain() const {
    return HasEntered() ? RoomActivity::GetEntranceOnMain() : "";
}

void ActivityEaster2022::BindMainEntrance(SceneObject& button) {
    RoomActivity::BindMainEntrance(button);
    // The egg button lies beside the main entrance, not below it, so it is looked up from the
    // parent. It may be missing, which is why the hint is searched for only when it was found.
    SceneObject* eggs = button.Parent()->Find(Rules().eggEntranceMain);
    CommonUtils::SetVisible(eggs, IsRoomReady() && HasEntered());
    CommonUtils::SetVisible(eggs ? eggs->Find("UIHint") : nullptr, Eggs() > 0);
    BindMainButton(eggs, Bound(this, &ActivityEaster2022::OnClickEgg));
}

// The player's first eggs may have come with a letter.
void ActivityEaster2022::OnRoomReady() {
    if (Eggs() > 0) Progress().FirstEggSent = true;
}

int ActivityEaster2022::DailyShare(bool hasCard) const {
    // The daily gift holds no eggs either until the player has entered the event.
    if (!HasEntered()) return 0;
    return hasCard ? Rules().dailyBonusEggMasterCard : Rules().dailyBonusEgg;
}

// ---- In the room ----

void ActivityEaster2022::SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) {
    RoomActivity::SetUpButtons(bottom, left, upperRight);
    SceneObject* eggs = bottom.Find("ButtonActivityEasterEgg");
    CommonUtils::SetVisible(eggs, true);
    BindMainButton(eggs, Bound(this, &ActivityEaster2022::OnClickEgg));
}

// One place is always there to look forward to, and a second one where nothing else can be done.
bool ActivityEaster2022::UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const {
    if (!CurrentRoom()) return false;
    AddPlacesToWin(nodes, Rules().rewardNodes, nodes.empty() ? 2 : 1);
    return true;
}

// False leaves icon as it was, so places that aren't to be won keep their usual one.
bool ActivityEaster2022::ChangeDecoBubbleIcon(int node, std::string& icon) const {
    if (!IsToWin(node)) return false;
    icon = "ui_home_touchpoint_icon_114";
    return true;
}

// A place that is still to be won opens the egg window instead, and true tells the caller that the
// tap has been dealt with.
bool ActivityEaster2022::TryActivityBubbleClick(const TableRoom_Node& node) {
    if (!IsToWin(node.id)) return false;
    OnClickEgg();
    return true;
}

std::function<void(const FurnitureSale&)> ActivityEaster2022::GetCurRoomFurnitureShopBuyFunc() {
    // Outside the room the function is empty, so the caller has to test it before calling it.
    return CurrentRoom() ? UIFurnitureShopBuyPopupController::Show : nullptr;
}
