#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Fields.h"

// What a group of levels is for: the main stream, or a rest from it for players with this in their recent
// past. A lower number is the stronger reason.
enum class LevelGroupType {
    None = 0,
    SinglePayOver10Dollers = 1301,
    SinglePayOver99Cents = 1501,
    Newbee = 2301,
    FailOnceAfterUseDiamond = 3301,
    FailContinueTwice = 3501,
    NotPassLevelAtFirstTryFor2Times = 3502,
    NotPassLevelAtFirstTryFor4Times = 3503,
    WinContinueThreeTimes = 4301,
    WinContinue3TimesWithin2Try = 4302,
    PlayIntervalMoreThan72Hours = 4401,
    Main = 9501,
    Activity = 11001,
};
NAMES(LevelGroupType, None, SinglePayOver10Dollers, SinglePayOver99Cents, Newbee, FailOnceAfterUseDiamond,
      FailContinueTwice, NotPassLevelAtFirstTryFor2Times, NotPassLevelAtFirstTryFor4Times,
      WinContinueThreeTimes, WinContinue3TimesWithin2Try, PlayIntervalMoreThan72Hours, Main, Activity)

// Levels that are played one after the other.
struct LevelGroupJson {
    int id = 0;
    std::string groupType;   // "3501,2#3301": its reasons, each with the wins until the player is back.
    std::string groupLevel;  // "10001#10300" from the first to the last, or "10001,10007".
    FIELDS(LevelGroupJson, id, groupType, groupLevel)
};

// The same, read. Throws std::invalid_argument, with the column, for texts that aren't as they should be.
struct LevelGroupData {
    LevelGroupData() = default;
    explicit LevelGroupData(const LevelGroupJson& row);

    int id = 0;
    std::map<LevelGroupType, int> type2num;  // A reason without a number stands for one win.
    std::vector<int> levels;
};

// Which group is played after so many wins, and which ones may come in between.
struct LevelCountDataJson {
    int levelCount = 0;  // 1 is the first level.
    int level_group = 0;
    std::string gotoGroup;  // "3,5"
    // For harder main streams, where they differ: columns "level_group_1" and "gotoGroup_1" up to 9.
    static constexpr int Hardest = 9;
    std::map<int, int> harderGroups;
    std::map<int, std::string> harderJumps;
    static std::vector<Field> FieldsOf();

    // As they are for a player of this main stream: 0 is the first one.
    int LevelGroup(int mainStreamDifficulty) const;
    std::vector<int> JumpGroups(int mainStreamDifficulty) const;
};

// Easy levels for the level train and for events.
struct SimpleLevelsJson {
    int id = 0;
    std::string groupLevel;  // As in a group.
    FIELDS(SimpleLevelsJson, id, groupLevel)

    std::vector<int> Levels() const;
};
