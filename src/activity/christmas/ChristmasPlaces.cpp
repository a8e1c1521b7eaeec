/*
 * Works out how far each place has come from the rules and the saved progress, and stores no
 * results of its own. Begin ties a place to a group of levels that no other place uses; NextLevel
 * and IsWon then read that group, and Win moves the count on.
 */
#include "activity/christmas/ChristmasPlaces.h"

#include <algorithm>

#include "activity/formats/ActivityTable.h"
#include "storage/records/StorageActivity.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

std::vector<int> ChristmasPlaces::All() const { return ReadNumbers(rules_.NodeOrder); }

int ChristmasPlaces::LevelsOf(int place) const {
    int levels = 0;
    for (const std::string* places :
         {&rules_.NodesWithOneLevel, &rules_.NodesWithTwoLevels, &rules_.NodesWithThreeLevels}) {
        // The number of the list is the number of levels: a place found in the second list returns
        // 2.
        ++levels;
        const std::vector<int> ids = ReadNumbers(*places);
        if (std::ranges::find(ids, place) != ids.end()) return levels;
    }
    return 0;
}

int ChristmasPlaces::WonLevels(int place) const {
    const auto progress = saved_.NodeProgress.Get(place);
    return progress ? progress->PassedLevelNum : 0;
}

// Levels that the table has lost since count as won.
std::vector<int> ChristmasPlaces::Levels(int place) const {
    const auto progress = saved_.NodeProgress.Get(place);
    const SimpleLevelsJson* row =
        progress ? M3ConfigManager::Instance().GetSimpleLevels(progress->UsingSimpleGroup) : nullptr;
    return row ? row->Levels() : std::vector<int>();
}

bool ChristmasPlaces::IsWon(int place) const {
    // Without the first test, a place that hasn't begun would count as won, since 0 won levels is
    // not less than 0 known ones.
    return saved_.NodeProgress.Contains(place) && WonLevels(place) >= int(Levels(place).size());
}

int ChristmasPlaces::NextLevel(int place) const {
    const std::vector<int> levels = Levels(place);
    const int won = WonLevels(place);
    // The count of won levels is also the index of the next one: for levels 40 and 41, one win
    // gives 41 and two give 0.
    return won < int(levels.size()) ? levels[won] : 0;
}

bool ChristmasPlaces::IsTaken(int levels) const {
    return std::ranges::any_of(saved_.NodeProgress, [levels](const auto& progress) {
        return progress.second->UsingSimpleGroup == levels;
    });
}

bool ChristmasPlaces::Begin(int place) {
    // A place that has begun keeps its group and its wins.
    if (saved_.NodeProgress.Contains(place)) return true;
    const int count = LevelsOf(place);
    for (const SimpleLevelsJson* row : M3ConfigManager::Instance().GetSimpleLevelsByCount(count)) {
        if (IsTaken(row->id)) continue;
        saved_.NodeProgress.Add(place)->UsingSimpleGroup = row->id;
        return true;
    }
    DebugUtil::LogError("Can't find simple level for {0}", place);
    return false;
}

void ChristmasPlaces::Win(int place) {
    // The count stops at the end of the group, since NextLevel is 0 there.
    if (const auto progress = saved_.NodeProgress.Get(place); progress && NextLevel(place))
        progress->PassedLevelNum += 1;
}
