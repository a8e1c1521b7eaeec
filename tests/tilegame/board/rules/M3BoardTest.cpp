/*
 * Checks the rules of the board without any drawing: which tiles are covered, how faces are dealt,
 * where a tapped tile sits in the row, when three vanish, when the row is full and when the board
 * is won. The fixture stands in as the stage, so a tile that was tapped stays in the air until the
 * case reports that it has left, landed or returned. Many cases rest on this gap between a tap and
 * its landing. What the board reports in return is collected in the fixture's hits, vanishing,
 * wins and fullRows.
 */
#include "tilegame/board/rules/M3BoardTest.h"

#include <gmock/gmock.h>

#include <deque>
#include <map>

#include "util/formats/RandomSource.h"

using testing::ElementsAre;

namespace {

// Draws what it was told, then one after the other, and keeps the ends that it was asked for.
class ScriptedSource : public RandomSource {
public:
    explicit ScriptedSource(std::deque<int> draws) : draws_(std::move(draws)) {}
    int Draw(int end) override {
        ends.push_back(end);
        // The draw has already been added to ends, so the second draw of all gives 2 % end, the
        // third 3 % end. The result stays below end, which must not be 0.
        if (draws_.empty()) return int(ends.size()) % end;
        const int draw = draws_.front();
        draws_.pop_front();
        return draw;
    }
    std::vector<int> ends;

private:
    std::deque<int> draws_;
};

}  // namespace

TEST_F(M3BoardTest, TilesCoverWhatTheirCellsTouch) {
    struct {
        int lower, upper;
        bool covered;
    } cases[] = {
        {0, 0, true},   {0, 90, true}, {0, 100, false},
        {0, -90, true}, {8, 99, true}, {0, 99, false},  // Less than a tile apart, the cells decide.
    };
    for (const auto& [lower, upper, covered] : cases)
        for (bool upright : {false, true}) {
            SCOPED_TRACE(testing::Message() << lower << " below " << upper << (upright ? ", upright" : ""));
            // The same distance is tried once along the first axis and once along the second, as
            // the rule must hold for both.
            const auto at = [&](int way) { return upright ? std::vector{0, way} : std::vector{way, 0}; };
            Build({{{at(lower)}}, {{at(upper)}}});
            EXPECT_EQ(Tile(0).CanSelect(), !covered);
            EXPECT_TRUE(Tile(0, 1).CanSelect());
        }
}

TEST_F(M3BoardTest, TilesComeFreeWhenTheLastCoverLeavesAndAreCoveredWhenItReturns) {
    Build({{{{0, 0}}}, {{{-50, 0}, {50, 0}}}});
    for (int i : {0, 1}) Tile(i, 1).kind = i;
    M3Item &below = Tile(0), &left = Tile(0, 1), &right = Tile(1, 1);

    board.Tap(left);
    board.TileLeft(left);
    EXPECT_FALSE(below.CanSelect());
    // A tap alone uncovers nothing. The tile below is waiting for TileLeft of its second cover,
    // not for the landing.
    board.Tap(right);
    EXPECT_FALSE(below.CanSelect());
    board.TileLeft(right);
    EXPECT_TRUE(below.CanSelect()) << "while its covers still fly";

    board.TileLanded(left);
    board.TileLanded(right);
    // The last seated tile, the right one, starts back. It covers again only with TileReturned, so
    // the tile below can still be selected during the flight.
    board.Banner().BackLast();
    EXPECT_TRUE(below.CanSelect()) << "until the cover lies there again";
    board.TileReturned(right);
    EXPECT_FALSE(below.CanSelect());
    EXPECT_TRUE(right.CanSelect());
    EXPECT_EQ(Row(), "A");
}

TEST_F(M3BoardTest, DealBeginsWithThreeAlikeOnOpenTiles) {
    // Four open tiles lie on two covered ones, and are listed from the lowest row upwards.
    Build({{{{0, 0}, {0, 100}}}, {{{0, 50}, {300, 0}, {400, 0}, {500, 200}}}});
    // 18 chooses the first kind. By rows the open tiles stand as 2002, 2003, 2001, 2004, so 0, 1
    // and 3 give kind 18 to 2002, 2003 and 2004, and the repeated 0 is passed over. The other
    // three tiles get kind 19.
    ScriptedSource random({18, 0, 0, 1, 3, 2, 1, 0});
    board.Deal(2, random);

    EXPECT_THAT(random.ends, ElementsAre(20, 4, 4, 4, 4, 4, 2, 1))
        << "a tile that has its face is drawn again";
    std::map<int, int> kinds;
    for (const M3Item* tile : board.LeftItems()) kinds[tile->id] = tile->kind;
    EXPECT_THAT(kinds,
                ElementsAre(testing::Pair(1001, 19), testing::Pair(1002, 19), testing::Pair(2001, 19),
                            testing::Pair(2002, 18), testing::Pair(2003, 18), testing::Pair(2004, 18)));
}

