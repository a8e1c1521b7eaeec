#pragma once

#include <string>

#include "core/events/BaseEvent.h"

// The player has what he has paid for.
class IAPGetPaidEvent : public BaseEvent {
public:
    explicit IAPGetPaidEvent(std::string productId)
        : BaseEvent("IAP_ITEM_GET_PAID"), ProductID(std::move(productId)) {}

    std::string ProductID;  // Its name in the store.
};
