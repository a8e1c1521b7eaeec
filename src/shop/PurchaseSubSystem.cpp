/*
 * Sells products through the store and turns payments into goods. PurchaseItem checks that a sale
 * makes sense, puts up the waiting notice and sends the delivery along as text. Give reads that
 * text back from the payment, credits the goods and writes the record, and OnPurchased shows them
 * before the buyer's callback runs. Goods that nobody waits for go through ShowLater into a queue,
 * from which ShowRecovered takes one at a time. Restoring is a path of its own: it writes no
 * records, and changes only the freedom from ads.
 */
#include "shop/PurchaseSubSystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/visit/StateInHome.h"
#include "plugins/SDK.h"
#include "scenes/Attention.h"
#include "scenes/SceneFsm.h"
#include "shop/IAPGetPaidEvent.h"
#include "shop/IapDataConfigManager.h"
#include "shop/iap/IAPManager.h"
#include "shop/iap/IAPUtils.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "shop/windows/UIShopPanelController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResourceId.h"
#include "ui/UIInterface.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/formats/FindRow.h"

// Nothing is sold unless the game's own server can say that it was paid.
bool PurchaseSubSystem::HasStore() {
    // PurchaseItem uses the manager without another test once this has said yes, so the pointer
    // has to stay part of the answer.
    return SDK::Instance().iapManager && ConfigurationController::Instance().HasAPIServer();
}

static void SayWhereDiamondsAre(Callback<bool> closed) {
    const auto& texts = LocalizationManager::Instance();
    UIInterface::PopupInfo info;
    info.content = texts.GetLocalizedString("&key.UI_HOME_LACKDIAMONDS_Content");
    info.txtOk = texts.GetLocalizedString("&key.UI_button_ok");
    // Both buttons share one handler: nothing can be bought here, so the caller hears false either
    // way.
    info.onButtonOk = info.onButtonCancel = [closed = std::move(closed)] { closed(false); };
    UIInterface::Instance().ShowMsgBox(info);
}

// A player who lacks diamonds may find an offer that has them before he comes to the shop. Over a level one
// no is enough: he wants to go on playing.
void PurchaseSubSystem::OpenShopPanel(Callback<bool> closed) {
    if (!HasStore()) return SayWhereDiamondsAre(std::move(closed));
    auto& offers = PackGroupSubSystem::Instance();
    offers.TryOpenPackGroup(PackGroupOpenCond::LackOfDiamondAndNeverUnlocked, 0);
    // Tells the second callback when it runs. If it runs inside CheckPopupForLack, there was no
    // offer and the flag is still false, so the shop opens even over a level. If it runs later, an
    // offer was turned down first. The flag is shared because the callback can outlive this
    // function.
    const auto hasOffer = std::make_shared<bool>(false);
    offers.CheckPopupForLack(
        PackGroupPopupType::LackOfDiamond, [closed] { closed(true); },
        [closed, hasOffer] {
            if (*hasOffer && SceneFsm::IsInLevel()) return closed(false);
            auto* shop = UIManager::Instance().OpenWindow<UIShopPanelController>(UINameConst::GameShopPanel);
            // Without a window nobody would ever run `closed`, so it is answered here.
            if (!shop) return closed(false);
            shop->CloseHandler = closed;
        });
    *hasOffer = true;  // Without one the shop is open by now.
}

// ---- Products and prices ----

