#pragma once

#include "core/events/BaseEvent.h"

// The player has taken the day's gift.
class ClaimDailyBonusEvent : public BaseEvent {
public:
    explicit ClaimDailyBonusEvent(int day) : BaseEvent("CLAIM_DAILY_BONUS"), Day(day) {}

    int Day;  // Of the year.
};
