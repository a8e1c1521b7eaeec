#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "storage/resources/ResData.h"

struct PurchaseItem;

// What a product brings beside its own rewards: days of a card, a place in a room. It travels with the
// payment as text, so the player gets it whenever and wherever that ends, also after a new start.
struct Delivery {
    std::string rule;              // Its name; empty when there is nothing more.
    std::string values;            // What the rule has to know, in its own form.
    std::vector<ResData> given{};  // What has come of the purchase, once it is the player's.

    std::string ToText() const;
    static Delivery Parse(const std::string& text);
    // For a paid product of which nobody knows any more how it was sold.
    static Delivery Of(const PurchaseItem& product);

    // Whether the player gets anything for his money. To be asked before he pays.
    bool BringsSomething(const PurchaseItem& product) const;
    // Gives all that the purchase brings, the product's own rewards as well.
    void Give(const PurchaseItem& product, const std::string& transaction = {});
    // Shows the player what has come of it. Calls back when he has seen it, or at once when there is nothing
    // to show.
    void Show(const PurchaseItem& product, Callback<> seen) const;
};

// A rule stands in the .cpp of whoever sells by it, in an anonymous namespace:
//
//     const DeliveryRule card{"Card", {.give = AddDays, .show = ShowCard, .recognise = DaysOf}};
class DeliveryRule {
public:
    struct Parts {
        // Answers what UserData::Give has answered. No wait, no callback and no window in here.
        std::vector<ResData> (*give)(const PurchaseItem& product, const std::string& values);
        // Without it, the common window shows all that was given.
        void (*show)(const PurchaseItem& product, const Delivery& delivery, Callback<> seen) = nullptr;
        // The values for a product that can't be sold in any other way; none for the others.
        std::optional<std::string> (*recognise)(const PurchaseItem& product) = nullptr;
    };
    // A name given twice ends the program at its start.
    DeliveryRule(const std::string& name, const Parts& parts);
};
