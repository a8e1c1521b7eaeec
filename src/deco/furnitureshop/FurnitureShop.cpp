/*
 * Sells furniture for real money and hands it over when the payment arrives. Buy sends the sale
 * along with the payment as text, under the name of the rule registered here; on delivery the rule
 * reads that text back, lets Deliver give place and extras, and shows the reward window. The text
 * has to hold all that Deliver needs, since the shop that sold the place may no longer be open. A
 * payment without such text can be matched to its place through the product.
 */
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
#include "storage/resources/GoodsText.h"
#include "storage/resources/Reward.h"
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
    // The lists are read only when `brings` is empty, so payments begun under an earlier version
    // still bring their extras.
    const auto extras =
        read.brings.empty() ? GoodsText::Read(read.extras, read.amounts) : GoodsText::Read(read.brings);
    // The store's product stays empty: the text doesn't carry it, and giving doesn't ask for it.
    return {read.room, read.place, extras, {}};
}

// A product that furnishes is sold for one place only.
std::optional<std::string> FindPlace(const PurchaseItem& product) {
    // Goes through the rooms whose shop is open and writes the same text that Buy would have sent,
    // so ReadSale can't tell the two apart. Nothing comes back when no place is sold for this
    // product.
    const auto& shop = IapDataConfigManager::Instance();
    for (const RoomDataJson* room : HomeDataConfigManager::Instance().GetAllRoomData()) {
        if (!shop.IsFurnitureShopOpen(room->prefabPath_ID)) continue;
        for (const FurnitureShopItem& place : shop.GetRoomFurnitureShopItems(room->prefabPath_ID)) {
            if (place.purchase_item != product.id) continue;
            return FurnitureSale{room->roomID, place.node_id, place.bonus, {}}.ToDelivery().values;
        }
    }
    return {};
}

const DeliveryRule furniture{
    ruleName,
    {.give = [](const PurchaseItem&,
                const std::string& text) { return FurnitureShop::Deliver(ReadSale(text)); },
     .show =
         [](const PurchaseItem&, const Delivery& delivery, Callback<> seen) {
             FurnitureSale sale = ReadSale(delivery.values);
             // The window shows what the player really got, which need not be what the text
             // promised.
             sale.extras = delivery.given;
             UIFurnitureGetRewardController::Show(sale, std::move(seen));
         },
     .recognise = FindPlace}};

}  // namespace

Delivery FurnitureSale::ToDelivery() const {
    // ReadSale is the counterpart: a field that is added here must be read there, and the old ones
    // must stay readable for payments under way.
    return {ruleName, Json::Write(SaleText{roomId, nodeId, GoodsText::Write(extras)})};
}

std::string FurnitureSale::Price() const { return PurchaseSubSystem::Instance().GetLocalizePrice(product); }

void FurnitureSale::ShowOn(const SceneObject& card) const {
    UIUtils::ShowPicture(card.GetAt<Image>("IconGroup/Mask/Icon"), PlaceIn(roomId, nodeId));
    SceneObject* pattern = card.Find("MiddleGroup/ContentItem");
    if (!pattern) return;
    // One copy of the pattern for each extra, placed beside it. A second call on the same card
    // would add the lines again, so each card is filled once.
    for (const ResData& extra : extras) {
        const SceneObject& line = pattern->Clone(pattern->Parent());
        UIUtils::ShowPicture(line.GetAt<Image>("Icon"), extra);
        if (const SceneObject* text = line.Find("Text"))
            text->Get<LocalizeRichText>()->SetText(extra.NumString("×"), true);
    }
    // Hidden after the copies are made; a sale without extras shows no line.
    pattern->SetActive(false);
}

bool FurnitureShop::IsOpen() {
    // With 39 levels passed the shop is still shut, with 40 it can open.
    constexpr int winsBefore = 40;
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room || !room->Data().HasFurnitureShop()) return false;
    // What the player lacks comes first.
    return InGameLevelSubSystem::Instance().GetPassedLevelCount() >= winsBefore &&
           !room->GetFurnitureShopItems().front().second;
}

void FurnitureShop::Buy(const FurnitureSale& sale, Callback<> bought) {
    // Told before the store is asked, so purchases that are given up count as wishes too.
    Report(sale, false);
    // Keeps its own copy of the callback, as the answer can come long after Buy has returned. A
    // payment that fails calls nobody.
    const auto answer = [bought](bool isPaid, const std::string&) {
        if (isPaid) bought();
    };
    PurchaseSubSystem::Instance().PurchaseItem(sale.product, answer, sale.ToDelivery());
}

std::vector<ResData> FurnitureShop::Deliver(const FurnitureSale& sale) {
    const UserData::Cause cause{.reason = BiEventRovanti::ITEM_CHANGE_REASON_FURNITURE_SHOP_BOUGHT,
                                .data1 = std::to_string(sale.nodeId),
                                .data2 = std::to_string(RoomManager::Instance().GetRoomResID(sale.roomId)),
                                .isPaid = true};
    // The place is given apart from the extras, so that the answer holds only the extras.
    UserData::Instance().Give({PlaceIn(sale.roomId, sale.nodeId)}, cause);
    const std::vector<ResData> extras = UserData::Instance().Give(sale.extras, cause);
    Report(sale, true);
    return extras;
}

void FurnitureShop::Report(const FurnitureSale& sale, bool isPaid) {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_FURNITURE_SHOP_ITEM_BUY, std::to_string(sale.nodeId),
                           isPaid ? "1" : "0",
                           std::to_string(RoomManager::Instance().GetRoomResID(sale.roomId)));
}
