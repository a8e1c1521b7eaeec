#pragma once

#include <filesystem>
#include <string>

// A player and what he leaves on the disk, for as long as a test needs it.
class SavedGame {
public:
    SavedGame();
    ~SavedGame();

    // Starts the game on a day and plays a file of steps to its end, without an error line.
    void PlayOn(const std::string& day, const std::string& steps) const;

private:
    const std::filesystem::path folder_;
};