namespace {

constexpr int once = 1;  // The purchaseType of what is bought for good.

IAPManager* Iap() { return SDK::Instance().iapManager.get(); }

const PurchaseItem* Find(const std::string& product) {
    return FindRow(IapDataConfigManager::Instance().GetAllPurchaseItem(), &PurchaseItem::product_id, product);
}

StorageList<StoragePurchaseRecord>& Records() {
    return StorageManager::Instance().GetStorage<StorageMain>()->IAPData.IAPRecords;
}

// Empty both without a manager and for a product the store doesn't know. The price texts then fall
// back on the dollars of the table.
std::optional<StoreProduct> InStore(const std::string& product) {
    return Iap() ? Iap()->GetProduct(product) : std::nullopt;
}

// A product that isn't in the table costs 0, so its label reads "USD 0.00" rather than failing.
double PriceInUSD(const std::string& product) {
    const PurchaseItem* item = Find(product);
    return item ? item->priceInUSD : 0;
}

void Tell(const char* text) {
    NoticeUIData notice;
    notice.DescString = LocalizationManager::Instance().GetLocalizedString(text);
    CommonUtils::OpenCommonConfirmWindow(notice);
}

}  // namespace

void PurchaseSubSystem::Init() {
    if (!HasStore() || !Iap()) return;
    std::vector<std::string> consumable, nonconsumable, subscriptions;
    // The order is the meaning of purchaseType: 0 is consumable, 1 is bought for good, 2 is a
    // subscription. An item of type 3 would be logged and never announced to the store.
    std::vector<std::string>* const lists[] = {&consumable, &nonconsumable, &subscriptions};
    for (const ::PurchaseItem& item : IapDataConfigManager::Instance().GetAllPurchaseItem()) {
        if (item.purchaseType >= 0 && item.purchaseType < 3)
            lists[item.purchaseType]->push_back(item.product_id);
        else
            DebugUtil::LogError("Unknown purchase type {0} for {1}", item.purchaseType, item.product_id);
    }
    Iap()->Init(std::move(consumable), std::move(nonconsumable), std::move(subscriptions));
}

std::string PurchaseSubSystem::GetLocalizePrice(const std::string& product) {
    const auto known = InStore(product);
    return known ? known->localizedPriceString : fmt::format("USD {:.2f}", PriceInUSD(product));
}

std::string PurchaseSubSystem::GetLocalizedPriceString(const std::string& product, int reverse_discount) {
    // The share of the old price that is still paid. At 20 per cent off, 7.99 is divided by 0.8
    // and becomes 9.99. The discount has to stay below 100, or this is no divisor.
    const double part = (100 - reverse_discount) / 100.0;
    const auto known = InStore(product);
    return known ? IAPUtils::WriteLike(known->localizedPriceString, known->localizedPrice / part)
                 : fmt::format("USD {:.2f}", PriceInUSD(product) / part);
}

bool PurchaseSubSystem::IsSold(const std::string& product) const { return Find(product); }

int PurchaseSubSystem::CentsOf(const std::string& product) const {
    // Rounded, not cut off: 19.99 * 100 comes out a little below 1999 in floating point, and a
    // plain cast would make it 1998.
    return int(std::lround(PriceInUSD(product) * 100));
}

Delivery PurchaseSubSystem::DeliveryOf(const std::string& product) const {
    const ::PurchaseItem* item = Find(product);
    return item ? Delivery::Of(*item) : Delivery();
}

// ---- Buying ----

void PurchaseSubSystem::PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                                     const Delivery& delivery) {
    // The store itself has to know the product, not just the table: without its answer there is
    // nothing to pay for.
    if (!HasStore() || !Iap()->GetProduct(product)) {
        Tell("&key.UI_cannot_connect_to_google_play");
        return callback(false, product);
    }
    // A second tap ends here without a notice, and leaves waiting_ alone because it belongs to the
    // purchase that is running.
    if (Iap()->isPurchaseInProgress()) return callback(false, product);
    const ::PurchaseItem* item = Find(product);
    // Asked before any money moves: a delivery that brings nothing must not be paid for.
    if (!item || !delivery.BringsSomething(*item)) {
        DebugUtil::LogError("{0} would bring nothing: rule \"{1}\"", product, delivery.rule);
        Tell("&key.UI_purchase_failed");
        return callback(false, product);
    }
    // Taken after the last early return, so that none of them has to release it. OnPurchased does
    // so for every outcome it hears of.
    waiting_ = WaitingHold::Take(IAPManager::patience);
    Iap()->PurchaseProduct(
        product,
        [this, callback](bool isPaid, const std::string& id, const Delivery& brought,
                         StoreFailureReason reason) { OnPurchased(isPaid, id, brought, reason, callback); },
        "", delivery.ToText());
}

