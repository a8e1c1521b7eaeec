#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

#include "support/World.h"

class UIWindow;

// The whole game in its first frame, on small scenes of its own. Tables and settings are those of the packed
// game. The player has heard the whole story and learned all lessons, so none of that comes between.
class GameTest : public WorldTest {
protected:
    // Other files take the place of the small scenes, so that those of the packed game are played.
    explicit GameTest(const Files& own = SmallScenes());
    ~GameTest() override;

    // Opens the first scene, and destroys everything.
    static void Begin();
    static void End();

    // Where the player is and what he sees of it: "Loading LoadingScene covered".
    static std::string Place();
    // The places that the player passes in these seconds, one after another.
    static std::string Journey(float seconds);
    static bool IsAtHome() { return Place() == "Home DecorationStart"; }
    // From anywhere, until the main screen has come to rest. A game that has only begun reaches its title
    // first.
    static void ComeHome();
    // The window that is open under this path, or none.
    static UIWindow* Opened(const std::string& path);

private:
    static Files SmallScenes();
    static void KnowEverything();

    const std::filesystem::path data_ =
        std::filesystem::temp_directory_path() / ("game" + std::to_string(getpid()));
};
