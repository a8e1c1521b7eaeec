#include <gmock/gmock.h>

#include <functional>
#include <map>

#include "engine/data/Json.h"
#include "tilegame/board/rules/M3QuickPlay.h"
#include "tilegame/progression/formats/LayoutPicture.h"
#include "tilegame/progression/formats/LevelSources.h"
#include "tilegame/progression/formats/RandomSource.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST(RandomSourceTest, TheSameStateDrawsTheSameEverywhere) {
    RandomSource random;
    random.SetState("[17,4]");
    std::vector<int> draws;
    for (int end : {20, 20, 5, 100, 1000, 1}) draws.push_back(random.Draw(end));
    EXPECT_THAT(draws, ElementsAre(1, 6, 4, 22, 697, 0));

    RandomSource other;
    other.SetState(random.State());
    EXPECT_EQ(random.Draw(1 << 30), other.Draw(1 << 30));
}

TEST(RandomSourceTest, WhatIsNoStateChangesNothing) {
    RandomSource random(5);
    const std::string state = random.State();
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

    const M3LevelLayout close{{{{{0, 0}, {99, -99}, {300, 0}}}}};
    EXPECT_EQ(close.Fault(), "layer 1: tiles 1 and 2 overlap");
    const M3LevelLayout torn{{{{{0, 0}, {300}, {600, 0}}}}};
    EXPECT_EQ(torn.Fault(), "layer 1: tile 2 has no place");
}

TEST(LevelsTest, LevelsWithoutBoardOrWithTooFewKindsAreNamed) {
    const auto table = Json::Read<LevelTable>(R"({"global": [{"LevelDiff_Lowest": 3}], "level_config": [
        {"id": 1, "layout": 1, "difficulty": 3}, {"id": 2, "layout": 9, "difficulty": 2}]})");
    EXPECT_THAT(LevelFaults(table, {1, 2}),
                ElementsAre("level 2: there is no layout 9", "level 2: difficulty 2 is below the lowest, 3"));
}

TEST(LevelsTest, EveryLevelIsWonByItsTaps) {
    const LevelSources sources = LevelSources::Read("content");
    ASSERT_FALSE(sources.table.level_config.empty());
    for (const HomeTileLevelConfig& level : sources.table.level_config) {
        SCOPED_TRACE(level.id);
        EXPECT_FALSE(level.randomState.empty()) << "only a board that stays is known to be winnable";
        M3QuickPlay play(level, sources.layouts.at(level.layout));
        for (int id : sources.Taps(level.id)) ASSERT_TRUE(play.Tap(id)) << id;
        EXPECT_TRUE(play.IsWon());
    }
}

namespace {

// Plays a level with blind taps, faster or slower than the tiles fly. Flights and vanishing take the time
// that chance gives them, so that reports come in every order that a real scene could give.
class HastyPlay : public M3Stage {
public:
    HastyPlay(const HomeTileLevelConfig& level, std::shared_ptr<const M3LevelLayout> layout, int seed)
        : random_(seed), pause_(1 + random_.Draw(12)) {
        board_.Build(std::move(layout));
        board_.Deal(level.difficulty, random_);
    }

    // False when the play never comes to an end.
    bool Play() {
        for (now_ = 0; now_ < 100000; ++now_) {
            while (!late_.empty() && late_.begin()->first <= now_) late_.extract(late_.begin()).mapped()();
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
    void After(int frames, std::function<void()> report) { late_.emplace(now_ + frames, std::move(report)); }

    void FlyToSeat(M3Item& tile, int) override {
        After(1, [&] { board_.TileLeft(tile); });
        After(2 + random_.Draw(30), [&] { board_.TileLanded(tile); });
    }
    void TripleVanishes(const M3Triple& triple) override {
        After(1 + random_.Draw(20), [this, triple] { board_.TripleVanished(triple); });
    }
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
    int wins = 0, losses = 0;
    for (const HomeTileLevelConfig& level : sources.table.level_config)
        for (int seed = 0; seed < 100; ++seed) {
            HastyPlay play(level, sources.layouts.at(level.layout), seed);
            ASSERT_TRUE(play.Play()) << "level " << level.id << " is locked with seed " << seed;
            ASSERT_EQ(play.wins + play.losses, 1) << "level " << level.id << ", seed " << seed;
            wins += play.wins;
            losses += play.losses;
        }
    EXPECT_GT(wins, 0);
    EXPECT_GT(losses, 0);
}
