#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "deco/furnitureshop/UIFurnitureGetRewardController.h"
#include "engine/ui/Image.h"
#include "game/mainscreen/HomeWindow.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

// The places that the room on screen sells: what the player lacks with its price, and what he has beside it.
class UIFurnitureShopPanelController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose", Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
    }

    void OnOpenWindow(const Args& objs) override {
        isPopUp_ = objs.Get(0, 0) == 1;
        HomeWindow::OnOpenWindow(objs);
        ShowOffers();
    }

    void ShowOffers() {
        const Room* room = RoomManager::Instance().CurrentInRoom();
        if (!room || !room->Data().HasFurnitureShop()) return CloseWindowWithinUIMgr(true);
        StorageManager::Instance().GetStorage<StorageMain>()->HomeData.RoomFurnitureShopPopupTime.Set(
            room->ResId(), CommonUtils::GetCurTime());
        SceneObject* content = GetItem("Root/UI/Scroll View/Viewport/Content");
        SceneObject* offers = GetItem("ShopFurnitureBigItemGroup", content);
        SceneObject* obtained = GetItem("ShopFurnitureSmallItemGroup", content);
        if (!offers || !obtained) return;
        for (SceneObject* group : {offers, obtained}) group->DestroyChildren();
        for (const auto& [place, isObtained] : room->GetFurnitureShopItems())
            isObtained ? ShowObtained(*obtained, *room, *place) : ShowOffer(*offers, *room, *place);
        for (SceneObject* group : {offers, obtained}) group->SetActive(group->ChildCount() > 0);
    }

    static void ShowIcon(const SceneObject& card, const char* path, const Room& room, int place) {
        if (auto* icon = card.GetAt<Image>(path))
            icon->sprite = RoomManager::Instance().GetNodeIcon4Chest(room.Id(), place);
    }

    static void ShowObtained(SceneObject& group, const Room& room, const FurnitureShopItem& place) {
        if (const SceneObject* card = ResourcesManager::Instance().LoadTemplate(SmallPath, &group))
            ShowIcon(*card, "Mask/Icon", room, place.node_id);
    }

    void ShowOffer(SceneObject& group, const Room& room, const FurnitureShopItem& place) {
        const SceneObject* card = ResourcesManager::Instance().LoadTemplate(BigPath, &group);
        const PurchaseItem* product = IapDataConfigManager::Instance().GetPurchaseItem(place.purchase_item);
        if (!card || !product) return;
        ShowIcon(*card, "IconGroup/Mask/Icon", room, place.node_id);
        SetText("Name", NameOf(place.node_id), card);
        const FurnitureSale sale{room.Id(), place.node_id, ShowExtras(*card, place.bonus)};
        SetText("ButtonGroup/ButtonBuy/Text",
                PurchaseSubSystem::Instance().GetLocalizePrice(product->product_id), card);
        BindEvent("ButtonGroup/ButtonBuy",
                  Bound(this, [this, id = product->product_id, sale] { Buy(id, sale); }), card);
    }

    static std::string NameOf(int place) {
        const auto& tables = HomeDataConfigManager::Instance();
        const TableRoom_Node* row = tables.GetRoomNode(place);
        const TableRoom_ItemType* kind = row ? tables.GetTableItemType(row->nod_Type_ItemType) : nullptr;
        return LocalizationManager::Instance().GetLocalizedString(kind ? kind->item_NameKey : "");
    }

    // Amounts are drawn here and nowhere else, so he gets what he has seen.
    std::vector<ItemData> ShowExtras(const SceneObject& card, std::vector<ResData> extras) const {
        std::vector<ItemData> shown;
        SceneObject* pattern = GetItem("MiddleGroup/ContentItem", &card);
        if (!pattern) return shown;
        for (ResData& extra : extras) {
            const SceneObject& line = pattern->Clone(pattern->Parent());
            UIUtils::SetImage(line.GetAt<Image>("Icon"), UserData::GetResourceIcon(extra.id));
            SetText("Text", extra.NumString("x"), &line);
            shown.emplace_back(ResourceId(extra.id), extra.num.Num());
        }
        pattern->SetActive(false);
        return shown;
    }

    void Buy(const std::string& product, const FurnitureSale& sale) {
        FurnitureShop::Report(sale, false);
        PurchaseSubSystem::Instance().PurchaseItem(product,
                                                   Bound(this,
                                                         [this](bool isPaid, const std::string&) {
                                                             if (isPaid) ShowOffers();
                                                         }),
                                                   sale.ToDelivery());
    }

    static constexpr const char* BigPath = "Prefabs/UI/Shop/ShopFurnitureBigItem";
    static constexpr const char* SmallPath = "Prefabs/UI/Shop/ShopFurnitureSmallItem";
};
REGISTER_WINDOW(UIFurnitureShopPanelController);

}  // namespace
