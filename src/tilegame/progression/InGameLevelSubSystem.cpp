// Which level comes next.

#include "tilegame/progression/InGameLevelSubSystem.h"

#include <algorithm>

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "storage/CappedSum.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelOption.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/DebugUtil.h"

// The main stream goes through this group with its own count of wins.
static constexpr int MainGroup = 1;

void InGameLevelSubSystem::Init() {
    ReadGroups();
    IsFirstFailed_ = false;
    StorageM3Game& saved = Saved();
    if (saved.MainLevelCount == 0 && saved.PlayedLevelCount > 0) {
        DebugUtil::Log("Fix MainLevelCount to {0}", saved.PlayedLevelCount.Get());
        saved.MainLevelCount = saved.PlayedLevelCount;
    }
    if (HasRunningLevelRush() && !GetCurLevelRushData()) EndCurLevelRush();
    const auto onPaid = Bound(this, &InGameLevelSubSystem::OnIapPaid);
    EventDispatcher::Instance().RemoveEvent("IAP_ITEM_GET_PAID", onPaid);
    EventDispatcher::Instance().AddEvent("IAP_ITEM_GET_PAID", onPaid);
    GroupBalloonData();
    if (const auto level = LevelOption::Level()) LevelDataModel::Instance().SetLevel(*level);
}

// A level that the table has lost is skipped, and a group without levels is none.
void InGameLevelSubSystem::ReadGroups() {
    const auto& levels = M3ConfigManager::Instance().Levels();
    groups_.clear();
    for (const LevelGroupJson& row : M3ConfigManager::Instance().RawLevelGroupData()) {
        LevelGroupData group(row);
        std::erase_if(group.levels, [&](int level) { return !levels.contains(level); });
        if (!group.levels.empty()) groups_.emplace(row.id, std::move(group));
    }
}

StorageM3Game& InGameLevelSubSystem::Saved() {
    return *StorageManager::Instance().GetStorage<StorageM3Game>();
}

// ---- Where the player is ----

// A changed progress may hold any number, and everybody goes on counting from here.
int InGameLevelSubSystem::GetPassedLevelCount() const {
    return std::min<int>(Saved().PlayedLevelCount, 1'000'000'000);
}

int InGameLevelSubSystem::CurMainStreamProgress() const { return CappedSum<int>(Saved().MainLevelCount, 1); }

int InGameLevelSubSystem::GetCurMainDiffculty() const { return Saved().MainStreamDifficulty; }

int InGameLevelSubSystem::CurLevelGroup() const {
    return Saved().UseJumpGroup ? Saved().JumpInLevelGroup.Get() : MainStreamGroup();
}

LevelGroupType InGameLevelSubSystem::CurLevelGroupType() const {
    return Saved().UseJumpGroup ? LevelGroupType(Saved().JumpCond4CurLevelGroup.Get()) : LevelGroupType::Main;
}

int InGameLevelSubSystem::MainStreamGroup() const {
    const LevelCountDataJson* row = M3ConfigManager::Instance().GetLevelCountData(CurMainStreamProgress());
    return row ? row->LevelGroup(GetCurMainDiffculty()) : 0;
}

// ---- The next level ----

int InGameLevelSubSystem::GetCurLevelID() {
    StorageM3Game& saved = Saved();
    if (saved.UseJumpGroup && !groups_.contains(saved.JumpInLevelGroup)) {
        // A later table may have lost the group; the player must not be lost with it.
        DebugUtil::LogError("JumpIn Level Group {0} Error when use jump", saved.JumpInLevelGroup.Get());
        LeaveJumpGroup();
    }
    return GetCurLevelInLevelGroup(CurLevelGroup());
}

const LevelGroupData* InGameLevelSubSystem::GetLevelGroup(int groupId) const {
    const auto found = groups_.find(groupId);
    if (found != groups_.end()) return &found->second;
    DebugUtil::LogError("Can't find level group {0}", groupId);
    return nullptr;
}

static int LevelAt(const LevelGroupData* group, int place) {
    return group ? group->levels[std::size_t(place) % group->levels.size()] : 0;
}

int InGameLevelSubSystem::GetCurLevelInLevelGroup(int groupId) {
    const LevelGroupData* group = GetLevelGroup(groupId);
    return group ? LevelAt(group, PlaceIn(groupId)) : 0;
}

// How far the player is in a group. It keeps counting when the levels come again.
int InGameLevelSubSystem::PlaceIn(int groupId) const {
    const int place = Saved().LevelGroupIndex.Get(groupId);
    return groupId == MainGroup && place == 0 ? Saved().MainLevelCount.Get() : place;
}

// ---- After the last level ----

bool InGameLevelSubSystem::ReachMaxLimit() const {
    return GetPassedLevelCount() >= MainDataConfigManager::Instance().GlobalConfig().Max_Level_Limit;
}

int InGameLevelSubSystem::GetMaxLimitLevel() const {
    const int group = MainDataConfigManager::Instance().GlobalConfig().Loop_Level_Group;
    return LevelAt(GetLevelGroup(group), Saved().MaxLevelGroupIndex);
}

// ---- First boards ----

int InGameLevelSubSystem::GetNextPhase1Level(int groupId) {
    const LevelGroupData* group = GetLevelGroup(groupId);
    if (!group) return 0;
    const int place = Saved().Phase1LevelGroupProgress.Get(groupId) % int(group->levels.size());
    Saved().Phase1LevelGroupProgress.Set(groupId, place);
    return LevelAt(group, place);
}

void InGameLevelSubSystem::Phase1LevelGroupPassed(int groupId) {
    auto& progress = Saved().Phase1LevelGroupProgress;
    if (GetLevelGroup(groupId)) progress.Set(groupId, progress.Get(groupId) + 1);
}

// ---- A win moves the player on ----

void InGameLevelSubSystem::PassLevelGroup() {
    const int group = CurLevelGroup();
    Saved().LevelGroupIndex.Set(group, PlaceIn(group) + 1);
}

void InGameLevelSubSystem::LeaveJumpGroup() {
    Saved().UseJumpGroup = false;
    Saved().JumpInLevelGroup = 0;
}

// The group in between counts down; the main stream goes on, and then gives way to a group that waits.
void InGameLevelSubSystem::PassStream(bool isAtLimit) {
    StorageM3Game& saved = Saved();
    if (saved.UseJumpGroup) {
        saved.LeftLevelCount4Jump -= 1;
        if (saved.LeftLevelCount4Jump < 1) LeaveJumpGroup();
        return;
    }
    // A later table may have more levels: the player then goes on where he left off.
    if (!isAtLimit) saved.MainLevelCount += 1;
    if (saved.JumpInLevelGroup > 0) saved.UseJumpGroup = true;
}

// Once the player has won enough, the main stream is a harder one for good.
void InGameLevelSubSystem::CheckMainStreamLevel() {
    const int wins = M3ConfigManager::Instance().GlobalData().MainStreamDiff2LevelCounts;
    if (wins < 1 || GetCurMainDiffculty() != 0 || GetPassedLevelCount() < wins) return;
    Saved().MainStreamDifficulty = 1;
    DebugUtil::Log("Change MainStreamDifficulty to 1 by CheckMainStreamLevel");
}
