#pragma once

#include <optional>
#include <string>
#include <vector>

#include "util/DateTime.h"

class StorageActivityOpenData;
struct ActivityControlDataJson;
template <class K, class V>
class StorageDictionary;

// A date in the player's progress; none when it can't be read.
std::optional<DateTime> ReadSavedDate(const std::string& text);

// When an opening ends that the player joins now.
std::string EndOfOpening(const ActivityControlDataJson& row, const DateTime& now);

// The events that are open for a player with so many wins, each with the years of its opening. Whoever has
// joined one stays in it to its end, whatever the schedule says by then.
std::vector<ActivityControlDataJson> EventsToOpen(
    const std::vector<ActivityControlDataJson>& schedule,
    const StorageDictionary<int, StorageActivityOpenData>& joined, const DateTime& now, int wins);
