#pragma once

#include <memory>

#include "engine/objects/Component.h"
#include "scenes/Game.h"

// The root component of the first scene that makes the game and hands the engine's calls on to it.
class Main : public Component {
public:
    // The game; only before the start and after the end is there none, and asking an error.
    static class Game& Game();

    void Created() override;
    void Started() override;
    void Frame() override;
    void PauseChanged(bool paused) override;
    void Destroyed() override;

protected:
    virtual std::unique_ptr<class Game> CreateGame() = 0;

private:
    inline static std::unique_ptr<class Game> game_;
};
