// A train: one special level a day, for two weeks.

#include <algorithm>
#include <utility>

#include "ads/AdDataConfigManager.h"
#include "engine/time/Clock.h"
#include "network/MirelBI.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"
#include "util/DebugUtil.h"
#include "util/formats/FindRow.h"
#include "util/formats/TableDate.h"

using enum BiEventRovanti::ItemChangeReason;

namespace {

constexpr int Days = LevelTrainDataJson::Days;
constexpr double secondsBetweenPopups = 60;

// The states of a level: none until it is won, and then its present is the player's as well.
constexpr int paid = 2;

const LevelTrainDataJson* FindTrain(int id) {
    return FindRow(AdDataConfigManager::Instance().GetAllTrains(), id);
}

// Both ends count as open. It is asked only when a train sets out: one that is on its way keeps
// its full number of days, even past end_date.
bool IsOpen(const LevelTrainDataJson& train) {
    const DateTime now = DateTime::Now();
    return TableDate::Read(train.start_date).Moment() <= now &&
           now <= TableDate::Read(train.end_date).Moment();
}

// Comparing the counts is enough because TrainLevelPassed notes only levels of the day, each once,
// and SetLevel empties both together.
bool IsPlayedOut(const StorageOneDayTrains& day) { return day.LevelStates.Count() == day.Levels.Count(); }

// HasFinished decides, not the level's state, so a day still counts after RefreshTrain has put a
// new level on it, and its chests stay within reach.
int FinishedDays(const StorageM3Game& saved) {
    return int(std::ranges::count_if(saved.TrainDayData,
                                     [](const auto& day) { return bool(day.second->HasFinished); }));
}

bool CanTake(const StorageM3Game& saved, const LevelTrainDataJson::Chest& chest) {
    return chest.days <= FinishedDays(saved) && !saved.TakenTrainChests.Contains(chest.days);
}

// The states must go with the levels: an old win left behind would make the counts equal, 1 and 1,
// and the new level would pass for played. HasFinished is left as it is.
void SetLevel(StorageOneDayTrains& day, int level) {
    day.Levels.Clear();
    day.LevelStates.Clear();
    day.Levels.Add(level);
}

// A new day has none yet, and the table may have lost that of an older one since.
bool LacksLevel(const StorageOneDayTrains& day) {
    const auto& known = M3ConfigManager::Instance().Levels();
    // A level that was won stays, though the table has lost it. Replacing it would clear its
    // state, and the day's present could be won again.
    const auto isGone = [&](int level) { return !day.LevelStates.Contains(level) && !known.contains(level); };
    return day.Levels.Count() == 0 || std::ranges::any_of(day.Levels, isGone);
}

// The player has paid for another level on a day that was finished, and hasn't played it.
bool IsOwed(const StorageOneDayTrains& day) { return day.HasFinished && !IsPlayedOut(day); }

std::vector<ResData> ContentOf(const LevelTrainDataJson::Chest& chest) {
    return AdDataConfigManager::Instance().GetBonuses(chest.bonuses);
}

// What comes several times is shown as one.
void AddTo(std::vector<ResData>& rewards, const ResData& reward) {
    // Only the id is compared, and both bounds are added: 2 to 4 and 1 to 3 become 3 to 7.
    const auto known = std::ranges::find(rewards, reward.id, &ResData::id);
    if (known == rewards.end()) return rewards.push_back(reward);
    known->num.min += reward.num.min;
    known->num.max += reward.num.max;
}

}  // namespace

// ---- Setting out and coming home ----

bool InGameLevelSubSystem::HasRunningTrain() const { return Saved().LevelTrainID > 0; }

// Can be null although HasRunningTrain says yes, when the table has lost the train's row.
// CheckLevelTrain then closes it.
const LevelTrainDataJson* InGameLevelSubSystem::GetCurTrain() const {
    return FindTrain(Saved().LevelTrainID);
}

// ResumeTrain has its try before OpenTrain, which would clear the days and chests it needs. After
// the last day a train closes here only when nothing is owed; otherwise it waits for
// GiveTrainLastReward.
void InGameLevelSubSystem::CheckLevelTrain() {
    if (!HasRunningTrain()) return ResumeTrain() ? void() : OpenTrain();
    if (!GetCurTrain()) return CloseTrain();
    CorrectTrainStart();
    if (GetCurTrainDayIndex() >= Days && CanCurTrainLevelFinish()) CloseTrain();
}

