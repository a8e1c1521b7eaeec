#pragma once

#include <optional>
#include <string>

#include "engine/objects/Callback.h"

struct PurchaseItem;

// What a product brings beside its own rewards: days of a card, a place in a room. It travels with the
// payment as text, so the player gets it whenever and wherever that ends, also after a new start.
struct Delivery {
    std::string rule;    // Its name; empty when there is nothing more.
    std::string values;  // What the rule has to know, in its own form.

    std::string ToText() const;
    static Delivery Parse(const std::string& text);
    // For a paid product of which nobody knows any more how it was sold.
    static Delivery Of(const PurchaseItem& product);

    // Whether the player gets anything for his money. To be asked before he pays.
    bool BringsSomething(const PurchaseItem& product) const;
    // Gives it, in one call with everything else that the purchase brings.
    void Give(const PurchaseItem& product) const;
    // Shows the player what he has got by the purchase, all of which is his already. Calls back when he has
    // seen it, or at once when there is nothing to show.
    void Show(const PurchaseItem& product, Callback<> seen) const;
};

// A rule stands in the .cpp of whoever sells by it, in an anonymous namespace:
//
//     const DeliveryRule card{"Card", {.give = AddDays, .show = ShowCard, .recognise = DaysOf}};
class DeliveryRule {
public:
    struct Parts {
        // No wait, no callback and no window in here.
        void (*give)(const PurchaseItem& product, const std::string& values);
        // Without it, the common window shows the product's own rewards.
        void (*show)(const PurchaseItem& product, const std::string& values, Callback<> seen) = nullptr;
        // The values for a product that can't be sold in any other way; none for the others.
        std::optional<std::string> (*recognise)(const PurchaseItem& product) = nullptr;
    };
    // A name given twice ends the program at its start.
    DeliveryRule(const std::string& name, const Parts& parts);
};
