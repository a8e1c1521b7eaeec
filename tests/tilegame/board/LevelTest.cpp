/*
 * Plays levels from the first frame to the last and checks what a player would notice: when a
 * level begins, which taps count, where tiles lie, how it ends and how it looks. A test usually
 * enters a level, waits with Comes until IsPlaying holds, taps tiles or tells an event, lets time
 * pass with Play and then reads the board, LevelDataModel or the open windows. The models and
 * windows are shared singletons, so what a test sets there has to be set before the step that
 * reads it. Messages that a test provokes on purpose are named to Forgive.
 */
#include <gmock/gmock.h>

#include <random>
#include <set>
#include <string>

#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/EnergyModel.h"
#include "support/Levels.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/PathManager.h"

using testing::HasSubstr;

namespace {

// The scene asks for the start when its curtain has opened; the board is made when the display is there.
TEST_F(LevelTest, BeginsWhicheverComesFirst) {
    // The scene is loaded by hand here instead of through Enter, so that the two halves of the
    // start can be held apart.
    LevelDataModel::Instance().SetLevel(10001);
    UIManager::Instance().OpenWindow(UINameConst::UIGameMain);
    // In the first round a second passes before StartLevel, so the board waits for the request. In
    // the second round StartLevel comes one frame after loading, and the request has to be kept
    // until the board can begin.
    for (const bool isAskedFirst : {false, true}) {
        Scenes::Load("TileGameScene");
        Frame();
        if (!isAskedFirst) Play(1);
        // The board alone doesn't start the level, even when it has had a second to get ready.
        EXPECT_FALSE(IsPlaying());
        Board().StartLevel(false);
        EXPECT_TRUE(Comes(IsPlaying)) << isAskedFirst;
    }
}

TEST_F(LevelTest, ATapLeavesTheChestBehindThatIsToBeWon) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    const auto IsShown = [] {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameChestGoal) != nullptr;
    };
    UIManager::Instance().OpenWindow(UINameConst::UIGameChestGoal);
    // The window still stands after half a second, so it is the tap that takes it away within the
    // next 0.3 seconds.
    Play(0.5f);
    EXPECT_TRUE(IsShown());
    Tap(Screen::Size() / 2);
    Play(0.3f);
    EXPECT_FALSE(IsShown());
}

TEST_F(LevelTest, ABoardCanBeMadeAnewWhereItStands) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    ASSERT_TRUE(Tap(Taps(10001).front()));
    EXPECT_EQ(Board().Board().TileClickCount(), 1);
    // The order matters: ResetConfig brings the click count back to 0, InitCollectionBanner
    // follows, and play rests until StartLevel is called again. That the same first tile can be
    // tapped a second time shows that it is back on the board.
    Board().ResetConfig();
    EXPECT_EQ(Board().Board().TileClickCount(), 0);
    Board().InitCollectionBanner();
    EXPECT_FALSE(IsPlaying());
    Board().StartLevel(false);
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_TRUE(Tap(Taps(10001).front()));
}

TEST_F(LevelTest, OnlyTheFirstLevelTellsWhatTheGameIsAbout) {
    // Level 2 goes first, because nothing here closes the window that level 1 opens; the other way
    // round it would still be found for level 2.
    for (const int level : {2, 1}) {
        LevelDataModel::Instance().SetLevel(level);
        LevelDataModel::Instance().CheckFTE();
        EXPECT_EQ(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameFTE) != nullptr, level == 1);
    }
    Forgive(HasSubstr("Can't find m3 level"));  // Today's levels have other numbers.
}

