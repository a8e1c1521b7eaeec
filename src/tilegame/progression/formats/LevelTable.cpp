/*
 * Parses text columns of the level table on demand. Nothing is cached: each call reads the text
 * anew and can throw, so a caller that needs the values often should keep them. ReadColumn gets
 * the column's name along with the text and the reader.
 */
#include "tilegame/progression/formats/LevelTable.h"

#include "util/formats/ColumnText.h"

static constexpr const char* EffectFolder = "Prefabs/UI/Tile/";

static std::vector<FastCrashComboRes> ReadCombos(const std::string& text) {
    std::vector<FastCrashComboRes> combos;
    for (const std::string& row : ReadParts(text, '#')) {
        const std::vector<std::string> values = ReadParts(row, ',');
        if (values.size() != 6) throw std::invalid_argument("\"" + row + "\": six values are expected");
        // "5,4,effect,1,burst,sound" gives a limit of 5, 4 seconds, both effects with EffectFolder
        // in front, the tiles' position (only 1 turns it on) and the sound as it stands.
        combos.push_back({ReadNumber(values[0]), ReadNumber(values[1]), EffectFolder + values[2],
                          ReadNumber(values[3]) == 1, EffectFolder + values[4], values[5]});
    }
    return combos;
}

std::vector<FastCrashComboRes> LevelGlobalJson::Combos() const {
    return ReadColumn("FastCrashCombo", FastCrashCombo, ReadCombos);
}

std::vector<int> LevelGlobalJson::TimeTips() const {
    return ReadColumn("FastCrashTimeTip1", FastCrashTimeTip1, ReadNumbers, ',');
}

std::vector<int> HomeTileLevelConfig::BannerBlocks() const {
    return ReadColumn("blockBanner", blockBanner, ReadNumbers, ',');
}

std::optional<DiffLowParam> HomeTileLevelConfig::GetLowerParam(int playerGroup) const {
    // Groups other than 700 and 200 read difficultyLow, and so does one whose own column is empty.
    const std::string& own = playerGroup == 700 ? diff_700 : playerGroup == 200 ? diff_200 : difficultyLow;
    return ReadColumn("difficultyLow", own.empty() ? difficultyLow : own, DiffLowParam::Read);
}
