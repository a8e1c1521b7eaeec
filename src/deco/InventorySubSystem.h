#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// What the player has collected: tile skins, effects, letters, decorations.
class InventorySubSystem : public GlobalSystem<InventorySubSystem> {
public:
    void Init() { Pending("InventorySubSystem::Init"); }
    // The atlas of the tiles that the player has chosen.
    std::string CurTileAtlasName() {
        return Pending("InventorySubSystem::CurTileAtlasName", std::string("TileAtlas"));
    }
};
