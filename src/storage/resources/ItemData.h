#pragma once

#include <string>
#include <vector>

#include "storage/resources/ResourceId.h"

// Some amount of a resource, as the server and prices of furniture name it: "101,10". It remembers how much
// the player had when it was made, so that a reward can count up from there.
struct ItemData {
    ItemData(ResourceId id, int count);

    ResourceId id;
    int count;
    int captureCount;

    // The amount as windows show it.
    static std::string GetValueTextFormat(const ItemData& item);
    // A text that is none gives nothing, (0, 0), and an error line.
    static ItemData Parse(const std::string& cfg);
    // Several of them: "101,10;201,500"
    static std::vector<ItemData> ParseList(const std::string& cfg);
};
