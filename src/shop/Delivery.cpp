#include "shop/Delivery.h"

#include <map>
#include <stdexcept>

#include "shop/PurchaseItem.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/DebugUtil.h"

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
    const std::size_t end = text.find(' ');
    return {text.substr(0, end), end == std::string::npos ? "" : text.substr(end + 1)};
}

Delivery Delivery::Of(const PurchaseItem& product) {
    for (const auto& [name, rule] : Rules())
        if (const auto values = rule.recognise ? rule.recognise(product) : std::nullopt)
            return {name, *values};
    return {};
}

bool Delivery::BringsSomething(const PurchaseItem& product) const {
    return rule.empty() ? !product.rewards.empty() : Find(rule) != nullptr;
}

void Delivery::Give(const PurchaseItem& product) const {
    if (const auto* parts = Find(rule)) return parts->give(product, values);
    if (!rule.empty()) DebugUtil::LogError("{0}: nobody knows how to give \"{1}\"", product.product_id, rule);
}

void Delivery::Show(const PurchaseItem& product, Callback<> seen) const {
    const auto* parts = Find(rule);
    if (parts && parts->show) return parts->show(product, values, std::move(seen));
    if (product.rewards.empty()) return seen();
    UIGetRewardController::ShowGiven(product.rewards, std::move(seen));
}
