#pragma once

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <string>

#include "storage/StorageTree.h"

// Progress after the player has gone on with it on another device. When he has done something there, and so
// got another name, that leaves a mark of its own; an older game leaves none, and forgets that deeds are
// counted.
inline std::string PlayedElsewhere(const std::string& json, const std::string& name, bool isOlder = false) {
    StorageTree tree;
    ReadStorage(json, tree);
    StorageCommon& common = tree.Common;
    common.DeviceId.Stamp("another one");
    const bool hasPlayed = common.Name != name;
    common.Name.Stamp(name);
    if (isOlder) {
        common.Deeds.Stamp(-1);
    } else if (hasPlayed) {
        // It goes on from the last mark, where an older game has forgotten the count.
        const std::string marks = common.Uploads;
        const auto last = marks.rfind(':');
        const int marked = last == marks.npos ? 0 : std::atoi(marks.c_str() + last + 1);
        common.Deeds.Stamp(std::max<int>(common.Deeds, marked) + 1);
        common.Uploads.Stamp(common.Uploads.Get() + std::to_string(std::hash<std::string>()(name)) + ":" +
                             std::to_string(common.Deeds) + " ");
    }
    std::string played;
    StorageWriter writer(played, true);
    tree.Write(writer);
    return played;
}
