#pragma once

#include "game/start/ModuleManager.h"
#include "util/SceneObjectPoolManager.h"

// The tile game between its levels: the pools of its objects, and modules that tick at most 30 times a
// second.
class GameApp {
public:
    GameApp();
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
