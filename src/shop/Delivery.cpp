/*
 * Gives and shows what is sold beside a product's own rewards, by rules that register themselves
 * by name in a shared map. A Delivery keeps just the name and the values, so it can become text
 * and back, and looks its rule up when it is used. Give fills the list that Show presents later.
 */
#include "shop/Delivery.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <stdexcept>

#include "shop/PurchaseItem.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/DebugUtil.h"

// The map is a local static because rules are static objects of several .cpp files, whose order of
// construction isn't fixed; whoever comes first makes it.
static std::map<std::string, DeliveryRule::Parts>& Rules() {
    static std::map<std::string, DeliveryRule::Parts> rules;
    return rules;
}

DeliveryRule::DeliveryRule(const std::string& name, const Parts& parts) {
    if (!Rules().emplace(name, parts).second)
        throw std::logic_error("the delivery rule \"" + name + "\" is registered twice");
}

static const DeliveryRule::Parts* Find(const std::string& name) {
    const auto found = Rules().find(name);
    return found == Rules().end() ? nullptr : &found->second;
}

std::string Delivery::ToText() const { return rule.empty() ? "" : rule + " " + values; }

Delivery Delivery::Parse(const std::string& text) {
    // "Card 30" gives the rule Card and the values 30. Only the first space divides, so values may
    // hold spaces but a name may not; without a space the whole text is the name.
    const std::size_t end = text.find(' ');
    return {text.substr(0, end), end == std::string::npos ? "" : text.substr(end + 1)};
}

Delivery Delivery::Of(const PurchaseItem& product) {
    // The map is sorted, so rules are asked in the order of their names, and the first that
    // answers wins.
    for (const auto& [name, rule] : Rules())
        if (const auto values = rule.recognise ? rule.recognise(product) : std::nullopt)
            return {name, *values};
    return {};
}

bool Delivery::BringsSomething(const PurchaseItem& product) const {
    return rule.empty() ? !product.rewards.empty() : Find(rule) != nullptr;
}

void Delivery::Give(const PurchaseItem& product, const std::string& transaction) {
    given = UserData::Instance().Give(product.rewards, {.reason = BiEventRovanti::ITEM_CHANGE_REASON_IAP,
                                                        .data1 = product.product_id,
                                                        .data2 = transaction,
                                                        .isPaid = true});
    if (rule.empty()) return;
    const auto* parts = Find(rule);
    if (!parts) return DebugUtil::LogError("{0}: nobody knows how to give \"{1}\"", product.product_id, rule);
    try {
        std::ranges::move(parts->give(product, values), std::back_inserter(given));
    } catch (...) {  // The rest must not come twice.
        LogCaught("a delivery");
    }
}

void Delivery::Show(const PurchaseItem& product, Callback<> seen) const {
    const auto* parts = Find(rule);
    // The rule's own window has to call `seen` itself, since nothing follows here.
    if (parts && parts->show) return parts->show(product, *this, std::move(seen));
    if (given.empty()) return seen();
    UIGetRewardController::ShowGiven(given, std::move(seen));
}