TEST_F(M3BoardTest, KindsComeInThreesAndRoundAgain) {
    // Whole triples are handed round the kinds. 30 tiles are ten triples, so three kinds get 4, 3
    // and 3 of them, which makes 12, 9 and 9 tiles. 66 tiles are 22 triples, and with difficulty
    // 25 just 20 kinds are used, the first two of them twice.
    struct {
        int tiles, difficulty;
        std::vector<int> counts;  // Of kinds 0, 1, 2 ...
    } cases[] = {
        {30, 3, {12, 9, 9}},
        {6, 5, {3, 3}},
        {66, 25, {6, 6, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3}},
        {6, 0, {6}},
    };
    for (const auto& [tiles, difficulty, counts] : cases) {
        SCOPED_TRACE(testing::Message() << tiles << " tiles, difficulty " << difficulty);
        // The character before 'A' becomes kind -1, so the tiles start without a face and Deal has
        // to give them one.
        Lay(std::string(tiles, 'A' - 1));
        ScriptedSource random({0});
        testing::internal::CaptureStderr();
        board.Deal(difficulty, random);
        // Difficulty 0 is reported on stderr, yet the deal goes on with a single kind.
        EXPECT_EQ(testing::internal::GetCapturedStderr().empty(), difficulty > 0);

        // There is one counter for each expected kind, and at() throws for a kind beyond them, so
        // a surplus kind can't slip through.
        std::vector<int> found(counts.size());
        for (const M3Item* tile : board.LeftItems()) ++found.at(tile->kind);
        EXPECT_EQ(found, counts);
    }
}

TEST_F(M3BoardTest, TilesOfAKindSitTogether) {
    struct {
        std::string seated;
        char tile;
        int seat;
        std::string row;
    } cases[] = {
        {"", 'A', 0, "A"},       {"AB", 'C', 2, "ABC"},   {"AB", 'A', 1, "AAB"},
        {"AAB", 'A', 2, "AAAB"}, {"ABB", 'B', 3, "ABBB"}, {"ABBCC", 'B', 3, "ABBBCC"},
    };
    for (const auto& [seated, tile, seat, row] : cases) {
        SCOPED_TRACE(seated + " and " + tile);
        Lay(seated + tile);
        // With an empty row the last index is -1 and nothing is tapped. The tile in question is
        // tapped later but doesn't land, so three of a kind are still in the row when it is read.
        TapAndLand(0, int(seated.size()) - 1);
        EXPECT_EQ(Tap(int(seated.size())), seat);
        EXPECT_EQ(Row(), row);
    }
}

TEST_F(M3BoardTest, OnlyLandedTilesVanishAndAFourthStays) {
    Lay("AAAAB");
    for (int i : {0, 1, 2, 3, 4}) Tap(i);
    Land(0, 1);
    Land(3, 3);
    ASSERT_EQ(vanishing.size(), 1u);
    // The triple is made of the three that have landed, although tile 2 sits among them and is
    // still flying.
    EXPECT_THAT(vanishing[0], ElementsAre(&Tile(0), &Tile(1), &Tile(3)));

    Land(2, 2);
    board.TripleVanished(vanishing[0]);
    EXPECT_EQ(Row(), "AB");
    EXPECT_EQ(board.Banner().SeatOf(Tile(2)), 0);
    EXPECT_EQ(vanishing.size(), 1u);
    EXPECT_EQ(wins, 0);
}

TEST_F(M3BoardTest, AFullRowIsOfferedOnceWhenAllHaveLanded) {
    Lay("ABCDEFGH");
    for (int i = 0; i < 7; ++i) EXPECT_EQ(Tap(i), i);
    // Seven tiles hold the seven seats from the tap on, even while they fly, so the eighth is
    // refused before the row is reported as full.
    EXPECT_EQ(Tap(7), -1);
    Land(0, 5);
    EXPECT_EQ(fullRows, 0);
    Land(6, 6);
    EXPECT_EQ(fullRows, 1);
    EXPECT_EQ(Tap(7), -1);
}

TEST_F(M3BoardTest, FastTapsWhileThreeVanishFillTheRowButNeverLockIt) {
    Lay("AAABCDEFGHIJ");
    TapAndLand(0, 2);
    TapAndLand(3, 10);  // Three are still vanishing: the row may be longer than its seats.
    EXPECT_EQ(Tap(11), -1) << "there is no twelfth place";
    EXPECT_EQ(fullRows, 0);
    board.TripleVanished(vanishing[0]);
    EXPECT_EQ(Row(), "BCDEFGHI");
    // Eleven tiles less the three that vanished leave eight, more than the seven seats. The full
    // row is reported now, not while the triple was still there.
    EXPECT_EQ(fullRows, 1);
}

TEST_F(M3BoardTest, ARowWithRoomAfterATripleGoesOn) {
    Lay("AAABCDEFG");
    TapAndLand(0, 7);
    board.TripleVanished(vanishing[0]);
    EXPECT_EQ(fullRows, 0);
    EXPECT_EQ(Tap(8), 5);
}

TEST_F(M3BoardTest, ObjectsTakeSeatsLikeTiles) {
    Lay("ABCDE");
    for (int i : {1, 2}) board.AddBannerBlock(LevelBannerBlockData({.param = i, .res = "a,b"}));
    TapAndLand(0, 4);
    EXPECT_EQ(Row(), "##ABCDE");
    EXPECT_EQ(fullRows, 1);
}

