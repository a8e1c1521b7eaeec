/*
 * Turns the text columns of an item row into the data of a blocker or a treasure, and throws
 * std::invalid_argument for a row that makes no sense. ReadRewards cuts a treasure's text at '#'
 * and each part at ',', so "201,5#2,1" becomes 5 of 201 and 1 of 2.
 */
#include "tilegame/progression/formats/LevelItems.h"

#include <cmath>
#include <stdexcept>

#include "engine/data/NumberIn.h"
#include "util/formats/ColumnText.h"

LevelBannerBlockData::LevelBannerBlockData(const LevelItemsJson& row)
    : RemoveStep(row.param), m_ResList(ReadParts(row.res, ',')) {
    if (RemoveStep < 1) throw std::invalid_argument("param: a blocker bears one hit at least");
    // Spare faces pass: 2 hits with three faces are accepted, 3 hits with two are not.
    if (int(m_ResList.size()) < RemoveStep)
        throw std::invalid_argument("res: a blocker needs a face for each hit");
}

static float ReadAmount(const std::string& text) {
    const auto amount = NumberIn<float>(text);
    // Infinity and NaN are refused too; zero and negative amounts pass.
    if (!amount || !std::isfinite(*amount)) throw std::invalid_argument("\"" + text + "\" is no amount");
    return *amount;
}

static std::vector<TreasureGiveOnce> ReadRewards(const std::string& text) {
    std::vector<TreasureGiveOnce> rewards;
    for (const std::string& part : ReadParts(text, '#')) {
        const std::vector<std::string> reward = ReadParts(part, ',');
        if (reward.size() != 2) throw std::invalid_argument("\"" + part + "\" is no reward");
        rewards.push_back({ReadNumber(reward[0]), ReadAmount(reward[1])});
    }
    // GetTreasure divides by the size of this list, so it must not be empty.
    if (rewards.empty()) throw std::invalid_argument("a treasure gives something");
    return rewards;
}

LevelBannerTreasureData::LevelBannerTreasureData(const LevelItemsJson& row)
    : ID(row.param), m_RewardList(ReadColumn("res", row.res, ReadRewards)) {}

std::vector<int> LevelBannerTreasureData::GetAllTreasure2Get() const {
    std::vector<int> resources;
    for (const TreasureGiveOnce& reward : m_RewardList) resources.push_back(reward.id);
    return resources;
}
