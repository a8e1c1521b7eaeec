#pragma once

#include <map>
#include <memory>
#include <vector>

#include "framework/Singleton.h"
#include "tilegame/progression/formats/LevelTable.h"

struct M3LevelLayout;

// The tables of the levels, read once by the loading sequence, and the shapes of their boards, read when they
// are first played.
class M3ConfigManager : public Singleton<M3ConfigManager> {
public:
    void InitConfigs();

    const LevelGlobalJson& GlobalData() const { return global_; }
    // Every level, in the order of the table.
    const std::vector<HomeTileLevelConfig>& Levels() const { return levels_; }
    // None, with an error line, when there is no such level.
    const HomeTileLevelConfig* GetLevelConfig(int levelId) const;
    // None, with an error line, when it is missing or could never be cleared.
    std::shared_ptr<const M3LevelLayout> GetLevelLayout(int layout);

private:
    friend class Singleton<M3ConfigManager>;

    LevelGlobalJson global_;
    std::vector<HomeTileLevelConfig> levels_;
    std::map<int, std::shared_ptr<const M3LevelLayout>> layouts_;
};
