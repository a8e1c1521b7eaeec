#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "support/PackedWorld.h"
#include "support/PlayedGame.h"

// The whole game with its panel, played by a steps file from the moment in which the player agrees.
class DebugGameTest : public testing::Test, protected PlayedGame {
protected:
    int Run(const std::string& steps, const std::vector<std::string>& more = {}) {
        std::vector<std::string> options = {"--debug"};
        options.insert(options.end(), more.begin(), more.end());
        return PlayedGame::Run("tap UI/AgreeButton\n" + steps, options);
    }

    // What the game has written into a file of its folder.
    std::string Read(const std::string& name) const { return ReadWhole(folder / name); }
};
