#pragma once

#include <map>
#include <string>
#include <vector>

#include "support/Game.h"
#include "tilegame/board/M3GameManager.h"

// Levels in their real scene, played with fingers.
class LevelTest : public GameTest {
protected:
    LevelTest();
    ~LevelTest() override;

    static M3GameManager& Board() { return *M3GameManager::Instance(); }
    static bool IsPlaying() { return M3GameManager::Instance() && Board().IsPlaying(); }
    // Whether it is played, and nothing keeps it still.
    static bool CanPlay();
    static void Resize(int width, int height);

    // Adds rows of JSON to the table that the game has read.
    static void AddLevels(const std::string& rows, const std::string& groups = {});
    // Adds them to any of its sections.
    static void AddRows(const std::map<std::string, std::string>& rowsOfSections);
    // A row with the board of level 10001, and with more columns.
    static std::string LikeTheFirst(int id, const std::string& more);
    // The player can't pay for a second chance, so none is offered. His levels cost nothing.
    static void BePoor();
    static void Enter(int level);
    static void Tell(const char* key);

    static void Tap(Vec2 place);
    // As soon as the tile can be tapped; false when that never comes.
    static bool Tap(int id);
    // An open tile whose kind isn't in the row yet, as long as there is one.
    static int WorstTile();
    // Taps three open tiles of a kind; false when there are none.
    static bool TapThreeAlike();
    // Puts a finger on a button of a window, once that lies still; false when he can't get there.
    static bool Press(const char* window, const char* button);
    // The taps that are known to win the level.
    static std::vector<int> Taps(int level);
    static bool Win(int level);
};