TEST_F(M3BoardTest, TriplesHitWhatSitsRightAboveThem) {
    Lay("BAAAAAABB");
    for (int hits : {1, 2}) board.AddBannerBlock(LevelBannerBlockData({.param = hits, .res = "a,b"}));
    const auto clear = [&](int first, int last) {
        TapAndLand(first, last);
        board.TripleVanished(vanishing.back());
    };
    // The row is ##BAAA. When the three A are gone, the B still separates them from the objects,
    // so nothing is hit. With the last two B it becomes ##BBB, which touches the second object.
    clear(0, 3);
    EXPECT_EQ(hits, "") << "B sits between";
    clear(7, 8);
    EXPECT_EQ(hits, "hit ");
    EXPECT_EQ(Row(), "##");

    board.BuildSecond(std::make_shared<M3LevelLayout>(M3LevelLayout{{{{{0, 0}, {100, 0}, {200, 0}}}}}));
    for (int i : {0, 1, 2}) Tile(i).kind = 0;
    clear(0, 2);
    // The object that needs two hits took one on the first board and its last one here, so the
    // second board must keep the row and the hits made so far. The object in front of it is not
    // touched.
    EXPECT_EQ(hits, "hit gone ") << "the first board's hit counts";
    EXPECT_EQ(Row(), "#");
    EXPECT_EQ(board.TileCrashCount(), 3);
    EXPECT_EQ(wins, 1);
}

TEST_F(M3BoardTest, ATreasureGivesItsRewardsInTurnButNoneForARevive) {
    Lay("AAABBBCCCDDD");
    board.AddBannerTreasure(LevelBannerTreasureData({.param = 1, .res = "201,5#2,1"}));
    for (int first : {0, 3, 6, 9}) {
        Tap(first);
        Tap(first + 1);
        Tap(first + 2);
        // One revived tile among the three is enough to withhold the reward. The turn isn't used
        // up by it: the next triple gives 2, and the one after begins again with 201.
        if (first == 3) Tile(4).clickType = TileClickType::Revive;
        Land(first, first + 2);
        board.TripleVanished(vanishing.back());
    }
    EXPECT_EQ(hits, "201 2 201 ");
    EXPECT_EQ(board.TreasureCrashCount(), 3);
    EXPECT_EQ(wins, 1);
}

TEST_F(M3BoardTest, TheLastTripleWinsOnceEvenWhenTwoVanishTogether) {
    Lay("AAABBB");
    TapAndLand(0, 5);
    ASSERT_EQ(vanishing.size(), 2u);
    board.TripleVanished(vanishing[0]);
    // No tile is left on the board or in the air, but a second triple is still vanishing, so the
    // win has to wait for it.
    EXPECT_EQ(wins, 0);
    board.TripleVanished(vanishing[1]);
    EXPECT_EQ(wins, 1);
    EXPECT_TRUE(board.IsCleared());
}

TEST_F(M3BoardTest, ReviveSendsTheLastSeatedTileBack) {
    Lay("AAB");
    TapAndLand(0, 1);
    Tap(2);
    // The B is still in the air and is passed over. The two landed A go back one after the other,
    // and the third call finds nothing to take.
    for (const char* row : {"AB", "B", "B"}) {
        board.Banner().ReviveBack();
        EXPECT_EQ(Row(), row);
    }
    board.TileReturned(Tile(1));
    EXPECT_TRUE(Tile(1).CanSelect());
}

TEST_F(M3BoardTest, SeveralTilesGoBackAtOnce) {
    Lay("AABC");
    TapAndLand(0, 3);
    EXPECT_EQ(board.Banner().Back(2).size(), 2u);
    EXPECT_EQ(Row(), "AA");
    int landed = 0;
    // Nine are asked for and two are there. The callback waits until the last of them has
    // returned, and it isn't called at all when nothing could be sent back, as the last call
    // shows.
    EXPECT_EQ(board.Banner().ReviveBack(9, [&] { ++landed; }).size(), 2u);
    for (const int tile : {3, 2, 1}) board.TileReturned(Tile(tile));
    EXPECT_EQ(landed, 0);
    board.TileReturned(Tile(0));
    EXPECT_EQ(landed, 1);
    EXPECT_TRUE(board.Banner().ReviveBack(1, [&] { ++landed; }).empty());
    EXPECT_EQ(landed, 1);
}

TEST_F(M3BoardTest, ANewBoardKnowsNothingOfTheOldOne) {
    Lay("AAB");
    TapAndLand(0, 0);
    Tap(1);
    // The old board is left with one tile flying to its seat and one flying back. Neither may
    // reach the row, the flights or the click count of the next board.
    board.Banner().ReviveBack();
    const int number = board.Number();
    Lay("ABC");
    EXPECT_NE(board.Number(), number);
    board.Banner().BackLast();
    EXPECT_FALSE(board.Banner().HasFlyingTiles());
    EXPECT_EQ(Tap(0), 0);
    EXPECT_EQ(board.TileClickCount(), 1);
}