// No train sets out on the day on which the last came home. If only the clock was wrong, that one goes on.
void InGameLevelSubSystem::OpenTrain() {
    StorageM3Game& saved = Saved();
    if (CommonUtils::IsToday(saved.LevelTrainEndTime)) return;
    const int days = CommonUtils::GetDayCountsFromInstallInLocal();
    for (const LevelTrainDataJson& train : AdDataConfigManager::Instance().GetAllTrains()) {
        if (saved.ParticipatedTrain.Contains(train.id) || GetPassedLevelCount() < train.open_level ||
            days < train.open_day || !IsOpen(train))
            continue;
        DebugUtil::Log("Open LevelTrain {0}", train.id);
        saved.LevelTrainID = train.id;
        saved.LevelTrainStartTime = CommonUtils::GetCurTime();
        // Days are kept under their number, so those of the last train would count as finished in
        // this one and open its chests.
        saved.TakenTrainChests.Clear();
        saved.TrainDayData.Clear();
        saved.TrainOddDayLevelGroupIndex = 0;
        saved.TrainEvenDayLevelGroupIndex = 0;
        return;
    }
}

// A train's days and chests stay until another one sets out: perhaps the clock was ahead for a moment.
void InGameLevelSubSystem::CloseTrain() {
    StorageM3Game& saved = Saved();
    DebugUtil::Log("Finish LevelTrain {0}", saved.LevelTrainID.Get());
    // The id goes to the end of the list, where ResumeTrain looks for it, before it is set to 0.
    // LevelTrainStartTime stays, as ResumeTrain reckons the day from it.
    saved.ParticipatedTrain.Add(saved.LevelTrainID);
    saved.LevelTrainID = 0;
    saved.LevelTrainEndTime = CommonUtils::GetCurTime();
}

bool InGameLevelSubSystem::ResumeTrain() {
    StorageM3Game& saved = Saved();
    const int trains = saved.ParticipatedTrain.Count();
    if (trains == 0) return false;
    // The start time is still that of the train which closed last. If it closed on day 14 and the
    // clock then goes back to day 5, it goes on. So does one that closed because its row was lost,
    // if the row returns in time.
    const int last = saved.ParticipatedTrain[trains - 1], today = GetCurTrainDayIndex();
    if (today < 0 || today >= Days || !FindTrain(last)) return false;
    DebugUtil::Log("LevelTrain {0} goes on", last);
    // CloseTrain will add the id again, so it has to leave the list here.
    saved.ParticipatedTrain.RemoveAt(trains - 1);
    saved.LevelTrainID = last;
    return true;
}

// The clock was ahead when the train set out, and has been set right: today is the last day that was reached.
void InGameLevelSubSystem::CorrectTrainStart() {
    if (GetCurTrainDayIndex() >= 0) return;
    StorageM3Game& saved = Saved();
    // Three records mean that days 0 to 2 were reached: the start moves to two days ago, and today
    // is day 2. Without records the bound of 0 makes today the first day, where -1 would put the
    // start on tomorrow.
    const int reached = std::max(saved.TrainDayData.Count() - 1, 0);
    saved.LevelTrainStartTime = CommonUtils::GetTodayZero().AddDays(-reached).Milliseconds();
}

int InGameLevelSubSystem::GetCurTrainDayIndex() const {
    // Both times are cut to midnight, so a train that set out at 23:50 is on day 1 ten minutes
    // later. A negative result means that the clock now stands on a day before the start.
    const DateTime start = DateTime::FromMilliseconds(Saved().LevelTrainStartTime).Date();
    const std::int64_t day = DateTime().AddDays(1).Milliseconds();
    return int((DateTime::Now().Date().Milliseconds() - start.Milliseconds()) / day);
}

// ---- Its days ----

void InGameLevelSubSystem::UpdateLevelTrain() {
    const LevelTrainDataJson* train = GetCurTrain();
    const SimpleLevelsJson* group =
        train ? M3ConfigManager::Instance().GetSimpleLevels(train->level_group) : nullptr;
    if (!group) return;
    const std::vector<int> levels = group->Levels();
    auto& days = Saved().TrainDayData;
    // Days on which the player never looked are filled too: a first look on day 3 brings days 0 to
    // 3. A level that is there and still known, or already won, is kept.
    for (int day = 0; day <= std::min(GetCurTrainDayIndex(), Days - 1); ++day) {
        if (!days.Contains(day)) days.Add(day)->DayIndex = day;
        if (StorageOneDayTrains& record = *days.Get(day); LacksLevel(record))
            SetLevel(record, levels.at(std::size_t(day)));
    }
}

