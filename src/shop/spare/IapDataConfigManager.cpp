/*
 * Looks up a shop item by its bundleId, and gathers the offers that share a group of buttons.
 */
#include "shop/IapDataConfigManager.h"

#include "util/DebugUtil.h"
#include "util/formats/FindRow.h"

const ShopDataJson* IapDataConfigManager::GetShopItem(int id) const {
    return FindRow(table_.shopmain, &ShopDataJson::bundleId, id, "Can' find shop item {0} in table");
}

std::vector<int> IapDataConfigManager::GetPackGroupOfUIButtonGroup(int uiButtonGroup) const {
    std::vector<int> ids;
    // A group of 0 or less matches no offer, even one with the same value, so the answer is then
    // empty.
    for (const PackGroup& group : groups_)
        if (group.uiButtonGroup() == uiButtonGroup && uiButtonGroup > 0) ids.push_back(group.id());
    if (ids.empty()) DebugUtil::Log("Can't find uibutton group of pack group {0}", uiButtonGroup);
    return ids;
}
