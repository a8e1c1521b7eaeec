#pragma once

#include "scenes/Game.h"

// The player is at the title, where nothing of the home is open. Nobody enters it: the scene of the same name
// does all that the title needs.
class StateLogin : public FSMState<Game> {
public:
    static StateLogin& Instance();

    void Enter(Game& game, std::function<void()> onChangeSuccess) override;
    void Update(Game&, float) override {}
    void Exit(Game&) override {}
};
