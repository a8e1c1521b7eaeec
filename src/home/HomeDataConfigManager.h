#pragma once

#include <map>
#include <string>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"
#include "home/formats/HomeTable.h"
#include "tilegame/progression/LevelChestData.h"

// The tables behind the home: rooms, furniture, prices, and what goes from there into the levels: chests,
// faces of the tiles, their effects. Lookups that name something unknown leave an error line and give none.
// Pointers to rows are good until the tables are read again.
class HomeDataConfigManager : public Singleton<HomeDataConfigManager> {
public:
    void InitConfigs();

    // None for 0, without an error.
    const LevelChestData* GetLevelChest(int id) const;
    // The row of the player's first level, second level ...; none where no chest can be won.
    const LevelCount2ChestJson* GetLevelCount2Chest(int levelCount) const;
    const SkinDataJson* GetSkin(int id) const;
    const TileDataJson* GetTileGroupData(int id) const;
    const TileDataJson* GetDefaultTileGroup() const;
    const TileEffectDataJson* GetTileEffectData(int id) const;

    bool IsHomeSpriteAtlas(const std::string& atlasName) {
        return Pending("HomeDataConfigManager::IsHomeSpriteAtlas", false);
    }
    // Whether an atlas holds faces of tiles.
    bool IsTileSpriteAtlas(const std::string& atlasName) const;

private:
    friend class Singleton<HomeDataConfigManager>;

    std::map<int, LevelChestData> chests_;
    std::map<int, LevelCount2ChestJson> countChests_;
    std::map<int, TileDataJson> tiles_;
    std::map<int, SkinDataJson> skins_;
    std::map<int, TileEffectDataJson> tileEffects_;
};
