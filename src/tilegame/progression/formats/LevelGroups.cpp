/*
 * Turns the text columns of level groups, level counts and simple levels into numbers. Groups and
 * simple levels share one way to read their lists of levels. A level count has further numbered
 * columns for harder main streams: FieldsOf describes them to the table reader, and the lookups
 * fall back to the basic columns where a harder one is missing or empty.
 */
#include "tilegame/progression/formats/LevelGroups.h"

#include "util/formats/ColumnText.h"

static std::vector<int> ReadLevels(const std::string& text) {
    if (text.find('#') == text.npos) return ReadNumbers(text);
    const std::vector<int> ends = ReadNumbers(text, '#');
    std::vector<int> levels;
    // Both ends belong to it: "10001#10003" gives 10001, 10002 and 10003. When the first is larger
    // than the last, the list is empty.
    for (int level = ends[0]; level <= ends[1]; ++level) levels.push_back(level);
    return levels;
}

static std::map<LevelGroupType, int> ReadTypes(const std::string& text) {
    std::map<LevelGroupType, int> types;
    for (const std::string& part : ReadParts(text, '#')) {
        const std::vector<int> numbers = ReadNumbers(part);
        if (numbers.empty()) throw std::invalid_argument("a type is missing");
        // "3501,2#3301" gives 2 wins for 3501 and 1 for 3301. emplace refuses a type that is
        // already there, which is how a repeated one is noticed.
        if (!types.emplace(LevelGroupType(numbers[0]), numbers.size() > 1 ? numbers[1] : 1).second)
            throw std::invalid_argument("type " + std::to_string(numbers[0]) + " is named twice");
    }
    return types;
}

LevelGroupData::LevelGroupData(const LevelGroupJson& row)
    : id(row.id),
      type2num(ReadColumn("groupType", row.groupType, ReadTypes)),
      levels(ReadColumn("groupLevel", row.groupLevel, ReadLevels)) {}

// The columns of one harder main stream. A row has entries only for those that the file names.
template <int difficulty>
static void AddColumns(std::vector<Field>& fields) {
    using Row = LevelCountDataJson;
    // Each difficulty is its own instance of the template, with its own pair of names, built once.
    static const std::string group = "level_group_" + std::to_string(difficulty),
                             jumps = "gotoGroup_" + std::to_string(difficulty);
    // The difficulty is a template parameter, so the lambda needs no capture. The entry in the map
    // comes into being when the lambda is called for a row.
    fields.push_back({group, &TypeOf<int>(),
                      [](void* row) -> void* { return &static_cast<Row*>(row)->harderGroups[difficulty]; }});
    fields.push_back({jumps, &TypeOf<std::string>(),
                      [](void* row) -> void* { return &static_cast<Row*>(row)->harderJumps[difficulty]; }});
}

std::vector<Field> LevelCountDataJson::FieldsOf() {
    using Row = LevelCountDataJson;
    std::vector<Field> fields = {FOR_EACH(FIELD_ENTRY, Row, levelCount, level_group, gotoGroup)};
    // The sequence runs from 0 to 8, and adding 1 gives the columns 1 to 9.
    [&]<int... easier>(std::integer_sequence<int, easier...>) { (AddColumns<easier + 1>(fields), ...); }
    (std::make_integer_sequence<int, Hardest>());
    return fields;
}

int LevelCountDataJson::LevelGroup(int mainStreamDifficulty) const {
    const auto harder = harderGroups.find(mainStreamDifficulty);
    // A 0 in the column counts like a missing one: both give the basic group.
    return harder != harderGroups.end() && harder->second > 0 ? harder->second : level_group;
}

std::vector<int> LevelCountDataJson::JumpGroups(int mainStreamDifficulty) const {
    const auto harder = harderJumps.find(mainStreamDifficulty);
    const bool isHarder = harder != harderJumps.end() && !harder->second.empty();
    return ReadColumn("gotoGroup", isHarder ? harder->second : gotoGroup, ReadNumbers, ',');
}

std::vector<int> SimpleLevelsJson::Levels() const { return ReadColumn("groupLevel", groupLevel, ReadLevels); }
