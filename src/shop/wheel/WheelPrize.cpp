#include "shop/wheel/WheelPrize.h"

#include "deco/inventory/InventorySubSystem.h"

ResData WheelPrize::Entry(const SpinRewardDataJson::Prize& prize, bool isHis) {
    const auto& inventory = InventorySubSystem::Instance();
    ResData entry;
    entry.id = prize.id;
    entry.num.min = entry.num.max = prize.num;
    if (prize.type == SpinRewardType::SingleTile)
        entry.sprite =
            isHis ? inventory.GetTileGroupLastTile(prize.id) : inventory.GetTileGroupNextTile(prize.id);
    if (prize.type == SpinRewardType::FullTile) entry.sprite = inventory.GetTilePic(prize.id);
    return entry;
}

std::string WheelPrize::AmountText(const SpinRewardDataJson::Prize& prize) {
    ResData entry;
    entry.id = prize.id;
    entry.num.min = entry.num.max = prize.num;
    return entry.NumString("X");
}
