#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"

// What the player has collected: tile skins, effects, letters, decorations.
class InventorySubSystem : public GlobalSystem<InventorySubSystem> {
public:
    void Init() { Pending("InventorySubSystem::Init"); }
    // What flashes under his finger; 0 for nothing.
    virtual int CurTileClickEffectID() { return Pending("InventorySubSystem::CurTileClickEffectID", 0); }
    // Whether he still lacks so many tiles of a set; and hands them to him.
    virtual bool CanGiveTileGroup(int tile, int atLeast) {
        return Pending("InventorySubSystem::CanGiveTileGroup", false);
    }
    // How many of so many tiles he still lacks; and a later set of the same kind that takes them when this
    // one is full.
    virtual int GiveTileNumber(int tile, int count) {
        return Pending("InventorySubSystem::GiveTileNumber", count);
    }
    virtual bool CanOtherTileGroupGive(int tile, int& other, int atLeast) {
        return Pending("InventorySubSystem::CanOtherTileGroupGive", false);
    }
    virtual void AddTileByTileGroup(int count, int tile, int chest, BiEventRovanti::ItemChangeReason r) {
        Pending("InventorySubSystem::AddTileByTileGroup");
    }
    // What flashes where three alike vanish; 0 for nothing.
    int CurTileCrashEffectID() { return Pending("InventorySubSystem::CurTileCrashEffectID", 0); }
    // The atlas of the tiles that the player has chosen.
    std::string CurTileAtlasName() {
        return Pending("InventorySubSystem::CurTileAtlasName", std::string("TileAtlas"));
    }
};
