#pragma once

#include "core/events/BaseEvent.h"

// The player has turned the wheel.
class SpinEvent : public BaseEvent {
public:
    SpinEvent() : BaseEvent("SPIN") {}
};
