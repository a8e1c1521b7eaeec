/*
 * Turns a chest's table row into a list of resources and draws the actual rewards from that list
 * when the chest is opened. Init has to run before GenReward, which works on a copy, so the chest
 * keeps its ranges and can be opened again.
 */
#include "tilegame/progression/LevelChestData.h"

#include <stdexcept>

#include "home/formats/HomeTable.h"
#include "storage/resources/Reward.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"
#include "util/formats/ColumnText.h"

static ResData ReadResource(const std::string& name, const std::string& amount) {
    ResData resource;
    try {
        // A name that is a number is looked up as an id; one that Parse rejects with
        // invalid_argument, say "sofa", becomes the sid instead.
        resource = RewardOf(StringUtils::Parse<int>(name), 0);
    } catch (const std::invalid_argument&) {
        resource.sid = name;
    }
    resource.num.Init(amount);
    return resource;
}

void LevelChestData::Init(const LevelChestJson& row) {
    id = row.id;
    type = LevelChestType(row.type);
    fallback_chest = row.fallback;
    pic = row.pic;
    chestRoom = row.chestRoom;
    resources.clear();

    const auto names = ReadParts(row.resourceID, ','), amounts = ReadParts(row.amount, '#');
    if (names.size() != amounts.size())
        return DebugUtil::LogError("level chest {0} has mismatch resourcID and amount", id);
    for (std::size_t i = 0; i < names.size(); ++i) resources.push_back(ReadResource(names[i], amounts[i]));
}

std::vector<LevelChestReward> LevelChestData::GenReward() const {
    std::vector<LevelChestReward> rewards = resources;
    for (LevelChestReward& reward : rewards) {
        reward.num.GenNum();
        // Rewards of a random chest keep the kind that ReadResource gave them and get no room.
        if (type == LevelChestType::RandomChest) continue;
        reward.kind = type == LevelChestType::DecoChest ? ResData::Kind::Place : ResData::Kind::Furniture;
        reward.room = chestRoom;
    }
    return rewards;
}
