#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// The player's way through the levels: which one comes next, and how hard it is for him.
class InGameLevelSubSystem : public GlobalSystem<InGameLevelSubSystem> {
public:
    void Init();

    // The next level of the main stream. After the last one the first comes again.
    int GetCurLevelID() const;
    // Which one that is, counted from the player's first.
    int GetCurLevelCount() const { return GetPassedLevelCount() + 1; }
    int GetPassedLevelCount() const;
    bool ReachMaxLimit() { return Pending("InGameLevelSubSystem::ReachMaxLimit", false); }
    int GetMaxLimitLevel() { return Pending("InGameLevelSubSystem::GetMaxLimitLevel", 0); }
    // How many kinds of tiles the level gets: fewer for those who keep losing it.
    int AdjustLevelDiffculty(int levelId) const;

    // ---- What happens in a level ----
    void BeginPlayLevel(int levelId) { Pending("InGameLevelSubSystem::BeginPlayLevel"); }
    void TileCrash() { Pending("InGameLevelSubSystem::TileCrash"); }
    void PlayerFail() {
        Pending("InGameLevelSubSystem::PlayerFail");
    }  // The row is full, a revive may follow.
    // A win that counts from now on, however the game ends.
    void LevelComplete(int levelId);
    void LevelFail(int levelId) { Pending("InGameLevelSubSystem::LevelFail"); }
};
