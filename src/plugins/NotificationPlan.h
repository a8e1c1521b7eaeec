#pragma once

#include <cstdint>
#include <string>
#include <vector>

class RandomSource;
struct GlobalDataJson;
struct NotificationConfig;

// When the game calls the player back, and with which words.
struct PlannedNotice {
    std::int64_t when = 0;    // Milliseconds since 1970, UTC.
    std::string title, text;  // Their keys.
    bool operator==(const PlannedNotice&) const = default;
};

// The whole plan for a player who leaves at this moment, and whose energy will be full after so many
// milliseconds. Only what lies ahead is in it. The reminders after some days say other things each time.
std::vector<PlannedNotice> PlanNotices(std::int64_t now, std::int64_t untilEnergyIsFull,
                                       const std::vector<NotificationConfig>& rows,
                                       const GlobalDataJson& config, RandomSource& chance);
