#pragma once

#include "core/events/BaseEvent.h"
#include "storage/resources/ResourceId.h"

// What the purse tells on the main bus. Each change is told once, with the amount after it.

class CoinChangedEvent : public BaseEvent {
public:
    CoinChangedEvent(int current, int changed, bool disEvent)
        : BaseEvent("COIN_CHANGED"), CurrentNumber(current), ChangedNumber(changed), DisEvent(disEvent) {}

    int CurrentNumber, ChangedNumber;
    bool DisEvent;  // Whether the bar at the top shows it now. None of the game's changes says no.
};

class DiamondChangedEventd : public BaseEvent {
public:
    DiamondChangedEventd(int current, int changed)
        : BaseEvent("DIAMOND_CHANGED"), CurrentNumber(current), ChangedNumber(changed) {}

    int CurrentNumber, ChangedNumber;
};

// Also told, with no change, when unlimited energy begins or ends.
class EnergyChangedEvent : public BaseEvent {
public:
    EnergyChangedEvent(bool isUnlimited, int current, int changed)
        : BaseEvent("ENERGY_CHANGED"),
          IsEnergyUnlimited(isUnlimited),
          CurrentNumber(current),
          ChangedNumber(changed) {}

    bool IsEnergyUnlimited;
    int CurrentNumber, ChangedNumber;
};

// Any resource whose amount was written through UserData.
class ResourceChangedEvent : public BaseEvent {
public:
    ResourceChangedEvent(ResourceId id, int before, int current)
        : BaseEvent("COMMON_RESOURCE_CHANGE"), ID(id), before(before), current(current) {}

    ResourceId ID;
    int before, current;
};
