#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The tables behind the home: rooms, furniture, prices, tile skins.
class HomeDataConfigManager : public Singleton<HomeDataConfigManager> {
public:
    void InitConfigs() { Pending("HomeDataConfigManager::InitConfigs"); }
    bool IsHomeSpriteAtlas(const std::string& atlasName) { return Pending("HomeDataConfigManager::IsHomeSpriteAtlas", false); }
    bool IsTileSpriteAtlas(const std::string& atlasName) { return Pending("HomeDataConfigManager::IsTileSpriteAtlas", false); }

private:
    friend class Singleton<HomeDataConfigManager>;
};
