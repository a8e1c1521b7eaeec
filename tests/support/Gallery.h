#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/time/Routine.h"

// Takes pictures of the running game, to be looked at: in build/pictures. PICTURE_LANGUAGES=de,ru and
// PICTURE_SIZE=1024x768 give others than English ones in the usual size. Whatever is logged as an error on
// the way fails the test.
class Gallery {
public:
    // Steps that lead a new player to his home, where nobody has anything to tell him any more.
    static constexpr const char* WayHome =
        "tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 5\nwait 240\ntap "
        "UIStory/Root/MaskButton\n"
        "wait 200\n";
    // That way for somebody who has won more, and whom the season's track greets as well.
    static std::string WayHomeAfter(int wins);

    // Plays these steps, then lets the routine walk around and take its pictures: a game for each language.
    static void Visit(const std::string& steps, const std::function<Routine()>& look,
                      const std::vector<std::string>& options = {});
    // What a game has to be started with for its pictures, when somebody else plays it. Its data lie there.
    static std::vector<std::string> Options(const std::filesystem::path& data);
    // Keeps what is on the screen under this name, with the language behind it, and answers the file.
    static std::filesystem::path Take(const std::string& name);
};