// He has chosen another set of tiles while they lie before him.
TEST_F(LevelTest, TilesChangeTheirFacesAtOnce) {
    constexpr int set = 100301, wholeSet = 20, noChest = -1;
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    // A set of names tells which pictures occur on the board, whatever their number and order.
    const auto faces = [] {
        std::set<std::string> sprites;
        for (const auto* tile : Board().Owner().GetAll<SpriteRenderer>()) sprites.insert(tile->sprite.Text());
        return sprites;
    };
    const auto before = faces();
    auto& bag = InventorySubSystem::Instance();
    bag.AddTileByTileGroup(wholeSet, set, noChest, BiEventRovanti::ITEM_CHANGE_REASON_ADS);
    bag.SetCurTile(set);
    // Choosing the set in the bag doesn't touch the tiles yet; they change when the event tells
    // them to.
    EXPECT_EQ(faces(), before);
    Tell(M3GameEvent::UI_CHANGE_SKIN_THEME);
    Play(0.1f);
    EXPECT_NE(faces(), before);
}

TEST_F(LevelTest, OnlyTapsDuringPlayCount) {
    Enter(10001);
    const int tile = Taps(10001).front();
    // Waiting for a place as well as for the start makes it valid to dereference the optional in
    // the next line. The place is kept because the board may not offer it while the layers come
    // in.
    ASSERT_TRUE(Comes([&] { return IsPlaying() && Board().PlaceToTouch(tile); }));
    const Vec2 place = *Board().PlaceToTouch(tile);
    const auto taps = [] { return Board().Board().TileClickCount(); };

    // From here on the same spot is touched at the wrong times: a tap counts when finger down and
    // finger up both fall into play.
    Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
    Play(0.4f);
    ASSERT_FALSE(IsPlaying());
    Tap(place);  // While the layers come in,
    Touch::Press(0, place);
    ASSERT_TRUE(Comes(IsPlaying));
    Touch::Release(0);  // and with a finger that came down before the start.
    Play(0.1f);
    EXPECT_EQ(taps(), 0);

    // Two touches straddle the pause, one at its beginning and one at its end. Neither may count,
    // though each has one half in play.
    Touch::Press(0, place);
    Play(0.1f);
    LevelDataModel::Instance().GamePause(true);
    Play(0.1f);
    Touch::Release(0);  // Down before a pause, up during it;
    Play(0.1f);
    Touch::Press(0, place);
    Play(0.1f);
    LevelDataModel::Instance().GamePause(false);
    Play(0.1f);
    Touch::Release(0);  // and the other way round.
    Play(0.1f);
    EXPECT_EQ(taps(), 0);

    // A whole tap on the same spot counts, so the zeros above don't come from a wrong place.
    Tap(place);
    EXPECT_EQ(taps(), 1);
}

TEST_F(LevelTest, ATileSentBackLiesInItsOldPlace) {
    Enter(10001);
    const int tile = Taps(10001).front();
    ASSERT_TRUE(Comes([&] { return IsPlaying() && Board().PlaceToTouch(tile); }));
    const Vec2 place = *Board().PlaceToTouch(tile);
    // Counts the top tiles that can be selected. A tile taken away may free others, and these must
    // be covered again when it returns.
    const auto open = [] { return std::ranges::count_if(Board().Board().TopItems(), &M3Item::CanSelect); };
    const auto openBefore = open();

    Tap(tile);
    Play(1);
    EXPECT_FALSE(Board().PlaceToTouch(tile));
    Board().CollectionBanner().BackLast();
    Play(1);
    EXPECT_EQ(Board().PlaceToTouch(tile), place);
    EXPECT_EQ(open(), openBefore);
    // This is the longest the row has been, so it stays at 1 although the row is empty again.
    EXPECT_EQ(LevelDataModel::Instance().LevelRuntime().CollectionBannerMaxLength, 1);
}