void PurchaseSubSystem::OnPurchased(bool isPaid, const std::string& product, const Delivery& delivery,
                                    StoreFailureReason reason,
                                    const Callback<bool, const std::string&>& callback) {
    // First of all, so that the notices and windows below don't come up under the waiting notice.
    waiting_.Release();
    // What is shown is the delivery that came back with the payment, not the one that was asked
    // for. The callback waits until the player has seen it. The product is in the table, since
    // PurchaseItem found it there.
    if (isPaid) return delivery.Show(*Find(product), [callback, product] { callback(true, product); });
    const ::PurchaseItem* item = Find(product);
    // The store refuses to sell again what the player owns for good, so it is restored instead.
    // The callback hears true only if this very product is among the restored ones.
    if (reason == StoreFailureReason::DuplicateTransaction && item && item->purchaseType == once)
        return RestorePurchaseItems(true, [callback, product](const std::vector<std::string>& restored) {
            callback(std::ranges::count(restored, product) > 0, product);
        });
    // A payment that is pending, or a product already owned, is no failure: a notice of failure
    // could lead the player to pay again. Cancelling gets no notice at all unless the product
    // counts as owned.
    const bool isUnderWay =
        reason == StoreFailureReason::ExistingPurchasePending || Iap()->IsProductAlreadyOwned(product);
    if (isUnderWay)
        Tell("&key.UI_purchase_under_way");
    else if (reason != StoreFailureReason::UserCancelled)
        Tell("&key.UI_purchase_failed");
    callback(false, product);
}

Delivery PurchaseSubSystem::Give(const UnfulfilledPayment& payment) {
    StorageManager::Instance().NotePlay();
    // The product has to be in the table, which IsSold can tell beforehand.
    const ::PurchaseItem& item = *Find(payment.ProductId);
    Delivery delivery = Delivery::Parse(payment.UserData);
    delivery.Give(item, payment.TransactionId);
    // Written after the goods are given. From here on HasRecord knows the transaction.
    const auto record = Records().Add();
    record->ProductID = payment.ProductId;
    record->Time = CommonUtils::GetTimeStamp();
    record->TransactionID = payment.TransactionId;
    StorageManager::Instance().SyncForceRemote = true;
    // Comes after the record, so that a listener who asks HasBoughtProduct already gets a yes.
    EventDispatcher::Instance().DispatchEvent(std::make_shared<IAPGetPaidEvent>(payment.ProductId));
    // This is the object that did the giving, and showing depends on that: the piggy bank, for
    // one, reads the amount from its `given`.
    return delivery;
}

// ---- What comes later ----

void PurchaseSubSystem::CheckUnfulfilledPayments() {
    if (!Iap()) return;
    Iap()->CheckUnfulfilledPayments();
    RestoreFreedomFromAds();
}

bool PurchaseSubSystem::ShowRecovered(Callback<> seen) {
    if (unseen_.empty()) return false;
    // A copy, because pop_front destroys the entry. It leaves the queue before it is shown, so it
    // can't be shown twice.
    const Gain gain = unseen_.front();
    unseen_.pop_front();
    const ::PurchaseItem* item = Find(gain.product);
    if (item) gain.delivery.Show(*item, std::move(seen));
    // False also for a product that has left the table: its entry is dropped and `seen` doesn't
    // run, so the caller has to go on by itself.
    return item;
}

// At home the player sees it as soon as he is free, elsewhere when he comes back.
void PurchaseSubSystem::ShowLater(const std::string& product, const Delivery& delivery) {
    // Queued before the check, so that a check that asks ShowRecovered at once finds it.
    unseen_.push_back({product, delivery});
    StateInHome::Instance().ExternalCheck();
}

