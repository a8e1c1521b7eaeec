#pragma once

#include <string>
#include <vector>

#include "activity/ActivityType.h"
#include "storage/resources/ResourceId.h"

// What an event with a room brings to the player, and how its gift shop shows it.
struct EventGoods {
    ActivityType event;
    ResourceId currency;     // Playing brings it as long as the event runs.
    const char* giftWindow;  // "UIEaster"
    // What a card there can show, and the label that says how much of it.
    struct Label {
        ResourceId goods;
        std::string path;
    };
    std::vector<Label> labels;

    static const EventGoods& Of(ActivityType event);
    // A card with one of the three offers, from 0 on.
    static std::string Card(int place) { return "Root/MiddleGroup/Item" + std::to_string(place + 1); }
};
