#include "shop/IapDataConfigManager.h"

#include <algorithm>

#include "util/DebugUtil.h"

const ShopDataJson* IapDataConfigManager::GetShopItem(int id) const {
    const auto found = std::ranges::find(table_.shopmain, id, &ShopDataJson::bundleId);
    if (found != table_.shopmain.end()) return &*found;
    DebugUtil::LogError("Can' find shop item {0} in table", id);
    return nullptr;
}

std::vector<int> IapDataConfigManager::GetPackGroupOfUIButtonGroup(int uiButtonGroup) const {
    std::vector<int> ids;
    for (const PackGroup& group : groups_)
        if (group.uiButtonGroup() == uiButtonGroup && uiButtonGroup > 0) ids.push_back(group.id());
    if (ids.empty()) DebugUtil::Log("Can't find uibutton group of pack group {0}", uiButtonGroup);
    return ids;
}
