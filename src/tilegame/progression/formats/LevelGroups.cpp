#include "tilegame/progression/formats/LevelGroups.h"

#include "util/formats/ColumnText.h"

static std::vector<int> ReadLevels(const std::string& text) {
    if (text.find('#') == text.npos) return ReadNumbers(text);
    const std::vector<int> ends = ReadNumbers(text, '#');
    std::vector<int> levels;
    for (int level = ends[0]; level <= ends[1]; ++level) levels.push_back(level);
    return levels;
}

static std::map<LevelGroupType, int> ReadTypes(const std::string& text) {
    std::map<LevelGroupType, int> types;
    for (const std::string& part : ReadParts(text, '#')) {
        const std::vector<int> numbers = ReadNumbers(part);
        if (numbers.empty()) throw std::invalid_argument("a type is missing");
        if (!types.emplace(LevelGroupType(numbers[0]), numbers.size() > 1 ? numbers[1] : 1).second)
            throw std::invalid_argument("type " + std::to_string(numbers[0]) + " is named twice");
    }
    return types;
}

LevelGroupData::LevelGroupData(const LevelGroupJson& row)
    : id(row.id),
      type2num(ReadColumn("groupType", row.groupType, ReadTypes)),
      levels(ReadColumn("groupLevel", row.groupLevel, ReadLevels)) {}

int LevelCountDataJson::LevelGroup(int mainStreamDifficulty) const {
    return mainStreamDifficulty == 1 && level_group_1 > 0 ? level_group_1 : level_group;
}

std::vector<int> LevelCountDataJson::JumpGroups(int mainStreamDifficulty) const {
    const bool isHarder = mainStreamDifficulty == 1 && !gotoGroup_1.empty();
    return ReadNumbersOf("gotoGroup", isHarder ? gotoGroup_1 : gotoGroup);
}

std::vector<int> SimpleLevelsJson::Levels() const { return ReadColumn("groupLevel", groupLevel, ReadLevels); }
