/*
 * Plays real levels to see what props and revives do to the board, and when they are refused. The
 * helpers use a prop, fill the row, or compare the board with its rules, while the tests let game
 * time pass between the steps, as much of the help takes a while. The last test plays at random
 * and counts outcomes through events. Most tests wait for CanPlay before they act.
 */
#include <gmock/gmock.h>

#include <random>

#include "core/events/EventDispatcher.h"
#include "engine/ui/Touch.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

using testing::HasSubstr;

namespace {

// One number serves both as the prop and as the ResourceId that pays for it.
enum Prop { Back = 1, Match, Shuffle };

// A player who gets help: props without end, and revives from the test alone, since he can't pay for any.
class HelpTest : public LevelTest {
protected:
    HelpTest() {
        for (const int prop : {Back, Match, Shuffle}) UserData::Instance().SetRes(ResourceId(prop), 100);
        BePoor();
    }

    // Whether the prop was taken, and did something.
    static bool Use(int prop) {
        const int before = UserData::Instance().GetRes(ResourceId(prop));
        bool isUsed = false;
        M3GameHelper::UseGameProp(
            prop, [&isUsed] { isUsed = true; }, false);
        // A refused prop must cost nothing: isUsed counts as 0 or 1, so 100 become 99 or stay 100.
        // The callback has to come before UseGameProp returns to be seen here.
        EXPECT_EQ(UserData::Instance().GetRes(ResourceId(prop)), before - isUsed);
        return isUsed;
    }
    static const M3GameCollectionBanner& Row() { return Board().Board().Banner(); }
    static bool IsMasked() {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UITouchMask) != nullptr;
    }

    // Taps until the row reports that it will overflow, then waits until play has stopped. A
    // failed ASSERT leaves this helper alone; the calling test goes on.
    static void FillRow() {
        while (!Row().WillOverflow()) ASSERT_TRUE(Tap(WorstTile()));
        ASSERT_TRUE(Comes([] { return !IsPlaying(); }));
        Play(0.1f);
    }
    // Keyed by the tile's id, so that the same tile can be compared before and after a revive.
    static std::map<int, int> KindsOnBoard() {
        std::map<int, int> kinds;
        for (const M3Item* tile : Board().Board().TilesOnBoard()) kinds[tile->id] = tile->kind;
        return kinds;
    }
    // One letter for each tile in the board's order, kind 0 being 'A' and kind 2 'C'. Two texts
    // differ when a kind has changed places.
    static std::string Faces() {
        std::string faces;
        for (const M3Item* tile : Board().Board().TilesOnBoard()) faces += char('A' + tile->kind);
        return faces;
    }
    // Each tile lies where the rules say, is as bright as they say, and answers a tap when they say.
    static void ExpectTheBoardToShowItsRules() {
        for (const M3ItemView* view : Board().m_LayerRootTr->GetAll<M3ItemView>()) {
            const M3Item& tile = *view->Item();
            // A tile that is being hidden is in between two states, and the rules below don't hold
            // for it.
            if (tile.state == M3ItemState::TweeningHide) continue;
            SCOPED_TRACE(tile.id);
            // Tiles in the row lie elsewhere, so their place isn't compared; the other checks hold
            // for them as well.
            if (tile.IsOnBoard()) EXPECT_EQ(view->Owner().LocalPosition(), Vec3(tile.x, tile.y, tile.z));
            EXPECT_EQ(view->m_Body->LocalPosition(), Vec3());
            EXPECT_EQ(view->m_MaskImage->colour.a, tile.state == M3ItemState::Overlap ? 1 : 0);
            EXPECT_EQ(Board().PlaceToTouch(tile.id).has_value(), tile.CanSelect());
        }
    }
};

TEST_F(HelpTest, APropThatWouldDoNothingIsKept) {
    Enter(10012);
    ASSERT_TRUE(Comes(CanPlay));
    EXPECT_FALSE(Use(Back)) << "nothing is seated";
    ASSERT_TRUE(Tap(WorstTile()));
    // None of the three may act before the tapped tile has landed, which the second of play below
    // allows for.
    for (const int prop : {Back, Match, Shuffle}) EXPECT_FALSE(Use(prop)) << "a tile flies";
    Play(1);
    EXPECT_TRUE(Use(Back));
    Forgive(HasSubstr("bi item 1"));  // Analytics don't know this one.
    Play(0.3f);
    // The refusal is about time, not about a lack of tiles: the same prop is taken a second later.
    EXPECT_FALSE(Use(Match)) << "so soon after another one";
    Play(1);
    EXPECT_FALSE(Use(Back)) << "the last one lies on the board again";
    EXPECT_TRUE(Use(Match));
    EXPECT_FALSE(Use(Match));
    // Waits until the matched tiles are gone, so that there is nothing left to take back.
    ASSERT_TRUE(Comes([] { return Board().Board().TileCrashCount() == 1; }));
    EXPECT_FALSE(Use(Back)) << "the last one has vanished";
}

