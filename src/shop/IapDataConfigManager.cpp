/*
 * Reads the shop's table into products, offers and furniture by room, and answers questions from
 * them. Products and offers are objects built from the rows, while packs, shop entries and
 * privileges are answered from the table itself, so all of them are replaced in one go.
 * InitConfigs has to run before the questions; until then the lists are empty.
 */
#include "shop/IapDataConfigManager.h"

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "config/tables/formats/TableReader.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

void IapDataConfigManager::InitConfigs() {
    auto table = Tables::Read<IapTable>(PathManager::IapDataConfigPath);
    // After a failed read the former data stays whole, since nothing has been touched yet.
    if (!table) return;
    table_ = std::move(*table);
    // Built from table_, so the move above has to come first.
    items_ = std::vector<PurchaseItem>(table_.all.begin(), table_.all.end());
    groups_ = std::vector<PackGroup>(table_.packgroup.begin(), table_.packgroup.end());
    // The two lists above are replaced whole, but furniture_ grows row by row; without this, a
    // second read would enter each place twice.
    furniture_.clear();
    for (const FurnitureShopDataJson& row : table_.furnitureshop)
        furniture_[row.room_res_id].push_back(
            {row.node_id, row.purchase_item, CommonUtils::ConvertString2CommonResData(row.extra_bonus)});
    DebugUtil::Log("iap data init suc!");
}

const PurchaseItem* IapDataConfigManager::GetPurchaseItem(int id) const {
    return FindRow(items_, id, "Can't find purchase item {0}");
}

const PurchaseItem* IapDataConfigManager::GetPurchaseItem(const std::string& productId) const {
    return FindRow(items_, &PurchaseItem::product_id, productId,
                   "Can't find purchase item by product id {0}");
}

const PackGroup* IapDataConfigManager::GetPackGroup(int id) const {
    return FindRow(groups_, id, "Can't find packgroup {0}");
}

const PackDataJson* IapDataConfigManager::GetPackData(int id) const {
    return FindRow(table_.pack, id, "Can't find packdata {0}");
}

std::vector<const PackGroup*> IapDataConfigManager::GetPackGroupByPopupType(PackGroupPopupType type) const {
    std::vector<const PackGroup*> found;
    for (const PackGroup& group : groups_)
        if (group.PopupType() == type) found.push_back(&group);
    return found;
}

std::vector<const PackGroup*> IapDataConfigManager::GetPackGroupByCond(PackGroupOpenCond cond) const {
    // The ids of the offers open to the player's group. Without such a list no offer is found.
    const auto& there = AdDataConfigManager::Instance().GetControlData().packGroupOpen;
    std::vector<const PackGroup*> found;
    for (const PackGroup& group : groups_) {
        // An offer may follow another: with prePack 12, offer 12 must have been bought before; a
        // value below 1 asks for none.
        const bool isReady =
            group.prePack() < 1 || PackGroupSubSystem::Instance().IsPackGroupBought(group.prePack());
        if (there && group.HasCond(cond) && isReady && std::ranges::count(*there, group.id()) > 0)
            found.push_back(&group);
    }
    return found;
}

std::vector<std::string> IapDataConfigManager::GetPrivilegeData(PrivilegeType type) const {
    std::vector<std::string> products;
    for (const PrivilegeDataJson& row : table_.privilege)
        if (PrivilegeType(row.privilege) == type) products.push_back(row.product_id);
    if (products.empty()) DebugUtil::Log("Can't find data for Privilege {0}", int(type));
    return products;
}

const std::vector<FurnitureShopItem>& IapDataConfigManager::GetRoomFurnitureShopItems(int roomResId) const {
    // The answer is a reference, so the empty list has to outlive the call.
    static const std::vector<FurnitureShopItem> none;
    const auto room = furniture_.find(roomResId);
    if (room != furniture_.end()) return room->second;
    DebugUtil::Log("No Configed nodes for room {0} for furniture shop", roomResId);
    return none;
}
