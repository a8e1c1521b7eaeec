#pragma once

#include <unistd.h>

#include <filesystem>
#include <functional>
#include <string>

#include "support/World.h"

// The whole game in its first frame, on small scenes of its own. Tables and settings are those of the packed
// game. The player has heard the whole story and learned all lessons, so none of that comes between.
class GameTest : public WorldTest {
protected:
    GameTest();
    ~GameTest() override;

    // Opens the first scene, and destroys everything.
    static void Begin();
    static void End();

    // Frames of a sixtieth of a second.
    static void Play(float seconds);
    // Plays on until it holds; false when it doesn't in ten seconds.
    static bool Comes(const std::function<bool()>& moment);
    // Where the player is and what he sees of it: "Loading LoadingScene covered".
    static std::string Place();
    // The places that the player passes in these seconds, one after another.
    static std::string Journey(float seconds);

private:
    static void KnowEverything();

    const std::filesystem::path data_ =
        std::filesystem::temp_directory_path() / ("game" + std::to_string(getpid()));
};
