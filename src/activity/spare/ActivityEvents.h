#pragma once

#include "core/events/BaseEvent.h"

// The player has used a prop.
class UseItemEvent : public BaseEvent {
public:
    enum class Location { BeforeLevel = 0, LevelContinue = 1, InLevel = 2 };
    explicit UseItemEvent(Location location) : BaseEvent("USE_ITEM"), location(location) {}
    Location location;
};

// The player's rooms have brought him so many coins.
class MapProductionEvent : public BaseEvent {
public:
    explicit MapProductionEvent(int count) : BaseEvent("MAP_PRODUCTION"), count(count) {}
    int count;
};