// Whatever is under way when a board goes must not reach the next one.
TEST_F(LevelTest, ABoardCanGoAtAnyMoment) {
    const std::vector<int> taps = Taps(10001);
    // The third moment relies on the first three taps of the solution being alike: 0.4 seconds
    // later they must be vanishing, or the board would not go in the middle of it.
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"while the layers come in", [] { Play(0.3f); }},
        {"while a tile flies", [&] { Tap(taps[0]); }},
        {"while three vanish", [&] {
             for (int i = 0; i < 3; ++i) Tap(taps[i]);
             Play(0.4f);
             EXPECT_EQ(Board().Board().Find(taps[0])->state, M3ItemState::TweeningHide);
         }}};
    for (const auto& [name, wait] : moments) {
        SCOPED_TRACE(name);
        Enter(10001);
        // The result isn't checked; this just waits until there is a board, so that the first
        // moment falls into its very beginning.
        Comes([] { return M3GameManager::Instance() != nullptr; });
        wait();
        Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
        Play(0.05f);
        // The moment is reached twice, once before a replay and once before going home, as the two
        // ways of losing a board differ.
        wait();
        ComeHome();

        Enter(10001);
        EXPECT_TRUE(Win(10001));
        Play(2);
        // One triple for every three taps of the solution, so nine taps would make three. A triple
        // left over from an earlier board would spoil the count.
        EXPECT_EQ(Board().Board().TileCrashCount(), int(taps.size()) / 3);
        ComeHome();
    }
}

TEST_F(LevelTest, AWinLeadsToTheNextLevel) {
    Enter(10003);
    StorageManager::Instance().GetStorage<StorageM3Game>()->MainLevelCount = 2;
    ASSERT_TRUE(Win(10003));
    ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(LevelDataModel::Instance().CurrLevelID(), 10004);
}

TEST_F(LevelTest, ALossLeadsToTheSameLevelAndItIsEasier) {
    BePoor();
    Enter(10012);
    ASSERT_TRUE(Comes(IsPlaying));
    // Read before the loss, because the new try writes its own difficulty into the same field.
    const int difficulty = LevelDataModel::Instance().CurLevelFinalDiff;
    // Seven tiles that don't match fill the row, and that loses the level.
    for (int i = 0; i < 7; ++i) ASSERT_TRUE(Tap(WorstTile()));
    ASSERT_TRUE(Press(UINameConst::UIRetry, "Root/UI/ButtonRetry"));
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(LevelDataModel::Instance().CurrLevelID(), 10012);
    EXPECT_LT(LevelDataModel::Instance().CurLevelFinalDiff, difficulty);
}

TEST_F(LevelTest, EachPlayCostsEnergyAsLongAsThereIsSome) {
    EnergyModel& energy = EnergyModel::Instance();
    energy.SetEnergy(2);
    Enter(10001);
    // Energy starts at 2: entering leaves 1, the first replay 0, and the second replay begins all
    // the same and leaves 0.
    for (const int left : {1, 0, 0}) {
        ASSERT_TRUE(Comes(IsPlaying));
        EXPECT_EQ(energy.EnergyNumber(), left);
        Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
        // Gives the replay time to begin, so that the next wait doesn't take the old play for the
        // new one.
        Play(0.05f);
    }
    energy.SetEnergy(2);
    // A level of this challenge type is free, so PlayLevel leaves the 2 untouched. The type is put
    // back afterwards because the model is shared.
    LevelDataModel::Instance().LevelChallengeType = ChallengeType::TrainChallenge;
    Board().PlayLevel();
    EXPECT_EQ(energy.EnergyNumber(), 2);
    LevelDataModel::Instance().LevelChallengeType = ChallengeType::Normal;
}

TEST_F(LevelTest, ALevelThatCantBePlayedLeadsHome) {
    Enter(99);
    EXPECT_TRUE(Comes(IsAtHome));
    // Two messages belong to this: the level isn't found, and then it is refused.
    Forgive(HasSubstr("Can't find m3 level 99"));
    Forgive(HasSubstr("Level 99 can't be played"));
}

// What the game gives back then, it finds again.
TEST_F(LevelTest, ADeviceShortOfMemoryPlaysOnToTheEnd) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    // Memory runs short twice, once in the middle of play and once between the win and the button
    // that leads on.
    Program::TellLowMemory();
    EXPECT_TRUE(Win(10001));
    Program::TellLowMemory();
    EXPECT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
    EXPECT_TRUE(Comes(IsPlaying));
}

