#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

enum class LevelItemType { BannerBlock = 1, BannerTreasure = 2 };

// Something that lies in the row of seats when a level begins.
struct LevelItemsJson {
    int type = 0;
    int param = 0;    // Its key among those of its type: a blocker's hits, a treasure's number.
    std::string res;  // A blocker's faces: "rock1,rock2"; a treasure's rewards: "201,5#2,1".
    FIELDS(LevelItemsJson, type, param, res)
};

// A seat that can't be used until triples beside it have hit it so many times. Its face shows how many hits
// it has taken.
struct LevelBannerBlockData {
    LevelBannerBlockData() = default;
    explicit LevelBannerBlockData(const LevelItemsJson& row);  // Throws std::invalid_argument, as below.

    int RemoveStep = 0;
    std::vector<std::string> m_ResList;
};

struct TreasureGiveOnce {
    int id = 0;  // The resource.
    float count = 0;
};

// A box in a seat that opens for each triple beside it, and gives its rewards in turn, round and round.
struct LevelBannerTreasureData {
    LevelBannerTreasureData() = default;
    explicit LevelBannerTreasureData(const LevelItemsJson& row);

    int ID = 0;
    std::vector<TreasureGiveOnce> m_RewardList;

    // What it gives after so many hits.
    const TreasureGiveOnce& GetTreasure(int hits) const { return m_RewardList[hits % m_RewardList.size()]; }
    // The resources that it can give, in their order.
    std::vector<int> GetAllTreasure2Get() const;
};