// ---- Restoring ----

bool PurchaseSubSystem::CanRestorePurchase() {
    const auto& items = IapDataConfigManager::Instance().GetAllPurchaseItem();
    return HasStore() && std::ranges::any_of(items, [](const auto& item) { return item.purchaseType != 0; });
}

void PurchaseSubSystem::RestorePurchaseItems(bool isAsked,
                                             Callback<const std::vector<std::string>&> restored) {
    // A store that isn't ready answers with an empty list, and no notice is shown even if the
    // player asked.
    if (!Iap() || !Iap()->IsInitialized()) return restored({});
    if (isAsked) waiting_ = WaitingHold::Take();
    Iap()->RestorePurchases([=, this](const std::vector<std::string>& products, bool isComplete) {
        // Our own state is brought up to date before the caller hears of it.
        OnRestored(products, isComplete, isAsked);
        restored(products);
    });
}

// On a new device nobody should have to look for what he has paid for.
void PurchaseSubSystem::RestoreFreedomFromAds() {
    const auto& items = IapDataConfigManager::Instance().GetAllPurchaseItem();
    const bool isHeld = std::ranges::any_of(items, [this](const auto& item) {
        return item.ContainsReward(int(ResourceId::RemoveAd)) && HoldsForGood(item);
    });
    // Once the flag is stored, later checks no longer trouble the store.
    if (isHeld && !StorageManager::Instance().GetStorage<StorageMain>()->RemoveAd)
        RestorePurchaseItems(false);
}

void PurchaseSubSystem::OnRestored(const std::vector<std::string>& products, bool isComplete, bool isAsked) {
    if (isAsked) waiting_.Release();
    DebugUtil::Log("RestorePurchases count {0}", products.size());
    for (const std::string& product : products) {
        DebugUtil::Log("Restored {0}", product);
        const ::PurchaseItem* item = IapDataConfigManager::Instance().GetPurchaseItem(product);
        // Other products change nothing here; they only appear in the list the caller gets.
        if (!item || !item->ContainsReward(int(ResourceId::RemoveAd))) continue;
        // Set before RefreshUI, so that the main screen is drawn with the ads already gone.
        StorageManager::Instance().GetStorage<StorageMain>()->RemoveAd = true;
        PackGroupSubSystem::Instance().RemoveAdItemRestored(product);
        UIMainGroupController::RefreshUI();
    }
    const auto tellOfThem = [] {
        Tell("&key.UI_store_common_restore_purchase_notice");
        return true;
    };
    // An empty answer means two things: a complete one says there is nothing to restore, an
    // incomplete one that the store couldn't be reached. News that nobody asked for is left to
    // Attention instead of popping up at once.
    if (products.empty() && isAsked)
        Tell(isComplete ? "&key.UI_store_common_restore_purchase_notice1"
                        : "&key.UI_cannot_connect_to_google_play");
    else if (isAsked)
        tellOfThem();
    else if (!products.empty())
        Attention::Note("restored", tellOfThem);
}

// ---- What the player has bought ----

bool PurchaseSubSystem::HasBoughtProduct(const std::string& product) const {
    // Looks at payments recorded here. A restored product has no record, so this can say no where
    // HoldsForGood says yes.
    for (const auto& record : Records())
        if (record->ProductID == product) return true;
    return false;
}

bool PurchaseSubSystem::HoldsForGood(const ::PurchaseItem& item) const {
    return item.purchaseType == once && Iap() && Iap()->HasOwnedProduct(item.product_id);
}

bool PurchaseSubSystem::IsPlayerPaid() const { return Records().Count() > 0; }

// Records of older games name no transaction.
bool PurchaseSubSystem::HasRecord(const std::string& transaction) const {
    // An empty name would match every one of those old records, and a new payment would seem to be
    // delivered already.
    return !transaction.empty() && bool(Records().Find([&](const StoragePurchaseRecord& record) {
        return record.TransactionID == transaction;
    }));
}
