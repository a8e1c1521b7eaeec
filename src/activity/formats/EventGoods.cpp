/*
 * Keeps a fixed table of what an event gives and how its gift shop shows it, and finds the row for
 * one event. The table lives inside the lookup, is built at the first call and never changes, so
 * callers share one copy by reference. An event that isn't listed ends in an exception, not in an
 * empty row.
 */
#include "activity/formats/EventGoods.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

using enum ResourceId;

const EventGoods& EventGoods::Of(ActivityType event) {
    // Static, so the returned reference stays good after the call. Two goods may share one label
    // path, as RESOURCE_ITEM_REFRESH_ID and infinity_energy do for Easter2022.
    static const EventGoods all[] = {{ActivityType::ThanksGiving2021,
                                      ThanksGivingCoin,
                                      "UIThanksGivingGift",
                                      {{ThanksGivingCoin, "RewardGroup/ThanksGivingItem/Text"},
                                       {RESOURCE_ITEM_MATCH_ID, "RewardGroup/PropsItem/Text"},
                                       {Diamond, "RewardGroup/DiamondItem/Text"}}},
                                     {ActivityType::Christmas2021,
                                      ChristmastBell,
                                      "UIChristmasGift",
                                      {{ChristmastBell, "RewardGroup/ChristmasItem/Text"},
                                       {RESOURCE_ITEM_MATCH_ID, "RewardGroup/PropsItem/Text"}}},
                                     {ActivityType::Valentine2022,
                                      ValentineFlower,
                                      "UIValentineDayGift",
                                      {{ValentineFlower, "RewardGroup/ChristmasItem/Text"},
                                       {RESOURCE_ITEM_MATCH_ID, "RewardGroup/PropsItem/Text"},
                                       {RESOURCE_ITEM_REVIVE_ID, "RewardGroup/DiamondItem/Text"}}},
                                     {ActivityType::Easter2022,
                                      EasterEgg,
                                      "UIEaster",
                                      {{EasterEgg, "Iocn/Text"},
                                       {RESOURCE_ITEM_REFRESH_ID, "RewardGroup/Item1/Text"},
                                       {infinity_energy, "RewardGroup/Item1/Text"},
                                       {RESOURCE_ITEM_REVIVE_ID, "RewardGroup/Item2/Text"}}}};
    const auto found = std::ranges::find(all, event, &EventGoods::event);
    // The search answers the end when no row matches; without this check the return would read
    // past the table.
    if (found == std::end(all))
        throw std::out_of_range("event " + std::to_string(int(event)) + " has no goods");
    return *found;
}
