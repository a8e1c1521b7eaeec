#include "deco/furnitureshop/FurnitureShop.h"

#include <optional>
#include <string>

#include "config/localization/LocalizeRichText.h"
#include "deco/furnitureshop/UIFurnitureGetRewardController.h"
#include "engine/data/Json.h"
#include "engine/ui/Image.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/MirelBI.h"
#include "shop/Delivery.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/popups/UIUtils.h"

namespace {

constexpr const char* ruleName = "Furniture";

// A sale as it travels with the payment.
struct SaleText {
    int room = 0, place = 0;
    std::string brings;                // A GoodsText of the extras.
    std::vector<int> extras, amounts;  // What earlier versions wrote in its place.
    FIELDS(SaleText, room, place, brings, extras, amounts)
};

FurnitureSale ReadSale(const std::string& text) {
    const auto read = Json::Read<SaleText>(text);
    const auto extras =
        read.brings.empty() ? GoodsText::Read(read.extras, read.amounts) : GoodsText::Read(read.brings);
    return {read.room, read.place, extras, {}};
}

// A product that furnishes is sold for one place only.
std::optional<std::string> FindPlace(const PurchaseItem& product) {
    const auto& shop = IapDataConfigManager::Instance();
    for (const RoomDataJson* room : HomeDataConfigManager::Instance().GetAllRoomData()) {
        if (!shop.IsFurnitureShopOpen(room->prefabPath_ID)) continue;
        for (FurnitureShopItem place : shop.GetRoomFurnitureShopItems(room->prefabPath_ID)) {
            if (place.purchase_item != product.id) continue;
            FurnitureSale sale{room->roomID, place.node_id, {}, {}};
            for (ResData& extra : place.bonus)
                sale.extras.emplace_back(ResourceId(extra.id), extra.num.Num());
            return sale.ToDelivery().values;
        }
    }
    return {};
}

const DeliveryRule furniture{
    ruleName,
    {.give = [](const PurchaseItem&, const std::string& text) { FurnitureShop::Deliver(ReadSale(text)); },
     .show = [](const PurchaseItem&, const std::string& text,
                Callback<> seen) { UIFurnitureGetRewardController::Show(ReadSale(text), std::move(seen)); },
     .recognise = FindPlace}};

}  // namespace

Delivery FurnitureSale::ToDelivery() const {
    return {ruleName, Json::Write(SaleText{roomId, nodeId, GoodsText::Write(extras)})};
}

std::string FurnitureSale::Price() const { return PurchaseSubSystem::Instance().GetLocalizePrice(product); }

void FurnitureSale::ShowOn(const SceneObject& card) const {
    if (auto* icon = card.GetAt<Image>("IconGroup/Mask/Icon"))
        icon->sprite = RoomManager::Instance().GetNodeIcon4Chest(roomId, nodeId);
    SceneObject* pattern = card.Find("MiddleGroup/ContentItem");
    if (!pattern) return;
    for (const ItemData& extra : extras) {
        const SceneObject& line = pattern->Clone(pattern->Parent());
        UIUtils::SetImage(line.GetAt<Image>("Icon"), UserData::GetResourceIcon(extra.id));
        if (const SceneObject* text = line.Find("Text"))
            text->Get<LocalizeRichText>()->SetText("×" + ItemData::GetValueTextFormat(extra), true);
    }
    pattern->SetActive(false);
}

bool FurnitureShop::IsOpen() {
    constexpr int winsBefore = 40;
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room || !room->Data().HasFurnitureShop()) return false;
    // What the player lacks comes first.
    return InGameLevelSubSystem::Instance().GetPassedLevelCount() >= winsBefore &&
           !room->GetFurnitureShopItems().front().second;
}

void FurnitureShop::Buy(const FurnitureSale& sale, Callback<> bought) {
    Report(sale, false);
    const auto answer = [bought](bool isPaid, const std::string&) {
        if (isPaid) bought();
    };
    PurchaseSubSystem::Instance().PurchaseItem(sale.product, answer, sale.ToDelivery());
}

void FurnitureShop::Deliver(const FurnitureSale& sale) {
    // Tables that don't know the room any more must not cost the player the rest.
    UserData::Instance().AddRes(sale.extras, BiEventRovanti::ITEM_CHANGE_REASON_FURNITURE_SHOP_BOUGHT,
                                std::to_string(sale.nodeId),
                                std::to_string(RoomManager::Instance().GetRoomResID(sale.roomId)));
    // Other progress may have taken the place of the player's, where this room is still to come: there it
    // waits.
    StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.GetOrAdd(sale.roomId)->Id =
        sale.roomId;
    RoomData room(sale.roomId);
    room.unlockNode(sale.nodeId);
    Report(sale, true);
}

void FurnitureShop::Report(const FurnitureSale& sale, bool isPaid) {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_FURNITURE_SHOP_ITEM_BUY, std::to_string(sale.nodeId),
                           isPaid ? "1" : "0", std::to_string(RoomData(sale.roomId).GetRoomResID()));
}
