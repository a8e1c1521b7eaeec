/*
 * Plays one level and works debug options on it one after another, comparing the tiles left on the
 * board with those first dealt. An option is looked up by name and used at once, but the game may
 * need some frames to follow, so the test waits with Comes before it looks. The steps build on
 * each other in one session, and the first deal stays the measure up to the failed and the won
 * game.
 */
#include <gmock/gmock.h>

#include <map>

#include "debug/options/DebugOptions.h"
#include "engine/system/Program.h"
#include "support/Levels.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Whoever makes a level plays it with the buttons of the panel.
class LevelOptionsTest : public LevelTest {
protected:
    static void Use(const char* option, const std::string& value = {}) {
        DebugOptions::Find(option)->Use(value);
    }
    // Keyed by id, so comparing two of these maps doesn't depend on the order of LeftItems, and a
    // missing tile shows as well as a changed kind.
    static std::map<int, int> Faces() {
        std::map<int, int> faces;
        for (const M3Item* tile : Board().Board().LeftItems()) faces[tile->id] = tile->kind;
        return faces;
    }
    // Read the old number before using the option. A reopened level can hold the very same tiles,
    // so the tiles can't tell that it has begun again.
    static bool BeginsAnew(int board) {
        return Comes([=] { return CanPlay() && Board().Board().Number() != board; });
    }
};

TEST_F(LevelOptionsTest, TheyTakeBackMixAndDealTheSameAgain) {
    Enter(10005);
    ASSERT_TRUE(Comes(CanPlay));
    const auto& board = Board().Board();
    const auto dealt = Faces();
    ASSERT_TRUE(Tap(WorstTile()));
    ASSERT_TRUE(Comes([&] { return board.Banner().SeatedTiles().size() == 1; }));
    Use("GameBack");
    EXPECT_TRUE(Comes([&] { return !board.Banner().HasTiles() && board.Banner().IsAtRest(); }));
    EXPECT_EQ(Faces(), dealt);

    Use("ShuffleDirectly");
    Play(2);
    EXPECT_NE(Faces(), dealt);
    int number = board.Number();
    Use("ReopenSame");
    ASSERT_TRUE(BeginsAnew(number));
    EXPECT_EQ(Faces(), dealt);

    Use("BlockCount", "4");
    EXPECT_THROW(Use("AddBannerBlock3"), UsageError);
    Use("BlockCount", "3");
    number = board.Number();
    Use("AddBannerBlock3");
    ASSERT_TRUE(BeginsAnew(number));
    ASSERT_EQ(board.Banner().Items().size(), 1u);
    EXPECT_EQ(board.Banner().Items()[0]->type, TileItemType::BannerBlocker);
    EXPECT_EQ(Faces(), dealt);

    Use("GameFail");
    const auto isOffered = [] {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIResurrect);
    };
    ASSERT_TRUE(Comes(isOffered));
    number = board.Number();
    Use("ReopenSame");
    ASSERT_TRUE(BeginsAnew(number));
    EXPECT_FALSE(isOffered());
    Use("GameVictory");
    EXPECT_TRUE(
        Comes([] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameSuccess); }));
}

}  // namespace
