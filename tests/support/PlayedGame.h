#pragma once

#include <filesystem>
#include <string>
#include <vector>

// A whole game that is played from its first scene on, without a window, and the folder of its player:
// whoever plays it once more goes on where he was.
class PlayedGame {
public:
    PlayedGame();
    ~PlayedGame();
    PlayedGame(const PlayedGame&) = delete;
    PlayedGame& operator=(const PlayedGame&) = delete;

    // Plays these steps to their end. Whatever is logged as an error on the way fails the test. The options
    // are those of the program.
    void Play(const std::string& steps, const std::vector<std::string>& options = {});
    // The same for a game that may fail: its exit code. What it has written to standard error stays in
    // `said`.
    int Run(const std::string& steps, const std::vector<std::string>& options = {});

    const std::filesystem::path folder;
    std::string said;
};
