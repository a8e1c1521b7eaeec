#pragma once

#include <string>
#include <vector>

#include "config/tables/formats/PackName.h"

// When an event of a season is open, by the player's own clock.
struct ActivityControlDataJson {
    int activity = 0;                 // An ActivityType.
    std::string open_time, end_time;  // "6-21" returns every year, "easter-14" a fortnight before the feast.
    int open_level = 0;               // The event is for those who have won so many levels.
    PackName<"event"> res_name;       // The folder of its windows and pictures, below "Activity".
    int last_time = 0;                // With last_type 1 each player has so many days for himself,
    int last_type = 0;                // from the day on which he joins it.
    FIELDS(ActivityControlDataJson, activity, open_time, end_time, open_level, res_name, last_time, last_type)
};