TEST_F(HelpTest, AShuffleKeepsThePlayerWaitingOnlyForItsWhirl) {
    Enter(10012);
    ASSERT_TRUE(Comes(CanPlay));
    ASSERT_TRUE(Tap(WorstTile()));
    Play(1);
    const std::string before = Faces();
    // By tile id, to show at the end that the views stay where they were while the faces change.
    std::map<int, Vec3> places;
    for (const M3ItemView* view : Board().m_LayerRootTr->GetAll<M3ItemView>())
        places[view->Item()->id] = view->Owner().Position();

    ASSERT_TRUE(Use(Shuffle));
    Play(1);
    EXPECT_FALSE(CanPlay());
    EXPECT_TRUE(IsMasked());
    // The whirl still masks the board after 1 s and has to be over after 2.2 s.
    Play(1.2f);
    EXPECT_TRUE(CanPlay());
    EXPECT_FALSE(IsMasked());
    EXPECT_NE(Faces(), before);
    for (const M3ItemView* view : Board().m_LayerRootTr->GetAll<M3ItemView>())
        EXPECT_EQ(view->Owner().Position(), places[view->Item()->id]);
}

// The first revive clears the row; later ones shuffle the board besides.
TEST_F(HelpTest, ALostLevelGoesOnAsOftenAsThePlayerWants) {
    Enter(10012);
    ASSERT_TRUE(Comes(CanPlay));
    for (const int time : {1, 2, 3}) {
        SCOPED_TRACE(time);
        FillRow();
        const std::map<int, int> before = KindsOnBoard();
        M3GameHelper::Resurrect();
        // The second call comes before any frame has passed.
        if (time == 3) M3GameHelper::Resurrect();  // Asked twice, it is done once.
        Play(0.5f);
        EXPECT_TRUE(IsMasked());
        Play(8);  // Lamps light up, tiles go back, others come.
        ASSERT_TRUE(Comes(CanPlay));
        ASSERT_TRUE(Comes([] { return Row().IsAtRest(); }));
        EXPECT_FALSE(IsMasked());
        EXPECT_FALSE(Row().HasTiles());
        const std::map<int, int> after = KindsOnBoard();
        // Counts just tiles that were on the board both times and show another kind. Those that
        // came back from the row or left the board say nothing about a shuffle.
        const auto isAnother = [&](const auto& tile) {
            return after.contains(tile.first) && after.at(tile.first) != tile.second;
        };
        // After the first revive no such tile may be found; after the second and the third there
        // has to be one.
        EXPECT_EQ(std::ranges::any_of(before, isAnother), time > 1);
    }
}

TEST_F(HelpTest, WheneverItRestsTheBoardShowsItsRules) {
    // The moves build on each other on one board: "and back" returns the tile that the move before
    // it has seated. It calls the row directly and so spends no prop.
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"at first", [] {}},
        {"a tile in the row", [] { ASSERT_TRUE(Tap(WorstTile())); }},
        {"and back", [] { Board().CollectionBanner().BackLast(); }},
        {"a magnet", [] { EXPECT_TRUE(Use(Match)); }},
        {"a whirl", [] { EXPECT_TRUE(Use(Shuffle)); }},
        {"a second chance", [] {
             FillRow();
             M3GameHelper::Resurrect();
             Play(8);
         }}};
    for (const int level : {10009, 10012, 10043}) {
        Enter(level);
        for (const auto& [name, move] : moves) {
            SCOPED_TRACE(testing::Message() << level << ": " << name);
            ASSERT_TRUE(Comes(CanPlay));
            move();
            // Six frames let the move begin; without them the wait below could end on the board as
            // it was before.
            Play(0.1f);
            ASSERT_TRUE(Comes([] { return CanPlay() && Row().IsAtRest(); }));
            Play(1);
            ExpectTheBoardToShowItsRules();
        }
        ComeHome();
    }
}

