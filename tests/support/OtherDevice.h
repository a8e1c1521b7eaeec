#pragma once

#include <functional>
#include <string>

#include "storage/StorageTree.h"

// Progress after the player has gone on with it on another device: that leaves a mark of its own.
inline std::string PlayedElsewhere(const std::string& json, const std::string& name) {
    StorageTree tree;
    ReadStorage(json, tree);
    tree.Common.Name.Stamp(name);
    tree.Common.Uploads.Stamp(tree.Common.Uploads.Get() + std::to_string(std::hash<std::string>()(name)) +
                              " ");
    std::string played;
    StorageWriter writer(played, true);
    tree.Write(writer);
    return played;
}
