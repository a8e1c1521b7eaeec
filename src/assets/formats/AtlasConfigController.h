#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// Where the two forms of an atlas lie: the full one, and one with half the pixels for weak devices.
struct AtlasPathNode {
    std::string AtlasName, HdPath, SdPath;
    FIELDS(AtlasPathNode, AtlasName, HdPath, SdPath)
};

// All atlases that lie in bundles, by name.
struct AtlasConfigController {
    static constexpr const char* AssetConfigPath = "Settings/AtlasConfigController";

    std::vector<AtlasPathNode> AtlasPathNodeList;
    FIELDS(AtlasConfigController, AtlasPathNodeList)

    // Read from the built-in resources at first use.
    static const AtlasConfigController& Instance();
    static void Forget();
    // The atlases of a room lie where those of all rooms do, also when it is newer than the program.
    static void AddRoom(int resId);

    // The atlas of this name, or none; folders in front of the name don't count.
    const AtlasPathNode* GetAtlasPath(std::string_view atlasName) const;
};
