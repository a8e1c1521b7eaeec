#pragma once

#include <optional>
#include <vector>

#include "activity/ActivityType.h"

class Activity;

// What could be played next.
struct LevelOffer {
    int mainLevel = 0;             // The next one of the main stream.
    std::optional<int> loopLevel;  // Once all levels are passed, the player goes round in some of them.
    bool eventsUseMainLevel = false;
    std::vector<Activity*> events;  // Those that are open, in their order.
};

// What will be played, and the event that brings its own level.
struct NextLevel {
    int id = 0;
    ActivityType event = ActivityType::ActivityNone;
};

// `withEvents`: whether an event may put its own level in place.
NextLevel ChooseNextLevel(const LevelOffer& offer, bool withEvents);
