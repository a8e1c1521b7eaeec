#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/Singleton.h"
#include "shop/PurchaseItem.h"
#include "shop/packs/PackGroup.h"

// A place of a room that is sold, and what comes with it.
struct FurnitureShopItem {
    int node_id = 0;
    int purchase_item = 0;  // The product.
    std::vector<ResData> bonus;
};

// The table of everything that is sold: products, the shop's entries, offers, furniture. Without it the shop
// is empty. Whoever asks for something that isn't there gets none, after an error line. Pointers are good
// until the table is read anew.
class IapDataConfigManager : public Singleton<IapDataConfigManager> {
public:
    void InitConfigs();

    const std::vector<PurchaseItem>& GetAllPurchaseItem() const { return items_; }
    const PurchaseItem* GetPurchaseItem(int id) const;
    const PurchaseItem* GetPurchaseItem(const std::string& productId) const;
    const std::vector<ShopDataJson>& GetAllShopItems() const { return table_.shopmain; }

    const std::vector<PackGroup>& GetAllPackGroup() const { return groups_; }
    const PackGroup* GetPackGroup(int id) const;
    const PackDataJson* GetPackData(int id) const;
    std::vector<const PackGroup*> GetPackGroupByPopupType(PackGroupPopupType type) const;
    // The offers that this may open for the player. Which there are depends on his group.
    std::vector<const PackGroup*> GetPackGroupByCond(PackGroupOpenCond cond) const;

    // The products that allow this, by their names in the store.
    std::vector<std::string> GetPrivilegeData(PrivilegeType type) const;

    const std::vector<FurnitureShopItem>& GetRoomFurnitureShopItems(int roomResId) const;
    bool IsFurnitureShopOpen(int roomResId) const { return furniture_.contains(roomResId); }

    // ---- Spare: the game does without these ----

    const ShopDataJson* GetShopItem(int id) const;
    // The offers that share a place for their buttons.
    std::vector<int> GetPackGroupOfUIButtonGroup(int uiButtonGroup) const;

private:
    friend class Singleton<IapDataConfigManager>;

    IapTable table_;
    std::vector<PurchaseItem> items_;
    std::vector<PackGroup> groups_;
    std::map<int, std::vector<FurnitureShopItem>> furniture_;  // By room.
};
