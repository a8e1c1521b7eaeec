/*
 * Tests the board's help for the player (hints, automatic matches, shuffles and fetching after a
 * revive), then plays whole levels at random. The tables describe the row and the open tiles as
 * letters, and the fixture seats the first and leaves the others lying. The random plays have a
 * stage of their own that keeps everything in flight in lists and lets it arrive in any order,
 * which mixes taps, props and revives in ways the tables don't. Their chance comes from fixed
 * seeds, so a failing play can be repeated.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <random>
#include <utility>

#include "levels/LevelSources.h"
#include "tilegame/board/rules/M3BoardTest.h"
#include "util/formats/RandomSource.h"

namespace {

class M3HelpTest : public M3BoardTest {
protected:
    // Open tiles, of which the first ones are seated already.
    void Lay(const std::string& row, const std::string& open) {
        // One test lays many boards, and the triples of the last one point to tiles that the next
        // Lay replaces.
        vanishing.clear();
        M3BoardTest::Lay(row + open);
        TapAndLand(0, int(row.size()) - 1);
    }
    static std::string Letters(const std::vector<M3Item*>& tiles) {
        std::string letters;
        for (const M3Item* tile : tiles) letters += char('A' + tile->kind);
        return letters;
    }
    // Everything arrives that is in the air.
    void LandAll() {
        for (M3Layer& layer : board.Layers())
            for (M3Item& tile : layer.items)
                if (tile.state == M3ItemState::Dropping) board.TileLanded(tile);
    }
    RandomSource random{1};
};

TEST_F(M3HelpTest, AHintShowsWhatCompletesThree) {
    // A kind is hinted at only if the open tiles can complete it and the row has room. ABCDEF has
    // one free seat while A lacks two, so there is no hint. With ABCDEE a single E is enough and
    // fits.
    struct {
        std::string row, open, hint;
    } cases[] = {
        {"AA", "BABA", "A"},      {"AB", "BBAA", "AA"},      {"A", "ABBCB", "BBB"}, {"", "ABABA", "AAA"},
        {"ABCDEF", "GGGAA", ""},  {"ABCDEE", "GGGAAE", "E"}, {"A", "ABBCC", ""},    {"", "", ""},
        {"AAA", "AABBBC", "BBB"},  // Three that vanish wait for nobody.
    };
    for (const auto& [row, open, hint] : cases) {
        SCOPED_TRACE(row + " and " + open);
        Lay(row, open);
        EXPECT_EQ(Letters(board.TilesToHint()), hint);
    }
}

TEST_F(M3HelpTest, AutoMatchFetchesWhatTheRowLacks) {
    // The row may pass its seven seats for a match: ABCDEF takes two more A and holds eight until
    // the three vanish. ABBCDE has room for one, so B, which lacks one, comes before A, which
    // lacks two.
    struct {
        std::string row, open, after;  // The row afterwards; empty: refused.
    } cases[] = {
        {"AB", "AAABB", "AAAB"},
        {"AAB", "ABB", "AAAB"},
        {"ABCDEF", "AABB", "AAABCDEF"},
        {"ABBCDE", "AAB", "ABBBCDE"},  // With one free seat the pair goes first.
        {"ABBCD", "AAB", "AAABBCD"},
        {"", "AAAA", "AAA"},
        {"AAAB", "BBCCC", "AAABBB"},  // Vanishing ones don't count,
        {"AAABCDEFG", "BB", "AAABBBCDEFG"},
        {"AAABCDEFGH", "BB", ""},  // but there has to be a place.
        {"AB", "B", ""},
        {"", "", ""},
        {"AAA", "", ""},
    };
    for (const auto& [row, open, after] : cases) {
        SCOPED_TRACE(row + " and " + open);
        Lay(row, open);
        EXPECT_EQ(board.CanAutoMatch(), !after.empty());
        board.AutoMatch(random);
        EXPECT_EQ(Row(), after.empty() ? row : after);
        // A row such as AAAB has a vanishing triple before the match. Only the increase counts:
        // one triple if a match was made, none if it was refused.
        const std::size_t before = vanishing.size();
        LandAll();
        EXPECT_EQ(vanishing.size(), before + !after.empty());
    }
}

TEST_F(M3HelpTest, AutoMatchReachesCoveredTiles) {
    Build({{{{0, 0}, {0, 0}}}, {{{0, 0}}}});
    for (int i : {0, 1}) Tile(i).kind = 3;
    Tile(0, 1).kind = 3;
    board.AutoMatch(random);
    EXPECT_EQ(Row(), "DDD");
}

TEST_F(M3HelpTest, AShuffleKeepsAllFacesAndLaysOpenWhatTheRowWaitsFor) {
    const LevelSources sources = LevelSources::Read("content");
    for (int seed = 1; seed <= 200; ++seed) {
        RandomSource chance(seed);
        const auto& levels = sources.table.level_config;
        const auto& level = levels[seed % levels.size()];
        board.Build(sources.layouts.at(level.layout));
        board.Deal(level.difficulty, chance);
        while (board.Banner().Items().size() < 4) {
            M3Item& tile = *board.TopItems()[chance.Draw(int(board.TopItems().size()))];
            // A tap may be refused, and then nothing has left its place. After a tap that worked,
            // the tile leaves at once, so what it covered can be drawn in the next round.
            if (board.Tap(tile) >= 0) board.TileLeft(tile);
        }
        LandAll();
        const auto faces = [&] {
            std::string letters = Letters(board.TilesOnBoard());
            std::ranges::sort(letters);
            return letters;
        };
        const std::string before = faces(), row = Row();
        ASSERT_TRUE(board.CanShuffle());
        board.Shuffle(chance);
        EXPECT_EQ(faces(), before);
        EXPECT_EQ(Row(), row);
        // A hint is promised only while no triple is vanishing, since the four or more seated
        // tiles may already hold three alike.
        if (vanishing.empty()) EXPECT_FALSE(board.TilesToHint().empty()) << "level " << level.id;
        vanishing.clear();
    }
}

TEST_F(M3HelpTest, NothingIsShuffledWhereNothingLies) {
    Lay("AB", "");
    EXPECT_FALSE(board.CanShuffle());
    board.Shuffle(random);
    EXPECT_EQ(Row(), "AB");
}

// Three vanish, and seven others fill the row. A fourth tile of a kind would still help, new faces wouldn't.
TEST_F(M3HelpTest, AFullRowIsNotShuffledWhileThreeVanish) {
    // The ten tiles of the row leave one of the eleven places free. The open B fits there and
    // completes the two that are seated.
    Lay("AAABBCCDDE", "B");
    EXPECT_FALSE(board.CanShuffle());
    EXPECT_TRUE(board.CanAutoMatch());
}

TEST_F(M3HelpTest, AReviveFetchesForTheLastKindsFirst) {
    // Going from the end of the row, each kind gets what it lacks to make three: AABB needs one B
    // and one A, ABCD two of each. The number limits the kinds, not the tiles, so with ABCDE and
    // four kinds the A goes without.
    struct {
        std::string row;
        int kinds;
        std::string fetched;
    } cases[] = {
        {"AABB", 2, "BA"}, {"AABB", 1, "B"}, {"ABCD", 4, "DDCCBBAA"}, {"ABCDE", 4, "EEDDCCBB"}, {"", 4, ""},
    };
    for (const auto& [row, kinds, fetched] : cases) {
        SCOPED_TRACE(row);
        Lay(row, "AABBCCDDEE");
        EXPECT_EQ(Letters(board.TilesForRevive(kinds, random)), fetched);
    }
}

// ---- Plays without any sense ----

// Taps, props and revives at random, while tiles fly as long as they like. Whatever happens, a play ends, and
// nothing is left over.
class AnyPlay : public M3Stage {
public:
    AnyPlay(const HomeTileLevelConfig& level, std::shared_ptr<const M3LevelLayout> layout, unsigned seed)
        : chance_(seed), random_(seed) {
        board_.Build(std::move(layout));
        // The seed also sets how many objects sit in the row, from none to three, each needing
        // three hits.
        for (unsigned i = 0; i < seed % 4; ++i)
            board_.AddBannerBlock(LevelBannerBlockData({.param = 3, .res = "a,b,c"}));
        board_.Deal(level.difficulty, random_);
    }

    // How it ended: 'w' won, 'l' lost, '?' stuck.
    char Run() {
        // The number of steps is limited, so a play that can't go on ends as '?' instead of
        // running forever.
        for (int i = 0; i < 20000 && !won_; ++i) {
            if (isFull_ && Chance(3)) return 'l';
            if (isFull_) Revive();
            Step();
        }
        // A win counts only if it was reported exactly once, the board is cleared and nothing in
        // the row is still moving.
        return won_ == 1 && board_.IsCleared() && board_.Banner().IsAtRest() ? 'w' : '?';
    }

private:
    bool Chance(int outOf) { return chance_() % outOf == 0; }
    template <class T>
    T TakeAny(std::vector<T>& from) {
        // The chosen element changes places with the last one and is removed there, so arrivals
        // don't keep the order of departure. The list must not be empty, as its size is the
        // divisor.
        std::swap(from[chance_() % from.size()], from.back());
        const T taken = from.back();
        from.pop_back();
        return taken;
    }

    // While the row is full nothing more is tapped, and the flights can only come to their end.
    void Step() { !isFull_&& Chance(2) ? Play() : Arrive(); }
    void Arrive() {
        // Tiles leave the board before anything else arrives, so none can land before it has left.
        // The list is emptied first, and the loop runs over what it held.
        for (const M3Item* tile : std::exchange(leaving_, {})) board_.TileLeft(*tile);
        if (!toSeats_.empty() && Chance(2)) return board_.TileLanded(*TakeAny(toSeats_));
        if (!toBoard_.empty()) return board_.TileReturned(*TakeAny(toBoard_));
        if (!vanishing_.empty()) return board_.TripleVanished(TakeAny(vanishing_));
    }
    void Play() {
        const bool canUseProps = !board_.Banner().HasFlyingTiles();
        if (canUseProps && Chance(20)) return board_.AutoMatch(random_);
        if (canUseProps && Chance(20)) return board_.Banner().BackLast();
        if (canUseProps && Chance(20)) return board_.Shuffle(random_);
        if (board_.TopItems().empty()) return;
        M3Item& tile = *board_.TopItems()[chance_() % board_.TopItems().size()];
        board_.Tap(tile);
    }
    void Revive() {
        // Cleared before the tiles move, because the row may fill again during the revive and that
        // report must not be lost.
        isFull_ = false;
        for (int i = 0; i < 3; ++i) {
            board_.Banner().ReviveBack();
            while (!toBoard_.empty()) Arrive();
        }
        // The row may have no place for a fetched tile until a triple has vanished, so arrivals go
        // on until there is one.
        for (M3Item* tile : board_.TilesForRevive(4, random_)) {
            while (!board_.Banner().HasPlace()) Arrive();
            board_.Fetch(*tile, TileClickType::Revive);
        }
    }

    void FlyToSeat(M3Item& item, int seat) override {
        EXPECT_LT(seat, M3GameCollectionBanner::Places);
        leaving_.push_back(&item);
        toSeats_.push_back(&item);
    }
    void MoveToSeat(M3Item&, int seat) override { EXPECT_LT(seat, M3GameCollectionBanner::Places); }
    void FlyToBoard(M3Item& item, bool) override { toBoard_.push_back(&item); }
    void TripleVanishes(const M3Triple& triple) override { vanishing_.push_back(triple); }
    void TripleGone(const M3Triple&, bool isLast) override { won_ += isLast; }
    void RowFull() override { isFull_ = true; }

    M3Board board_{*this};
    std::minstd_rand chance_;
    RandomSource random_;
    std::vector<M3Item*> leaving_, toSeats_, toBoard_;
    std::vector<M3Triple> vanishing_;
    int won_ = 0;
    bool isFull_ = false;
};

TEST(M3AnyPlayTest, EveryPlayHasOneEnd) {
    const LevelSources sources = LevelSources::Read("content");
    std::map<char, int> ends;
    for (unsigned seed = 1; seed <= 3000; ++seed) {
        const auto& levels = sources.table.level_config;
        const auto& level = levels[seed % levels.size()];
        const char end = AnyPlay(level, sources.layouts.at(level.layout), seed).Run();
        ASSERT_NE(end, '?') << "level " << level.id << ", seed " << seed;
        ++ends[end];
    }
    // Both ends have to occur often. If every play were lost early, the check above would pass and
    // show little.
    EXPECT_GT(ends['w'], 100);
    EXPECT_GT(ends['l'], 100);
}

}  // namespace
