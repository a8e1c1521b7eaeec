/*
 * Checks what levels are made of and that they can be won: the random draws, the drawn layouts,
 * the faults found in tables, and the real levels under content. A level's row and layout make a
 * board, and M3QuickPlay plays it at once, either with the kept taps or with those that Solve
 * finds. HastyPlay drives M3Board itself, with its reports arriving late and out of order, and
 * counts how the play ends. The tests on real levels need content to be found from the working
 * directory.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <functional>
#include <map>

#include "config/tables/formats/TableReader.h"
#include "engine/data/Json.h"
#include "levels/Deals.h"
#include "levels/LevelSources.h"
#include "levels/M3QuickPlay.h"
#include "levels/Plan.h"
#include "levels/Solver.h"
#include "support/PackedWorld.h"
#include "tilegame/progression/formats/LayoutPicture.h"
#include "util/formats/RandomSource.h"

using testing::ElementsAre;
using testing::HasSubstr;

// The exact numbers matter: a level keeps its randomState in the table, and its winning taps fit
// only the board dealt from that state. Other draws from the same state would spoil them. A draw
// lies from 0 up to, but not including, its argument, so Draw(1) gives 0.
TEST(RandomSourceTest, TheSameStateDrawsTheSameEverywhere) {
    RandomSource random;
    random.SetState("[17,4]");
    std::vector<int> draws;
    for (int end : {20, 20, 5, 100, 1000, 1}) draws.push_back(random.Draw(end));
    EXPECT_THAT(draws, ElementsAre(1, 6, 4, 22, 697, 0));

    RandomSource other;
    // The text of State has to carry everything, so that a source set from it goes on where the
    // first one stands. The wide range makes an equal draw by chance very unlikely.
    other.SetState(random.State());
    EXPECT_EQ(random.Draw(1 << 30), other.Draw(1 << 30));
}

TEST(RandomSourceTest, WhatIsNoStateChangesNothing) {
    RandomSource random(5);
    const std::string state = random.State();
    // Wrong counts, two zeros, a negative number and text that is no list are all refused. The
    // source must still have its old state after the throw, so a caller can go on with it.
    for (const char* text : {"", "[1]", "[0,0]", "[1,2,3]", "[1,-2]", "{}", "hello"}) {
        EXPECT_ANY_THROW(random.SetState(text)) << text;
        EXPECT_EQ(random.State(), state);
    }
}

TEST(LayoutPictureTest, TilesLieWhereTheyAreDrawn) {
    const M3LevelLayout layout = ReadLayoutPicture(
        "// Two tiles, and one on both of them, half a tile lower\n"
        "[  ][  ]\n"
        "[__][__]\n"
        "----\n"
        "\n"
        "  [  ]\n"
        "  [__]\n");
    EXPECT_EQ(Json::Write(layout), R"({"l":[{"t":[[-50,25],[50,25]]},{"t":[[0,-25]]}]})");
}

TEST(LayoutPictureTest, WhatCouldNeverBeClearedIsRefusedWithTheReason) {
    // Lines and columns count from 1, and comment lines count too, so the message leads to the
    // right place in the file. Tiles may only begin at every second column, half a tile apart; one
    // column further in is refused.
    const std::pair<const char*, const char*> cases[] = {
        {"", "there is no tile"},
        {"[  ]\n[__]\n", "1 tiles can't vanish in threes"},
        {"[  ]\n[_ ]\n", "line 1, column 1"},
        {"[  ]\n", "line 1, column 1"},
        {"// A tile between the steps\n [  ]\n [__]\n", "line 2, column 2"},
        {"[  ]\n[__]\n  x\n", "line 3, column 3"},
    };
    for (const auto& [text, reason] : cases) try {
            ReadLayoutPicture(text);
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), HasSubstr(reason)) << text;
        }

    // Two tiles overlap when they are less than 100 apart in both directions, as with 99 and -99
    // here. Each of these layouts has three tiles, so the rule of threes isn't what stops them.
    const M3LevelLayout close{{{{{0, 0}, {99, -99}, {300, 0}}}}};
    EXPECT_EQ(close.Fault(), "layer 1: tiles 1 and 2 overlap");
    const M3LevelLayout torn{{{{{0, 0}, {300}, {600, 0}}}}};
    EXPECT_EQ(torn.Fault(), "layer 1: tile 2 has no place");
    // Each coordinate still fits an int, but the distance between the two, 4'000'000'000, doesn't.
    // The place is refused by itself, before such a distance could matter.
    const M3LevelLayout wide{{{{{0, 0}, {2'000'000'000, 0}, {-2'000'000'000, 0}}}}};
    EXPECT_EQ(wide.Fault(), "layer 1: tile 2 lies far off");
}

// Whoever deals anew finds only those levels changed that he has changed.
TEST(LevelsTest, TheTapsThatWinAreKeptAsTheyWere) {
    LevelSources sources{.folder = "content/levels"};
    LevelSources::TapsOfLevels taps = sources.AllTaps();
    const std::string before = ReadWhole(sources.folder / "taps");
    // The process id keeps test runs at the same time out of each other's folder.
    sources.folder = testing::TempDir() + "taps" + std::to_string(getpid());
    std::filesystem::create_directories(sources.folder);
    // A level without taps must leave the written text as it was, byte for byte, and must read
    // back as an empty list.
    taps[1] = {};  // Nobody has won it yet.
    sources.KeepTaps(taps);
    EXPECT_EQ(ReadWhole(sources.folder / "taps"), before);
    EXPECT_EQ(sources.Taps(1), std::vector<int>());
    // Reached after a mismatch too, since EXPECT, unlike ASSERT, doesn't leave the test.
    std::filesystem::remove_all(sources.folder);
}

TEST(LevelsTest, WhatWouldSpoilALevelIsNamed) {
    // The function at the end tells whether a named resource exists; here only layout 9 is
    // missing. Level 1 is the good neighbour: "2;1;2" lowers 5 by 1 * 2 to just the lowest, 3, and
    // its four blockers fill the four seats. In level 3 "1;1;3" ends at 5 - 3 = 2, which is too
    // low.
    const auto faults = Tables::Faults<LevelTable>(
        R"({
        "global": [{"LevelDiff_Lowest": 3, "Revive_Back_Number": 1, "FastCrashAddTimeAtTimeUp": 30}],
        "level_config": [
            {"id": 1, "layout": 1, "difficulty": 5, "difficultyLow": "2;1;2", "blockBanner": "1,1,1,1"},
            {"id": 2, "layout": 9, "difficulty": 2},
            {"id": 3, "layout": 1, "difficulty": 5, "diff_200": "1;1;3", "firstStageLevelGroup": 7},
            {"id": 4, "layout": 1, "difficulty": 5, "blockBanner": "1,1,1,1,2"},
            {"id": 5, "layout": 1, "difficulty": 5, "blockBanner": "1", "bannerTreasure": 6}],
        "level_group": [{"id": 1, "groupLevel": "1#6"}, {"id": 2}],
        "level_count": [{"levelCount": 1, "level_group": 1},
                        {"levelCount": 9, "level_group": 1, "gotoGroup": "2,8"},
                        {"levelCount": 3, "level_group": 1}, {"levelCount": 4, "level_group": 1}],
        "levelitems": [{"type": 1, "param": 1, "res": "rock"}]})",
        [](std::string_view kind, const std::string& name) { return kind != "layout" || name != "9"; });
    // All faults are listed, not just the first, in a fixed order with the missing layout at the
    // end. The count 4 behind 3 isn't named, because each row is compared with the one before it
    // and not with the highest so far, 9.
    EXPECT_EQ(fmt::format("{}", fmt::join(faults, "\n")),
              "global, row 1: Revive_Back_Number: 1 isn't between 2 and 7: one tile would be taken for a "
              "step back\n"
              "level_config, row 2 (id 2): difficulty: 2 is below the lowest, 3\n"
              "level_config, row 3 (id 3): difficultyLow: it ends at difficulty 2, below the lowest, 3\n"
              "level_config, row 3 (id 3): firstStageLevelGroup: there is no row 7 in \"level_group\"\n"
              "level_config, row 4 (id 4): blockBanner: there is no blocker 2\n"
              "level_config, row 4 (id 4): blockBanner: more than 4 seats are taken\n"
              "level_config, row 5 (id 5): bannerTreasure: there is no treasure 6\n"
              "level_config, row 5 (id 5): blockBanner: no triple reaches blockers behind a treasure\n"
              "level_group, row 1 (id 1): groupLevel: there is no row 6 in \"level_config\"\n"
              "level_group, row 2 (id 2): groupLevel: it has no levels\n"
              "level_count, row 2: level_group, gotoGroup: there is no row 8 in \"level_group\"\n"
              "level_count, row 3: levelCount: 3 stands behind 9, but the rows begin with 1 and go up\n"
              "level_config, row 2 (id 2): layout: there is no layout 9");
}

TEST(LevelsTest, AFaultyRowOfTheTableIsLeftOut) {
    // These faults lie in the rows themselves, so they are found while reading. Group 2 names
    // level 1, whose row is left out, yet only the row's own fault is listed. Of two rows with the
    // same id the first one stays. The blocker with param 2 takes two hits but has one face.
    const std::string text = R"({
        "global": [{"LevelDiff_Lowest": 3}],
        "level_config": [{"id": 1, "blockBanner": "1,one"}, {"id": 2, "diff_700": "2;1"}, {"id": 3}, {"id": 3}],
        "level_group": [{"id": 1, "groupType": "3501#3501"}, {"id": 2, "groupLevel": "1"}],
        "level_count": [{"levelCount": 1, "gotoGroup": "2;3"}],
        "levelitems": [{"type": 1, "param": 2, "res": "rock"}, {"type": 2, "res": "201"}, {"type": 3}]})";
    EXPECT_THAT(
        Tables::Faults<LevelTable>(text, {}),
        ElementsAre("level_config, row 1 (id 1): blockBanner: \"one\" is no whole number",
                    "level_config, row 2 (id 2): difficultyLow: three numbers are expected, as in \"2;1;3\"",
                    "level_config, row 4 (id 3): already exists in table",
                    "level_group, row 1 (id 1): groupType: type 3501 is named twice",
                    "level_count, row 1: gotoGroup: \"2;3\" is no whole number",
                    "levelitems, row 1: res: a blocker needs a face for each hit",
                    "levelitems, row 2: res: \"201\" is no reward",
                    "levelitems, row 3: type: there is no type 3"));
}

// Whoever changes the plan, a shape or the calm player's pace lets the levels be dealt again.
TEST(LevelsTest, TheTableIsAsPlanned) {
    const LevelSources sources = LevelSources::Read("content");
    const auto planned = LevelPlan::Read("content/levels/plan.json").Levels(sources);
    const auto& levels = sources.table.level_config;
    // The loop takes both lists by the same index, so different sizes have to end the test here.
    ASSERT_EQ(planned.size(), levels.size());
    for (std::size_t i = 0; i < levels.size(); ++i) {
        HomeTileLevelConfig expected = planned[i].row;
        // The plan doesn't settle these three, so they are copied from the table, and the
        // comparison covers the remaining fields. The rows also have to stand in the planned
        // order.
        expected.difficulty = levels[i].difficulty;
        expected.difficultyLow = levels[i].difficultyLow;
        expected.randomState = levels[i].randomState;
        EXPECT_EQ(Json::Write(levels[i]), Json::Write(expected));
    }
}

TEST(LevelsTest, EveryLevelIsWonByItsTaps) {
    const LevelSources sources = LevelSources::Read("content");
    const LevelSources::TapsOfLevels taps = sources.AllTaps();
    for (const HomeTileLevelConfig& level : sources.table.level_config) {
        SCOPED_TRACE(level.id);
        EXPECT_FALSE(level.randomState.empty()) << "only a board that stays is known to be winnable";
        // The first deal is the one that a player meets before any loss; the kept taps belong to
        // it. OtherDealsTest looks at the others as well.
        const HomeTileLevelConfig deal = DealsOf(sources.table, level)[0];
        M3QuickPlay play(deal, sources.layouts.at(level.layout), sources.table.levelitems);
        // A refused tap ends the test at once, since the taps behind it were meant for another
        // board.
        for (int id : taps.at(level.id)) ASSERT_TRUE(play.Tap(id)) << id;
        EXPECT_TRUE(play.IsWon());
    }
}

// What a player meets after losses, and first boards with whatever sits in the seats. Each part looks at some
// of the levels, since they take a while.
class OtherDealsTest : public testing::TestWithParam<int> {
protected:
    // The step through the levels, which must equal the end of the Range below. Part 1 looks at
    // the levels at 1, 5, 9 and so on; with a Range of three parts those at 3, 7 and 11 would be
    // left out.
    static constexpr int Parts = 4;
};

TEST_P(OtherDealsTest, CanBeWonToo) {
    const LevelSources sources = LevelSources::Read("content");
    const auto& levels = sources.table.level_config;
    for (std::size_t i = GetParam(); i < levels.size(); i += Parts)
        for (const HomeTileLevelConfig& deal : DealsOf(sources.table, levels[i])) {
            M3QuickPlay play(deal, sources.layouts.at(deal.layout), sources.table.levelitems);
            // Solve gives the taps that win, and an empty list when it has found none.
            EXPECT_FALSE(Solve(play).empty())
                << "level " << deal.id << " with " << deal.difficulty << " kinds";
        }
}

INSTANTIATE_TEST_SUITE_P(LevelsTest, OtherDealsTest, testing::Range(0, 4));

namespace {

// Plays a level with blind taps, faster or slower than the tiles fly. Flights and vanishing take the time
// that chance gives them, so that reports come in every order that a real scene could give.
class HastyPlay : public M3Stage {
public:
    // The seed settles the pause, the deal, the taps and the delays, so a failing seed plays the
    // same again. pause_ is drawn from random_, which has to be declared before it. It lies
    // between 1 and 12: at 1 there is a tap in every frame, at 12 in one of twelve on average.
    HastyPlay(const HomeTileLevelConfig& level, std::shared_ptr<const M3LevelLayout> layout, int seed)
        : random_(seed), pause_(1 + random_.Draw(12)) {
        board_.Build(std::move(layout));
        board_.Deal(level.difficulty, random_);
    }

    // False when the play never comes to an end.
    bool Play() {
        // Frames are only counted, not waited for; the limit ends a play in which nothing happens
        // any more. A due report is taken out of late_ before it runs, since it may add new ones.
        for (now_ = 0; now_ < 100000; ++now_) {
            while (!late_.empty() && late_.begin()->first <= now_) late_.extract(late_.begin()).mapped()();
            // After the outcome the reports still on their way are waited for, because one of them
            // could bring a second outcome. No more taps are made meanwhile.
            if (wins + losses && late_.empty()) return true;
            if (!wins && !losses && random_.Draw(pause_) == 0) TapAnything();
        }
        return false;
    }

    int wins = 0, losses = 0;

private:
    void TapAnything() {
        const auto& tiles = board_.TopItems();
        if (!tiles.empty()) board_.Tap(*tiles[random_.Draw(int(tiles.size()))]);
    }
    // A multimap keeps entries with the same key in the order of their insertion, so two reports
    // for one frame come as they were sent.
    void After(int frames, std::function<void()> report) { late_.emplace(now_ + frames, std::move(report)); }

    void FlyToSeat(M3Item& tile, int) override {
        // A tile leaves after 1 frame and lands after 2 to 31, so it has left before it lands,
        // while a tile tapped later may land earlier. The reports hold a reference, so the tile
        // must stay in the board until then.
        After(1, [&] { board_.TileLeft(tile); });
        After(2 + random_.Draw(30), [&] { board_.TileLanded(tile); });
    }
    void TripleVanishes(const M3Triple& triple) override {
        // The triple is copied, since the report runs long after this call has returned.
        After(1 + random_.Draw(20), [this, triple] { board_.TripleVanished(triple); });
    }
    // Only the last triple is a win; the others add 0.
    void TripleGone(const M3Triple&, bool isLast) override { wins += isLast; }
    void RowFull() override { ++losses; }

    M3Board board_{*this};
    RandomSource random_;
    int pause_;
    int now_ = 0;
    std::multimap<int, std::function<void()>> late_;
};

}  // namespace

TEST(LevelsTest, HastyPlaysEndInOneWinOrOneLoss) {
    const LevelSources sources = LevelSources::Read("content");
    const auto& levels = sources.table.level_config;
    int wins = 0, losses = 0;
    // The seeds go round through the levels, each of which is played with several seeds if there
    // are fewer than 1200.
    for (int seed = 0; seed < 1200; ++seed) {
        const HomeTileLevelConfig& level = levels[seed % levels.size()];
        HastyPlay play(level, sources.layouts.at(level.layout), seed);
        ASSERT_TRUE(play.Play()) << "level " << level.id << " is locked with seed " << seed;
        // The sum has to be exactly 1: neither two wins, two losses, nor one of each.
        ASSERT_EQ(play.wins + play.losses, 1) << "level " << level.id << ", seed " << seed;
        wins += play.wins;
        losses += play.losses;
    }
    // Both outcomes must occur, or the plays above would have tested just one of the two ends.
    EXPECT_GT(wins, 0);
    EXPECT_GT(losses, 0);
}
