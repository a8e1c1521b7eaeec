/*
 * Turns a wheel's prize into the entry and the text that windows show, with pictures of tiles from
 * the inventory.
 */
#include "shop/wheel/WheelPrize.h"

#include "deco/inventory/InventorySubSystem.h"
#include "storage/resources/Reward.h"

ResData WheelPrize::Entry(const SpinRewardDataJson::Prize& prize, bool isHis) {
    const auto& inventory = InventorySubSystem::Instance();
    ResData entry = RewardOf(prize.id, prize.num);
    if (prize.type == SpinRewardType::Resource) return entry;
    // A single tile already handed over is the last of its group, one still waiting is the next.
    if (prize.num > 1)
        entry.sprite = inventory.GetTilePic(prize.id);
    else
        entry.sprite =
            isHis ? inventory.GetTileGroupLastTile(prize.id) : inventory.GetTileGroupNextTile(prize.id);
    return entry;
}

std::string WheelPrize::AmountText(const SpinRewardDataJson::Prize& prize) {
    return RewardOf(prize.id, prize.num).NumString("×");
}
