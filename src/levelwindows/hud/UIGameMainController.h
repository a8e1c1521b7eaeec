#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Geometry.h"
#include "engine/system/Pending.h"

class InGameBalloon;
class SceneObject;

// The display around the board: how far the player is, his clock, his props, and what flies there. Places are
// pixels of the screen.
class UIGameMainController {
public:
    // None while it isn't open.
    static UIGameMainController* Instance() { return Pending("UIGameMainController", nullptr); }

    // ---- The clock calls: once, and then it hurries to the end ----
    void ShowFastCrashTip1() {}
    void ShowFastCrashTip2() {}
    void StopTip2Sound() {}
    // Where a clock that brings more time flies to.
    SceneObject* GetClockJumpTarget() const { return nullptr; }

    // ---- How far the player is ----
    void Phase2() {}  // The second board of a level.
    void RefreshMatchTarget() {}

    // ---- Effects: of quick triples, and where three vanish ----
    void ShowComboEffect(Vec2 place, const std::string& effect, bool isAtTiles) {}
    void ShowMergeEffect(Vec2 place, const std::string& effect) {}

    // ---- Rewards of a treasure box ----
    void ResetAllTreasures(const std::vector<int>& resources) {}
    // Something flies from this place to its counter, which then shows the new total.
    void TreasureGot(int resource, float total, Vec2 from, std::function<void()> arrived) {}

    // ---- Props and balloons ----
    void HintItem(int propId) {}
    // The player has got some: shows it on the prop's button.
    void PlayAddEffect(int propId) {}
    void GenBalloon(InGameBalloon& balloon) {}
    void BalloonReset() {}
};
