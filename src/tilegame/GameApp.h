#pragma once

#include <memory>

#include "tilegame/ModuleManager.h"
#include "tilegame/pools/SceneObjectPoolManager.h"

// The tile game between its levels: the pools of its objects, and modules that tick at most 30 times a
// second.
class GameApp {
public:
    // The one that plays; none before the first pass of the loading sequence has made it.
    static std::unique_ptr<GameApp> Current;

    // The pools hang below this object, which no scene change touches.
    explicit GameApp(SceneObject* poolRoot) : m_SceneObjectPoolManager_(poolRoot) {}
    void Init();
    // Gathers frames until a tick is due.
    void Update(float elapsed);
    // Gives a new player the props that he begins with, and saves them.
    void InitStorage();

    SceneObjectPoolManager& ObjectPoolMgr() { return m_SceneObjectPoolManager_; }

    // ---- Spare: the game does without these ----

    ModuleManager& ModuleMgr() { return m_ModuleManager_; }

private:
    SceneObjectPoolManager m_SceneObjectPoolManager_;
    ModuleManager m_ModuleManager_;
    float m_Elapsed_ = 0;
};
