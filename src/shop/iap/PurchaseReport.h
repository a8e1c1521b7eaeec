#pragma once

#include <string>

struct StoreProduct;
namespace QuorraKit::Network::API::Protocol {
class Payment;
}

// What analytics hears of purchases.
namespace PurchaseReport {

struct Step {
    std::string product, payment, data, transaction;
};
// `step` is one of the IapSteps.
void Send(int step, const Step& details);

// Tells those outside who count sales of one.
void TellOthers(const StoreProduct& product, const QuorraKit::Network::API::Protocol::Payment& payment);

}  // namespace PurchaseReport