bool InGameLevelSubSystem::IsTrainDayPlayedOut(int dayIndex) const {
    const Ref<StorageOneDayTrains> day = Saved().TrainDayData.Get(dayIndex);
    return day && IsPlayedOut(*day);
}

int InGameLevelSubSystem::GetFinishedTrainDays() const { return FinishedDays(Saved()); }

std::optional<ResData> InGameLevelSubSystem::GetTrainBonusOnDay(int dayIndex) const {
    const LevelTrainDataJson* train = GetCurTrain();
    if (!train || dayIndex < 0 || dayIndex >= Days) return {};
    const LevelTrainDataJson::Present present = train->Presents()[std::size_t(dayIndex)];
    ResData reward = RewardOf(present.resource, present.amount);
    reward.sprite_name = present.sprite;
    return reward;
}

std::optional<ResData> InGameLevelSubSystem::TrainLevelPassed(int dayIndex, int levelId) {
    const Ref<StorageOneDayTrains> day = Saved().TrainDayData.Get(dayIndex);
    if (!day || !day->Levels.Contains(levelId)) {
        DebugUtil::LogError("Can't find {0} in train data", dayIndex);
        return {};
    }
    // The present is looked up first, so that without a train nothing is noted. A state that
    // exists already means the level was paid for, and the same win brings nothing twice.
    const auto present = GetTrainBonusOnDay(dayIndex);
    if (!present || day->LevelStates.Contains(levelId)) return {};
    day->LevelStates.Set(levelId, paid);
    // RefreshTrain empties the states but leaves this set, and from the two together IsOwed sees
    // that a new level waits.
    if (IsPlayedOut(*day)) day->HasFinished = true;
    return present;
}

int InGameLevelSubSystem::TrainRefreshesLeft(int dayIndex, bool useVideo) const {
    const LevelTrainDataJson* train = GetCurTrain();
    const Ref<StorageOneDayTrains> day = Saved().TrainDayData.Get(dayIndex);
    if (!train || !day || !IsPlayedOut(*day)) return 0;
    // A later table may allow fewer than were used: with a limit of 2 and 3 used this gives 0, not
    // -1, which RefreshTrain would take for a yes.
    return std::max(useVideo ? train->ad_refresh_limit - day->AdRefreshCount
                             : train->pay_refresh_limit - day->DiamondRefreshCount,
                    0);
}

bool InGameLevelSubSystem::RefreshTrain(int dayIndex, bool useVideo) {
    StorageM3Game& saved = Saved();
    const LevelTrainDataJson* train = GetCurTrain();
    const Ref<StorageOneDayTrains> day = saved.TrainDayData.Get(dayIndex);
    // A missing train or day gives 0 as well, so both can be used below without another check.
    if (TrainRefreshesLeft(dayIndex, useVideo) == 0) return false;

    const bool isOdd = dayIndex % 2 == 0;  // The first day has the number 0.
    const SimpleLevelsJson* group =
        M3ConfigManager::Instance().GetSimpleLevels(isOdd ? train->level_group_odd : train->level_group_even);
    const std::vector<int> levels = group ? group->Levels() : std::vector<int>();
    // This stands before the payment, so no diamonds are taken when there is no level to give.
    if (levels.empty()) return false;

    if (!useVideo && !UserData::Instance().Pay(ResourceId::Diamond, train->pay_refresh_price,
                                               ITEM_CHANGE_REASON_TRAIN_LEVEL))
        return false;
    auto& used = useVideo ? day->AdRefreshCount : day->DiamondRefreshCount;
    used += 1;
    // All odd days share one turn, and all even days another. It only grows and is wrapped when it
    // is used: with 3 levels, turn 4 gives place 1.
    auto& turn = isOdd ? saved.TrainOddDayLevelGroupIndex : saved.TrainEvenDayLevelGroupIndex;
    SetLevel(*day, levels[std::size_t(turn) % levels.size()]);
    turn += 1;
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_TRAIN_LEVEL_REFRESH, std::to_string(dayIndex),
                           std::to_string(used), useVideo ? "0" : "1");
    return true;
}