// However fast and thoughtless somebody taps, a level ends once, won or lost, and never stands still before.
TEST_F(LevelTest, FastTapsAlwaysLeadToOneEnd) {
    BePoor();
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    int wins = 0, losses = 0;
    auto& events = EventDispatcher::Instance();
    events.AddEvent(M3GameEvent::M3_GAME_VICTORY, [&](const BaseEvent&) { ++wins; });
    events.AddEvent(M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT, [&](const BaseEvent&) { ++losses; });

    // Without a seed of its own the generator gives the same numbers in every run, so a failure
    // can be repeated.
    std::minstd_rand random;
    for (int round = 1; round <= 60; ++round) {
        ASSERT_TRUE(Comes(IsPlaying));
        // The limit of 3000 frames is 50 seconds of play. A level that stands still then fails at
        // the count below instead of hanging the test.
        for (int frame = 0; IsPlaying() && frame < 3000; ++frame) {
            const auto& open = Board().Board().TopItems();
            // With no tile open the id is 0, which also keeps the remainder from being taken by
            // zero.
            const int tile = open.empty() ? 0 : open[random() % open.size()]->id;
            // Three fingers take turns, and a finger stays down for two frames: in frame 5 finger
            // 0, which came down in frame 3, goes up before finger 2 comes down. So touches
            // overlap, as with hasty hands.
            Touch::Release((frame + 1) % 3);
            if (const auto place = Board().PlaceToTouch(tile)) Touch::Press(frame % 3, *place);
            Play(1 / 60.0f);
        }
        Play(1.5f);
        // After round 3 there must be three ends in all. A level that ended twice or not at all
        // breaks the sum at once.
        ASSERT_EQ(wins + losses, round) << "level " << LevelDataModel::Instance().CurrLevelID();
        if (LevelDataModel::Instance().LevelResult().LevelResultStr == LevelResultVO::STRING_RESULT_PASS)
            ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
        else
            ASSERT_TRUE(Press(UINameConst::UIRetry, "Root/UI/ButtonRetry"));
        Play(0.3f);
    }
    // Without both kinds of end the rounds would have tried just one of the two ways on.
    EXPECT_GT(wins, 0);
    EXPECT_GT(losses, 0);
}

// A set of tiles may dress seats, background and panels. What its skin doesn't name stays as it is.
TEST_F(LevelTest, TilesBringTheirSeatsAndTheirBackground) {
    std::string table = *Resources::Read(PathManager::HomeDataConfigPath, ResourceKind::Table);
    // Nine is the length of the empty list with its key, so the new list takes its place exactly.
    // If the table lacked that text, find would return npos and replace would throw.
    table.replace(table.find(R"("skin":[])"), 9,
                  R"("skin": [{"id": 7, "bar_img": "seat", "bg_img": "beach", "ui_bg": "Match3,beach",
                      "uilevelinfo_text": "8A5A2BCC"},
                     {"id": 8, "bg_img": "lost", "ui_bg": "beach"}])");
    const std::string sprite = R"({"page": 0, "rect": [0, 0, 1, 1], "size": [1, 1]})";
    // The table and the atlas must be in place before InitConfigs and Atlases::Load read them.
    files[PathManager::HomeDataConfigPath] = table;
    files["Atlases/Match3"] =
        R"({"pages": ["Match3.png"], "sprites": {"seat": )" + sprite + R"(, "beach": )" + sprite + "}}";
    files["Atlases/Match3.png"] = Pixels{1, 1, {255, 255, 255, 255}}.ToPng();
    HomeDataConfigManager::Instance().InitConfigs();
    ASSERT_TRUE(Atlases::Load("Match3"));

    // Writes the looks in a fixed order: panel, tray behind the seats, seat, shade of the row,
    // background and colour of the title. A dash means that the background is switched off.
    const auto looks = [] {
        const SceneObject& row = *Board().m_CollectionBannerTr;
        const Image& beach = *Board().m_SkinBG;
        const Label& title =
            *UIGameMainController::Instance()->Owner().GetAt<Label>("Root/LeftGroup/UILevelInfo/Text");
        const SceneObject& panel =
            *UIGameMainController::Instance()->Owner().Find("Root/LeftGroup/UITarget/UIBg");
        return panel.GetAll<Image>().front()->sprite.Text() + " " + row.GetAt<Image>("Back")->sprite.Text() +
               " " + row.GetAt<Image>("Seat")->sprite.Text() + " " +
               row.GetAt<Image>("Mask/Image")->sprite.Text() + " " +
               (beach.Owner().IsActive() ? beach.sprite.Text() : "-") + " " + WriteColour(title.colour);
    };
    // Skin 0 isn't among the new entries and shows the usual looks. Skin 7 changes panel, seat,
    // background and title but names no tray or shade, so these stay; its "Match3,beach" becomes
    // Match3/beach. Skin 8 names a missing picture and a panel without an atlas, and looks like
    // skin 0.
    const std::pair<int, const char*> cases[] = {
        {0,
         "UICommonAtlas/ui_panel UICommonAtlas/ui_tray UICommonAtlas/ui_seat UITileAtlas/row_shade - "
         "#FFFFFF"},
        {7, "Match3/beach UICommonAtlas/ui_tray Match3/seat UITileAtlas/row_shade Match3/beach #8A5A2BCC"},
        {8,
         "UICommonAtlas/ui_panel UICommonAtlas/ui_tray UICommonAtlas/ui_seat UITileAtlas/row_shade - "
         "#FFFFFF"}};
    for (const auto& [skin, expected] : cases) {
        StorageManager::Instance().GetStorage<StorageM3Game>()->IngameSkinID = skin;
        Enter(10001);
        ASSERT_TRUE(Comes(IsPlaying));
        EXPECT_EQ(looks(), expected);
        ComeHome();
    }
    Forgive(HasSubstr("lost"));
    Atlases::Unload("Match3");
}

