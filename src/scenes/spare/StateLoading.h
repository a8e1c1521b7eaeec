#pragma once

#include "scenes/Game.h"

// The game is on its way from one scene to another. It has nothing to do then, and nobody enters this.
class StateLoading : public FSMState<Game> {
public:
    static StateLoading& Instance() {
        static StateLoading instance;
        return instance;
    }
    void Enter(Game&, std::function<void()>) override {}
    void Update(Game&, float) override {}
    void Exit(Game&) override {}
};
