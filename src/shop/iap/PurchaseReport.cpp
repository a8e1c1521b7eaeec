/*
 * Reports purchases in two ways. Send packs one step of a purchase into an event for BIManager.
 * TellOthers announces a sale: it writes it as JSON once, hands the same text to the adjust and
 * firebase plugins where they exist, then turns to the social network and BIManager's third-party
 * tracking.
 */
#include "shop/iap/PurchaseReport.h"

#include "engine/data/Json.h"
#include "network/BIManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/IAPStore.h"
#include "plugins/SDK.h"
#include "plugins/SocialNetwork.h"
#include "protocol/bi.pb.h"
#include "protocol/payment.pb.h"

namespace {

// As the services outside read it.
struct Sale {
    // TellOthers fills the members by position. Three are strings, so a changed order would still
    // compile and mix them up.
    float price = 0;
    std::string currency, transactionId;
    bool isTest = false;
    std::string productId;
    FIELDS(Sale, price, currency, transactionId, isTest, productId)
};

}  // namespace

void PurchaseReport::Send(int step, const Step& details) {
    using QuorraKit::Network::API::Protocol::BiEventCommon;
    BiEventCommon event;
    auto& detail = *event.mutable_iap_detail();
    detail.set_iap_step(BiEventCommon::IapStep(step));
    detail.set_product_id(details.product);
    detail.set_payment_id(details.payment);
    detail.set_data(details.data);
    detail.set_transaction_id(details.transaction);
    BIManager::Instance().SendEvent(event);
}

void PurchaseReport::TellOthers(const StoreProduct& product,
                                const QuorraKit::Network::API::Protocol::Payment& payment) {
    auto& services = SDK::Instance();
    const std::string sale = Json::Write(Sale{float(product.localizedPrice), product.isoCurrencyCode,
                                              payment.transaction_id(), payment.is_test(), product.id});
    if (services.adjustPlugin) services.adjustPlugin->TrackEvent("purchase", 0, sale);
    if (services.firebasePlugin) services.firebasePlugin->TrackEvent("purchase", 0, sale);
    // LogPurchase gets no test flag, unlike the JSON above, so test payments are held back here.
    if (services.socialNetwork && services.socialNetwork->IsInitialized() && !payment.is_test())
        services.socialNetwork->LogPurchase(
            product.localizedPrice, product.isoCurrencyCode,
            {{"transactionId", payment.transaction_id()}, {"productId", product.id}});
    BIManager::Instance().onThirdPartyTracking(product.id);
}