void InGameLevelSubSystem::UnlockTrainDay(int dayIndex) {
    const Ref<StorageOneDayTrains> day = Saved().TrainDayData.Get(dayIndex);
    if (!day) return;
    day->UnLocked = true;
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_TRAIN_LEVEL_UNLOCK,
                           std::to_string(GetCurTrainDayIndex()), std::to_string(dayIndex));
}

// ---- Its chests ----

bool InGameLevelSubSystem::CanTakeTrainChest(int days) const {
    const LevelTrainDataJson* train = GetCurTrain();
    return train && std::ranges::any_of(train->Chests(), [&](const LevelTrainDataJson::Chest& chest) {
               return chest.days == days && CanTake(Saved(), chest);
           });
}

std::vector<ResData> InGameLevelSubSystem::TakeTrainChest(int days) {
    const LevelTrainDataJson* train = GetCurTrain();
    if (!train) return {};
    for (const LevelTrainDataJson::Chest& chest : train->Chests()) {
        if (chest.days != days || !CanTake(Saved(), chest)) continue;
        Saved().TakenTrainChests.Add(days);
        return UserData::Instance().Give(ContentOf(chest), {ITEM_CHANGE_REASON_TRAIN_CHEST});
    }
    return {};
}

bool InGameLevelSubSystem::CanCurTrainLevelFinish() const {
    const StorageM3Game& saved = Saved();
    const LevelTrainDataJson* train = GetCurTrain();
    if (!train) return true;
    // A day that was never won doesn't hold the train back. One that was refreshed after its win
    // and not won again does, and so does a chest that can be taken.
    return std::ranges::none_of(saved.TrainDayData, [](const auto& day) { return IsOwed(*day.second); }) &&
           std::ranges::none_of(train->Chests(), [&](const auto& chest) { return CanTake(saved, chest); });
}

std::vector<ResData> InGameLevelSubSystem::CheckTrainRewards() {
    StorageM3Game& saved = Saved();
    const LevelTrainDataJson* train = GetCurTrain();
    std::vector<ResData> rewards;
    if (!train) return rewards;
    for (const LevelTrainDataJson::Chest& chest : train->Chests()) {
        if (!CanTake(saved, chest)) continue;
        saved.TakenTrainChests.Add(chest.days);
        for (const ResData& reward : ContentOf(chest)) AddTo(rewards, reward);
    }
    return rewards;
}

std::vector<ResData> InGameLevelSubSystem::GiveTrainLastReward() {
    if (!GetCurTrain() || GetCurTrainDayIndex() < Days) return {};
    // CheckTrainRewards and GetTrainBonusOnDay need the running train, so CloseTrain has to wait
    // until all is gathered.
    std::vector<ResData> rewards = CheckTrainRewards();
    for (const auto& [index, day] : Saved().TrainDayData) {
        if (!IsOwed(*day)) continue;
        // The level now counts as won, so the day is no longer owed if ResumeTrain brings the
        // train back.
        for (const int level : day->Levels) day->LevelStates.Set(level, paid);
        AddTo(rewards, *GetTrainBonusOnDay(index));
    }
    CloseTrain();
    return UserData::Instance().Give(rewards, {ITEM_CHANGE_REASON_TRAIN_CHEST});
}

// ---- Coming up by itself ----

bool InGameLevelSubSystem::CheckLevelTrainPopup() {
    // The checks that write come last. lastTrainPopup_ changes only when the number of wins is in
    // popup_counts: with 2 and 5 there, the train can come up after the second and the fifth win,
    // once each.
    const auto& level = LevelDataModel::Instance();
    if (!HasRunningTrain() || level.LevelResult().LevelResultStr != LevelResultVO::STRING_RESULT_PASS ||
        level.IsTrain())
        return false;
    const LevelTrainDataJson* train = GetCurTrain();
    const int today = GetCurTrainDayIndex();
    if (!train || today >= Days) return false;

    // The time is noted on each check that gets this far, also on a refused one: of checks at 0,
    // 50 and 100 seconds only the first passes.
    const auto before = std::exchange(lastTrainCheck_, Clock::RealTime());
    if (before && Clock::RealTime() - *before < secondsBetweenPopups) return false;
    const Ref<StorageOneDayTrains> day = Saved().TrainDayData.Get(today);
    if (day && day->HasFinished) return false;
    // However long the player looks at it, the train doesn't come up once more when he closes it.
    return std::ranges::find(train->popup_counts, todayWinCount_) != train->popup_counts.end() &&
           std::exchange(lastTrainPopup_, todayWinCount_) != todayWinCount_;
}