// Every shape of window shows all seats and tiles, nothing over the other, with room for the buttons; also
// when it changes in the middle of a level.
TEST_F(LevelTest, FitsEveryWindow) {
    for (const int level : {10008, 10011, 10020}) {  // The last two are the highest board and the widest.
        Enter(level);
        // Two tiles go to the seats, so that the check for overlapping below meets tiles in the
        // row as well as tiles on the board.
        for (const int i : {0, 1}) ASSERT_TRUE(Tap(Taps(level)[i]));
        Play(0.5f);
        for (const Vec2 size :
             {Vec2{1365, 768}, {1024, 768}, {1280, 1024}, {1720, 720}, {800, 450}, {600, 1000}}) {
            SCOPED_TRACE(testing::Message() << level << " in " << size.x << " x " << size.y);
            // The sizes follow one another in the same level, so each layout has to come from the
            // change itself and not from a new start.
            Resize(int(size.x), int(size.y));
            Play(0.05f);
            const Rect view = Board().m_GameCamera->View();
            const Rect seats = Board().m_CollectionBannerTr->Rectangle()->WorldArea();
            // A twelfth of the width stays free on the left of the seats, and below on the right
            // of the tiles: in a view 24 wide, that is 2 on either side.
            EXPECT_GT(seats.x, view.x + view.width / 12);
            EXPECT_GT(seats.y, view.y);
            EXPECT_LT(seats.Top(), view.Top());
            for (const M3ItemView* tile : Board().m_LayerRootTr->GetAll<M3ItemView>()) {
                const Vec3 at = tile->Owner().Position();
                // The body's scale in the world is taken as the width of the tile. With a scale of
                // 0.8 at x = 1 the area reaches from 0.6 to 1.4.
                const float half = tile->m_Body->ToWorld().xx / 2;
                const Rect area{at.x - half, at.y - half, 2 * half, 2 * half};
                EXPECT_GE(area.y, view.y);
                EXPECT_LE(area.Top(), view.Top());
                EXPECT_LT(area.Right(), view.Right() - view.width / 12);
                // Works both ways: a tile in the row must lie on the seats, and a tile elsewhere
                // must not touch them.
                EXPECT_EQ(seats.Overlaps(area), tile->Item()->state == M3ItemState::InBanner);
            }
        }
        ComeHome();
    }
}

}  // namespace
