#pragma once

#include "core/events/BaseEvent.h"

// The timed events have been made, and their entrances can be shown.
class ActivityOpenEvent : public BaseEvent {
public:
    ActivityOpenEvent() : BaseEvent("ACTIVITY_OPEN") {}
};
