#pragma once

// Everything that the player can own has a number, known to tables, saves and the server. Tables may name
// others: those are counted as well, by their number.
enum class ResourceId : int {
    // Props of a level.
    RESOURCE_ITEM_BACK_ID = 1,
    RESOURCE_ITEM_MATCH_ID = 2,
    RESOURCE_ITEM_REFRESH_ID = 3,
    RESOURCE_ITEM_REVIVE_ID = 4,

    Diamond = 101,
    Coin = 201,
    Energy = 301,
    infinity_energy = 302,  // Levels cost no energy, for so many seconds.

    RemoveAd = 700,
    RemoveAdWithTime = 701,  // For so many seconds.

    RoomNodeInChest = 1001,
    Tile = 1002,
    NodeItemChest = 1003,

    // Currencies of events.
    ThanksGivingCoin = 49901,
    ChristmastBell = 49902,
    ValentineFlower = 49903,
    EasterEgg = 49904,
    NotDefined = 49905,
};

constexpr bool IsProp(ResourceId id) {
    return id >= ResourceId::RESOURCE_ITEM_BACK_ID && id <= ResourceId::RESOURCE_ITEM_REVIVE_ID;
}
