#pragma once

#include <string>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"

class TableCheck;

// An entry of the shop.
struct ShopDataJson {
    int bundleId = 0;
    TextKey name;
    int shopItemId = 0;  // The product that it sells.
    int best_deal = 0;   // Its tag: 2 the first one, 1 the second.
    PackName<"sprite", "UIShopAtlas/"> icon;
    FIELDS(ShopDataJson, bundleId, name, shopItemId, best_deal, icon)
};

// A product of the store, and what it gives.
struct ProductDataJson {
    int id = 0;
    std::vector<int> bundleItemList;       // Resources,
    std::vector<int> bundleItemCountList;  // and how much of each.
    std::string product_id, product_id_ios;
    float price = 0;            // In US dollars.
    int purchaseType = 0;       // 0: can be bought again and again, 1: once, 2: a subscription.
    int shopCouponDiamond = 0;  // More diamonds for those who have a coupon.
    FIELDS(ProductDataJson, id, bundleItemList, bundleItemCountList, product_id, product_id_ios, price,
           purchaseType, shopCouponDiamond)
};

// One step of an offer.
struct PackDataJson {
    int id = 0;
    int shopItemId = 0;  // The product that it sells.
    int discount = 0;    // Per cent.
    TextKey name;
    OrNone<TextKey> desc;
    OrNone<CommonSprite> img;
    OrNone<TextKey> desc_discount;
    FIELDS(PackDataJson, id, shopItemId, discount, name, desc, img, desc_discount)
};

// What players may do who have bought one of these products.
enum class PrivilegeType { SkipAdWhenRV = 1 };
struct PrivilegeDataJson {
    int privilege = 0;
    std::string product_id, product_id_ios;
    FIELDS(PrivilegeDataJson, privilege, product_id, product_id_ios)
};

// An offer that is open for some time. PackGroup tells what the columns mean.
struct PackGroupDataJson {
    int id = 0;
    std::vector<int> content;
    int maxBuy = 0, existenceTime = 0, repeatCD = 0;
    std::vector<int> openType, triggerLevel;
    WindowName uiPath;
    OrNone<PackName<"node", "Prefabs/UI/Home/UIMainGroup:Root/RightGroup/UIBg/Scroll View/Viewport/Content/">>
        buttonName;
    int isOpen = 0, unlockTime = 0, showInterval = 0, popupType = 0, popupCD = 0;
    OrNone<PackNumber<"offer">> prePack;
    int showIntervalLevelThreshold = 0, adCount = 0, uiButtonGroup = 0, uiButtonPri = 0;
    FIELDS(PackGroupDataJson, id, content, maxBuy, existenceTime, repeatCD, openType, triggerLevel, uiPath,
           buttonName, isOpen, unlockTime, showInterval, prePack, popupType, popupCD,
           showIntervalLevelThreshold, adCount, uiButtonGroup, uiButtonPri)
};

// A place of a room that can be furnished for money.
struct FurnitureShopDataJson {
    int room_res_id = 0, node_id = 0;
    int purchase_item = 0;    // The product.
    std::string extra_bonus;  // What comes with it: "201,500#101,5".
    FIELDS(FurnitureShopDataJson, room_res_id, node_id, purchase_item, extra_bonus)
};

// "Configs/Home/iapdata". A missing section is an empty one.
struct IapTable {
    std::vector<ShopDataJson> shopmain;
    std::vector<ProductDataJson> all;
    std::vector<PackDataJson> pack;
    std::vector<PrivilegeDataJson> privilege;
    std::vector<PackGroupDataJson> packgroup;
    std::vector<FurnitureShopDataJson> furnitureshop;
    FIELDS(IapTable, shopmain, all, pack, privilege, packgroup, furnitureshop)

    void Check(TableCheck& check);
};