// Whoever leaves in the middle takes neither a mask nor a pause along, nor a light over a tile.
TEST_F(HelpTest, ABoardCanGoInTheMiddleOfHelp) {
    // Each entry starts some help and returns while it is still going on, so that the level can be
    // left at that point.
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"in a whirl", [] { EXPECT_TRUE(Use(Shuffle)); }},
        {"while tiles go back",
         [] {
             FillRow();
             M3GameHelper::Resurrect();
         }},
        {"while others are fetched", [] {
             FillRow();
             M3GameHelper::Resurrect();
             // Goes on until a "Halo" is there, so that the replay meets one and has to remove it.
             ASSERT_TRUE(Comes([] { return SceneObject::FindActive("Halo") != nullptr; }));
         }}};
    Enter(10012);
    for (const auto& [name, help] : moments) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(Comes(CanPlay));
        help();
        Play(0.8f);
        // Proves that the help is still under way after 0.8 s; otherwise the checks after the
        // replay would show nothing.
        EXPECT_TRUE(IsMasked());
        Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
        // Three frames are enough for the replay to take mask and lights away. The next round goes
        // on with the level it has started.
        Play(0.05f);
        EXPECT_FALSE(IsMasked());
        EXPECT_FALSE(SceneObject::FindActive("Halo"));
    }
    ASSERT_TRUE(Comes(CanPlay));
    EXPECT_TRUE(Use(Shuffle));
    ComeHome();
    // Longer than a whirl takes, so whatever it might still do after the board has gone would come
    // up here.
    Play(3);
    EXPECT_FALSE(IsMasked());
}

// Taps, props and revives without any sense, on every kind of level: each play has one outcome, and stands
// still nowhere before it.
TEST_F(HelpTest, AnyPlayHasOneOutcome) {
    int wins = 0, offers = 0;
    auto& events = EventDispatcher::Instance();
    events.AddEvent(M3GameEvent::M3_GAME_VICTORY, [&](const BaseEvent&) { ++wins; });
    // Both events count as an offer to revive, as a level can be lost by a full row or by time.
    for (const char* offer : {M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT, M3GameEvent::M3_TIME_UP})
        events.AddEvent(offer, [&](const BaseEvent&) { ++offers; });

    // Keeps its default seed, so each run makes the same choices and a failure comes again.
    std::minstd_rand random;
    const auto step = [&] {
        if (!CanPlay()) return Play(1 / 60.0f);
        const int chance = int(random() % 200);
        // Chances 0 to 3 of 200 use a prop, one step in fifty on average. They give the props 1,
        // 2, 3 and 1, so the first comes twice as often as the others.
        if (chance < 4) M3GameHelper::UseGameProp(chance % 3 + 1, {}, true);
        const auto& open = Board().Board().TopItems();
        const int tile = open.empty() ? 0 : open[random() % open.size()]->id;
        if (const auto place = Board().PlaceToTouch(tile)) Tap(*place);
        // Passes 0 to 9 frames, so the next step may come while a tile is still flying.
        Play(float(random() % 10) / 60);
    };
    for (const int level : {10001, 10010, 10021, 10030, 10031}) {
        SCOPED_TRACE(level);
        Enter(level);
        ASSERT_TRUE(Comes(CanPlay));
        const int winsBefore = wins;
        // Up to four rounds, each ending with a win or an offer. An offer is taken up, the fourth
        // one as well, so a level may still be running after the loop.
        for (int revives = 0; wins == winsBefore && revives < 4; ++revives) {
            const int before = offers;
            for (int i = 0; i < 5000 && wins == winsBefore && offers == before; ++i) step();
            // A round that stands still for 5000 steps gives 0, and one that is both won and lost
            // gives 2; either fails.
            ASSERT_EQ((wins - winsBefore) + (offers - before), 1);
            if (offers > before) M3GameHelper::Resurrect();
        }
        // A level that wasn't won in four rounds is given up here, so that it is over before the
        // checks below.
        if (wins == winsBefore) LevelDataModel::Instance().GameFailed();
        Play(8);  // Whatever is still under way.
        // The count is taken again after 8 s, so a victory that is told twice shows up even when
        // it comes late.
        EXPECT_LE(wins, winsBefore + 1);
        EXPECT_FALSE(CanPlay());
        EXPECT_FALSE(IsMasked());
        ComeHome();
    }
    // Without a single win on the five levels, the checks on winning would have had nothing to
    // look at.
    EXPECT_GT(wins, 0);
}

}  // namespace
