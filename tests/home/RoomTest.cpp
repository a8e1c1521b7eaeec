/*
 * Tests rooms from their tables and saves up to the screen: what may open, what a purchase brings,
 * what a start makes of an older save, and how a room is entered, focused and tapped. Begin writes
 * small tables, empties the saved home and enters room 1; the tests then compare saved states,
 * errors and the record of what the pieces did. RoomManager and the storage are shared, so a
 * restart is played by Release and then InitStorage on the same save. Recorder::Said and Errors
 * hand over what came since they were last asked, which is why some calls throw the result away.
 */
#include "home/rooms/Room.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "assets/ResourcesManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomEvents.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "support/Rooms.h"
#include "support/Saves.h"

namespace {

using Nodes = std::vector<SmallHome::Node>;
constexpr auto reason = BiEventRovanti::ITEM_CHANGE_REASON_BUILD;

class RoomTest : public SaveTest {
protected:
    RoomTest() { Start(); }
    // A new player in his first room.
    static Room& Begin(const Nodes& nodes, const std::string& sections = {}) {
        // The tables have to be there first, because InitStorage works with them. With no saved
        // rooms and CurrentRoom 0 it treats the save as a new player's and opens room 1 with its
        // first node unlocked.
        SmallHome::ReadTables(nodes, sections);
        Home().Rooms.Clear();
        Home().CurrentRoom = 0;
        RoomManager::Instance().Release();
        RoomManager::Instance().InitStorage();
        return SmallHome::Enter();
    }
    static StorageHome& Home() { return Manager().GetStorage<StorageMain>()->HomeData; }
    // The nodes with a bubble: "400101 400103".
    static std::string Bubbles(Room& room) {
        // Worked out anew first, so that what was bought or won since the last update counts.
        room.UpdateCurrentSuggestNode();
        std::string ids;
        for (const TableRoom_Node* node : room.SuggestNodes())
            ids += (ids.empty() ? "" : " ") + std::to_string(node->id);
        return ids;
    }

    SmallHome home{{{400101, R"("node_Constraint": [0])"}}};
};

// ---- What may open ----

TEST_F(RoomTest, NodesOpenWhenWhatTheyNeedIsThere) {
    struct Case {
        std::string constraint;
        bool opens;
    };
    const std::vector<Case> cases = {
        {"[]", true},                 // Nothing is needed.
        {"null", false},              // Never.
        {"[400101]", true},           // Owned.
        {"[400101, 400109]", false},  // One of two.
        {"[400101, -6]", true},       // Paid in its panel.
        {"[400101, -7]", false},      // Of an event.
        {"[-1]", false},              // Not won.
        {"[-1, 400101]", false},
        {"[-2]", true},  // One of its pieces was won.
        {"[-2, 400109]", false},
        {"[-3]", false},  // Comes along with others.
        {"[-4]", false},
    };
    for (const Case& test : cases) {
        // 400101 is bought and 400109 isn't, so together they tell "all" from "one of them".
        // 400109 itself has no node_Constraint and gets no bubble.
        Room& room = Begin({{400101, R"("node_Constraint": [0])"},
                            {400102, R"("node_Constraint": )" + test.constraint},
                            {400109, ""}});
        room.BuyNode(400101, {});
        // Won in every case, but it matters just for those with -2; [-2, 400109] stays shut, since
        // each entry has to be met.
        Home().GainedNodeItems.Add("400102_1#a");
        EXPECT_EQ(Bubbles(room), test.opens ? "400102" : "") << test.constraint;
        if (test.constraint == "null") Forgive(testing::HasSubstr("400102 has null node constraint"));
    }
}

// ---- Buying ----

TEST_F(RoomTest, APurchaseGivesAllThatBelongsToItInOneCall) {
    // 400101 and 400102 name each other in addition_nodes, so giving what belongs along must not
    // run in a circle. 400103 waits for 400101, and 400104 is to vanish when 400101 is bought.
    Room& room =
        Begin({{400101,
                R"("node_Constraint": [0], "price": 30, "hideNode": [400104], "addition_nodes": "400102",
                            "playOtherAnimOnBuy": "400102_wave")",
                "old a b"},
               {400102, R"("node_Constraint": [-3], "node_Type": 2, "addition_nodes": "400101")", "old c d"},
               {400103, R"("node_Constraint": [400101], "autoInstallItem": "400103_2#f")", "old e f"},
               {400104, "", "old"}},
              R"("room_reward": [{"id": 7, "roomResID": 4001, "nodeAmount": 1, "content": "201,100"}])");
    Recorder::Said();
    CoinModel::Instance().AddCoin(29, reason, true);
    EXPECT_FALSE(room.PayAndBuyNode(400101, reason, {}));
    EXPECT_EQ(SmallHome::State(400101) + Recorder::Said(), "Unlock");

    CoinModel::Instance().AddCoin(1, reason, true);
    EXPECT_TRUE(room.PayAndBuyNode(400101, reason, {}));
    EXPECT_EQ(CoinModel::Instance().CoinNumber(), 0);
    EXPECT_EQ(SmallHome::State(400101), "Own 400101_1#a");
    EXPECT_EQ(SmallHome::State(400102), "Own 400102_1#c");
    // The hidden node is cleared first, then the companion changes from old to new, and its wave
    // comes last. The bought node itself isn't in the record; only its state has changed.
    EXPECT_EQ(
        Recorder::Said(),
        "400104_0#old.Clear 400102_0#old.Clear 400102_1#c.Show 400102_1#c.Choice 400102_1#c.first_confirm "
        "400102_1#c.wave");
    EXPECT_EQ(Manager().GetStorage<StorageMain>()->MailData.RoomRewards.ConvertAll([](int id) { return id; }),
              std::vector{7});
    EXPECT_EQ(Home().CurrentRoom, 1);

    // What is his is never paid for again, and gives nothing anew.
    CoinModel::Instance().AddCoin(30, reason, true);
    // The companion gets another piece than the first, so that giving it a second time would show
    // as a fall back to 400102_1#c.
    room.SetSelectedItem(400102, "400102_2#d");
    EXPECT_FALSE(room.PayAndBuyNode(400101, reason, {}));
    room.UpdateCurrentSuggestNode();
    // It has no price, so the 30 coins stay, and autoInstallItem chooses the second piece, where
    // 400101 got its first.
    EXPECT_TRUE(room.PayAndBuyNode(400103, reason, {}));
    EXPECT_EQ(CoinModel::Instance().CoinNumber(), 30);
    EXPECT_EQ(SmallHome::State(400103), "Own 400103_2#f");
    EXPECT_EQ(SmallHome::State(400102), "Own 400102_2#d");
    EXPECT_EQ(Manager().GetStorage<StorageMain>()->MailData.RoomRewards.Count(), 1);
}

// A later version has added something that comes along with a place, and a place that only a chest opens.
TEST_F(RoomTest, WhoeverHasFurnishedBeforeMissesNothingNew) {
    const SmallHome::Node first{400101, R"("node_Constraint": [0], "node_Type": 1)", "a b"};
    Room& before = Begin({first});
    before.BuyNode(400101, {});
    // Not the first piece, so a choice lost at the restart would be noticed.
    before.SetSelectedItem(400101, "400101_1#b");

    SmallHome::ReadTables(
        {{400101, R"("node_Constraint": [0], "node_Type": 1, "addition_nodes": "400102")", "a b"},
         {400102, R"("node_Constraint": [-3], "node_Type": 2)"},
         {400103, R"("node_Constraint": [-1, 400101], "node_Type": 2)"}});
    RoomManager::Instance().Release();
    RoomManager::Instance().InitStorage();
    Room& room = SmallHome::Enter();
    // 400101 is owned already, and its new companion is given at the start without a purchase.
    // 400103 still lacks its chest, gets no bubble, and as a node of type 2 doesn't keep the room
    // from being finished.
    EXPECT_EQ(SmallHome::State(400101), "Own 400101_1#b");
    EXPECT_EQ(SmallHome::State(400102), "Own 400102_1#a");
    EXPECT_EQ(Bubbles(room), "");
    EXPECT_TRUE(room.IsAllMainNodesFinished());
    EXPECT_EQ(Home().CurrentRoom, 2);

    UserData::Instance().AddDecoRewardNode(400103);
    EXPECT_EQ(Bubbles(room), "400103");
}

// Whoever has furnished the garden hears of the guest that came there later: once, since he costs diamonds.
TEST_F(RoomTest, AnOldRoomTellsOnceThatSomethingCanBePutUpThere) {
    const SmallHome::Node garden{400101, R"("node_Constraint": [0])"};
    // Starts the game again on the same save with the given tables, and tells whether room 1 is
    // announced as new.
    const auto startWith = [](const Nodes& nodes) {
        SmallHome::ReadTables(nodes);
        RoomManager::Instance().Release();
        RoomManager::Instance().InitStorage();
        return Home().NewRoomList.Contains(1);
    };
    Begin({garden}).BuyNode(400101, {});
    EXPECT_FALSE(startWith({garden}));
    const Nodes withGuest{garden, {400102, R"("node_Constraint": [-6, 400101], "node_Type": 2)"}};
    EXPECT_TRUE(startWith(withGuest));

    // The list is emptied by hand, so that the last check can tell whether the same guest is
    // announced a second time.
    Home().NewRoomList.Clear();  // He has been there.
    Room& room = SmallHome::Enter();
    EXPECT_EQ(Bubbles(room), "400102");
    EXPECT_FALSE(room.HasUnlockedNodesAtLayer(0)) << "no sign calls him who doesn't want to pay";
    EXPECT_FALSE(room.Data().HasUnlockedNodes());
    EXPECT_FALSE(startWith(withGuest));
}

TEST_F(RoomTest, AFinishedRoomOpensTheNextOneOnce) {
    Room& room = Begin(
        {{400101, R"("node_Constraint": [0])"}, {400102, R"("node_Constraint": [400101], "node_Type": 2)"}});
    // 400102 is of type 2, so 400101 alone finishes the room, and room 2 comes with its first node
    // unlocked.
    room.BuyNode(400101, {});
    EXPECT_EQ(Home().CurrentRoom, 2);
    EXPECT_EQ(RoomManager::Instance().GetRoom(2)->Data().GetNodeStatus(400201), RoomNode::Status::Unlock);

    RoomManager::Instance().GetRoom(2)->BuyNode(400201, {});
    // The changed look and the owned node are markers: opening room 2 anew would overwrite them.
    // Status 2 is owned, 1 is unlocked.
    Home().Rooms.Get(2)->RoomResID = 4012;
    room.BuyNode(400102, {});
    EXPECT_EQ(Home().Rooms.Get(2)->RoomResID, 4012);
    EXPECT_EQ(Home().Rooms.Get(2)->Nodes.Get(400201)->Status, 2);
    Forgive(testing::HasSubstr("with res 4012"));  // Nobody knows the look 4012.
}

TEST_F(RoomTest, ClearingAwayEndsOnceHoweverMuchStandsThere) {
    // No piece, one and two: the callback must neither wait for a movement that doesn't exist nor
    // come once for each piece.
    for (const char* pieces : {"", "old", "old old"}) {
        Room& room = Begin({{400101, R"("node_Constraint": [0])", pieces}});
        int cleaned = 0;
        room.BuyNode(400101, [&] { ++cleaned; });
        Frame(0.1);
        EXPECT_EQ(cleaned, 1) << pieces;
    }
}

// ---- Saves ----

// "1: 4001 400101=1 400102=2": the open rooms with their looks and the states of their nodes.
std::string Written(const StorageHome& home) {
    std::string text;
    // Nodes come in the order in which they were added to the save, not by number, hence 400102
    // before 400101 in some of the cases below.
    for (const auto& [id, room] : home.Rooms) {
        text += fmt::format("{}{}: {}", text.empty() ? "" : "; ", id, int(room->RoomResID));
        for (const auto& [node, saved] : room->Nodes) text += fmt::format(" {}={}", node, int(saved->Status));
    }
    return text;
}

TEST_F(RoomTest, SavesAreInOrderAfterEachStart) {
    struct Case {
        std::function<void()> before;
        std::string after, error = {};
    };
    const auto add = [](int id, int resource, std::vector<int> owned) {
        const auto room = Home().Rooms.Add(id);
        room->Id = id;
        room->Unlocked = true;
        room->RoomResID = resource;
        for (const int node : owned) room->Nodes.Add(node)->Status = 2;
        Home().CurrentRoom = id;
    };
    // A look of 0 is found from the owned nodes: 400201 belongs to 4002, so room 2 gets that. If
    // the first node is missing from the save it is added unlocked, as 400101=1 behind 400102=2.
    const std::vector<Case> cases = {
        {[] {}, "1: 4001 400101=1"},                         // A new player.
        {[&] { add(1, 0, {}); }, "1: 4001 400101=1"},        // Without its look it opens anew,
        {[&] { add(2, 0, {400201}); }, "2: 4002 400201=2"},  // or has that of its nodes.
        {[&] { add(1, 4001, {400102}); }, "1: 4001 400102=2 400101=1"},
        {[&] { add(1, 4001, {400101}); }, "1: 4001 400101=2"},
        // Looks that the tables have lost: a home there must be, any other room waits for its own.
        {[&] { add(1, 0, {400102}); }, "1: 4001 400102=2 400101=1"},
        {[&] { add(1, 4001, {400101}), add(99, 4012, {}); }, "1: 4001 400101=2; 99: 4012",
         "Can't find nodes for room 4012"}};
    SmallHome::ReadTables({{400101, R"("node_Constraint": [0])"}, {400102, ""}});
    for (const Case& test : cases) {
        Home().Rooms.Clear();
        Home().CurrentRoom = 0;
        test.before();
        // The second start has to leave alone what the first one put right, and to report the same
        // error once more.
        for (int start = 0; start < 2; ++start) {
            RoomManager::Instance().Release();
            RoomManager::Instance().InitStorage();
            EXPECT_EQ(Written(Home()), test.after);
            EXPECT_EQ(Errors(), test.error);
        }
    }
}

TEST_F(RoomTest, OtherProgressBringsItsOwnFurniture) {
    Room& before = Begin({{400101, R"("node_Constraint": [0])"}});
    const std::string fresh = Manager().ToJson();
    before.BuyNode(400101, {});
    ASSERT_EQ(SmallHome::State(400101), "Own 400101_1#a");

    // No Release or InitStorage follows: replacing the save has to be enough to undo the purchase,
    // and entering then shows the old piece.
    ASSERT_TRUE(Manager().ReplaceTree(fresh, 1));
    EXPECT_EQ(SmallHome::State(400101), "Unlock");
    Recorder::Said();
    SmallHome::Enter();
    EXPECT_EQ(Recorder::Said(), "400101_0#old.Show");
}

TEST_F(RoomTest, WhatIsNoLongerMadeGivesWayToTheFirstChoice) {
    Room& room = Begin({{400101, R"("node_Constraint": [0])"}});
    room.BuyNode(400101, {});
    // The save takes the id of a piece that the tables don't have. Leaving the room first makes
    // Enter put the pieces up again from the save.
    room.SetSelectedItem(400101, "400101_9#gone");
    RoomManager::Instance().ExitRoom();
    Recorder::Said();
    SmallHome::Enter();
    EXPECT_EQ(Recorder::Said(), "400101_1#a.Show");
}

// ---- On screen ----

TEST_F(RoomTest, WhoeverWantsIntoARoomIsAnsweredOnce) {
    struct Case {
        int room;
        std::string missing;  // A file.
        int arrives;
        std::string error;
    };
    // Without the room's template or its Base table he gets nowhere, but a lost icon costs just an
    // error. The numbers -1, 2 and 99 can't be entered and lead to room 1, which is open.
    const std::vector<Case> cases = {{1, "room2d_Room4001", 0, ""},  // It isn't here.
                                     {1, "Base_tile2", 0, ""},
                                     {1, "Icon4001", 1, "Icon4001"},
                                     {1, "", 1, ""},
                                     {-1, "", 1, "Enter room id Invalid:-1"},
                                     {2, "", 1, "room 2 not unlocked"},
                                     {99, "", 1, ""}};
    for (const Case& test : cases) {
        SmallHome::ReadTables({{400101, R"("node_Constraint": [0])"}}, "", test.missing);
        RoomManager::Instance().Release();
        RoomManager::Instance().InitStorage();
        // What an earlier case has loaded must go, or the file that is missing now could still be
        // found in memory.
        ResourcesManager::Instance().Clear();
        ResourcesManager::Instance().UnloadSpriteAtlasImmediateVariant("Icon4001");
        int answers = 0;
        RoomManager::Instance().PrepareRoom(test.room, [&] { ++answers; });
        for (int i = 0; i < 5; ++i) Frame(0.02);
        EXPECT_EQ(answers, 1) << test.room << test.missing;
        const Room* room = RoomManager::Instance().CurrentInRoom();
        EXPECT_EQ(room ? room->Id() : 0, test.arrives) << test.room << test.missing;
        if (!test.error.empty()) Forgive(testing::HasSubstr(test.error));
        EXPECT_EQ(Errors(), "") << test.room << test.missing;
    }
}

// Wherever the camera looks, and whatever the window's shape: what is at a point of the room lies at the
// point of the window that its bubble is given, once the camera has arrived.
TEST_F(RoomTest, BubblesLieOnTheirNodes) {
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    for (const auto [width, height] : {std::pair{1365, 768}, {1024, 768}, {1720, 720}}) {
        Renderer::Choose(Renderer::Target::Nothing, width, height);
        Room& room = Begin({{400101, R"("node_Constraint": [0])"}, {400107, R"("focusScale": 0.5)"}});
        // The distance in the window between where the camera shows the node and where the room
        // puts its bubble; the limit of 0.1 allows for rounding.
        const auto lies = [&](int id) {
            const RoomNode& node = *room.GetNode(id);
            const Vec2 seen = camera.ToScreen(node.WorldPos());
            return (seen - room.GetRoomNodeScreenPos(id)).Length();
        };
        EXPECT_LT(lies(400101), 0.1f);
        // The second focus comes 0.2 seconds after this one, in the middle of things. Eight frames
        // of 0.1 then give the camera 0.8 seconds to arrive.
        room.FocusOn(*room.GetNode(400101));
        Frame(0.2);
        room.FocusOn(*room.GetNode(400107));  // The last move counts.
        for (int i = 0; i < 8; ++i) Frame(0.1);
        EXPECT_LT(lies(400101), 0.1f);
        EXPECT_LT(lies(400107), 0.1f);
        room.FocusOff();
        // Asked before the camera has moved back: the room tells where the node is going to be, so
        // the same value must come after the move.
        const Vec2 ahead = room.GetRoomNodeScreenPos(400101);
        for (int i = 0; i < 8; ++i) Frame(0.1);
        EXPECT_LT(lies(400101), 0.1f);
        EXPECT_EQ(room.GetRoomNodeScreenPos(400101), ahead);
        Renderer::Choose(Renderer::Target::Nothing, 900, 900);  // The window gets another shape.
        Frame(0.1);
        EXPECT_LT(lies(400101), 0.1f);
    }
}

// An upright window shows a third of the room, a square one half. Whatever he turns his device to meanwhile,
// he sees the piece with something around it, and nothing beyond the room.
TEST_F(RoomTest, HeSeesWhatHeChooses) {
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    Room& room =
        Begin({{400101, R"("node_Constraint": [0])"}, {400112, ""}, {400113, R"("focusScale": 0.6)"}});
    constexpr float edge = 8.45f;
    for (const auto& node : room.AllNodes()) {
        room.FocusOn(*node);
        const float piece = node->ItemListWithOutOld().front()->WorldPosition().x;
        // The focus is set once and the window changes under it; the first shape comes again at
        // the end to show that the way back works as well.
        for (const auto [width, height] : {std::pair{1080, 1920}, {1365, 768}, {1000, 1000}, {1080, 1920}}) {
            Renderer::Choose(Renderer::Target::Nothing, width, height);
            for (int i = 0; i < 8; ++i) Frame(0.1);
            const Rect view = camera.View();
            // A square window counts as narrow here. For a piece at x = -4 the view must reach 4 +
            // 1.1 = 5.1 in a wide window and 6.4 otherwise; at x = 7 in a narrow one, 9.4 is cut
            // to 8.45.
            const float beside = width > height ? 1.1f : 2.4f;  // So far reaches half a sofa.
            const float end = std::min(std::abs(piece) + beside, edge);
            // Taken from the side of the view that lies farther out, whichever it is, because the
            // piece may stand left or right.
            EXPECT_GT(std::max(-view.x, view.Right()), end - 0.001f) << node->Id() << " in " << width;
            EXPECT_LT(std::max(-view.x, view.Right()), edge + 0.001f) << node->Id() << " in " << width;
            EXPECT_GT(view.height, 4) << node->Id() << " in " << width;
        }
    }
}

TEST_F(RoomTest, AFingerMeansThePieceInFront) {
    Room& room = Begin({{400101, R"("node_Constraint": [0])"},
                        {400102, R"("autoInstallItem": "400102_1#a")"},
                        {400103, ""}});
    for (const int id : {400101, 400102}) {
        room.BuyNode(id, {});
        // BuyNode settles that it is his; SetItem puts the chosen piece on the stage, where it can
        // be hit.
        room.SetItem(id, room.Data().GetNodeSelectedItemId(id), false);
    }
    EXPECT_EQ(room.TapTest(room.GetRoomNodeScreenPos(400101)), room.GetNode(400101));
    room.FocusOff();
    EXPECT_EQ(room.TapTest(room.GetRoomNodeScreenPos(400102)), nullptr);  // Nothing to choose.
    EXPECT_EQ(room.TapTest(room.GetRoomNodeScreenPos(400103)), nullptr);  // Old things.
    EXPECT_EQ(room.TapTest({-50000, -50000}), nullptr);
}

TEST_F(RoomTest, TheRoomGrowsOnceMoreInTheOrderOfHisPurchases) {
    Room& room = Begin({{400101, R"("node_Constraint": [0])"},
                        {400102, R"("node_Constraint": [400103])", "old"},
                        {400103, R"("node_Constraint": [400101], "hideNode": [400101])"},
                        {400104, R"("hostGroup": 1)"}});
    for (const int id : {400101, 400103, 400102, 400104}) room.BuyNode(id, {});
    room.Return2Init();
    Recorder::Said();
    room.ReviewInstall([] { Recorder::Say("end"); });
    Frame(0.1);
    // 400103 hides 400101, whose new piece is therefore cleared again in the middle. 400102 has
    // nothing but an old piece, so that is cleaned away and nothing is shown in its place.
    EXPECT_EQ(Recorder::Said(),
              "400101_0#old.Clear 400101_1#a.Show 400101_1#a.Choice 400101_1#a.first_confirm(0.3) "
              "400101_0#old.Clear 400101_1#a.Clear 400103_0#old.Clear 400103_1#a.Show 400103_1#a.Choice "
              "400103_1#a.first_confirm(0.3) 400102_0#old.clean 400102_0#old.Clear "
              // In the sub-room nobody sees it move.
              "400104_0#old.Clear 400104_1#a.Show 400104_1#a.Choice end");
}

TEST_F(RoomTest, APieceWithoutItsTemplateLeavesAnEmptyPlace) {
    const std::string square = R"([[-1, -1], [1, -1], [1, 1], [-1, 1]])";
    const std::string folder = "RoomRes/Prefabs/Room/Room4001/400101_";
    SmallHome::UseTemplates();
    // Of the three pieces only this one gets a template. Its outline reaches 1 to each side of
    // (-4, 2), so it covers x from -5 to -3 and y from 1 to 3.
    files[folder + "1#a"] = R"({"children": [{"name": "01", "at": [-4, 2], "children": [
                                   {"name": "01", "SpriteRenderer": {"outline": )" +
                            square + R"(}}, {"name": "last", "SpriteRenderer": {}}]}]})";
    SceneObject::Make("Camera").Add<Camera>();
    Room& room = Begin({{400101, R"("node_Constraint": [0])", "old a b"}});
    EXPECT_EQ(Errors(), "there is no template " + folder + "0#old");
    room.BuyNode(400101, {});
    room.SetItem(400101, "400101_2#b", true);
    EXPECT_EQ(Errors(), "there is no template " + folder + "2#b");
    // A piece that couldn't be made has nothing to play, yet it must answer, or whoever waits for
    // the confirmation would wait for ever.
    bool isConfirmed = false;
    room.GetNode(400101)->CurrentItem()->OnConfirm([&] { isConfirmed = true; });
    EXPECT_TRUE(isConfirmed);

    room.SetItem(400101, "400101_1#a", true);
    // A hundred points make one unit: (-3.1, 2.9) is just inside the outline, (-2.9, 2.9) just
    // outside.
    EXPECT_EQ(room.TapTest(room.ToScreen({-310, 290})), room.GetNode(400101));
    room.FocusOff();
    EXPECT_EQ(room.TapTest(room.ToScreen({-290, 290})), nullptr);
}

TEST_F(RoomTest, NewerLooksAreThereWhenHeComesAgain) {
    Room& room = Begin({{400101, R"("node_Constraint": [0])"}});
    // The files get a second new piece while the room is on screen. The counts below leave out the
    // old piece, so they are 1 before and 2 after he has come again.
    SmallHome::ChangeFiles({{400101, "", "old a b"}});
    EventDispatcher::Instance().DispatchEvent(RoomResDownloadFinishEvent(1));
    Frame();
    EXPECT_EQ(room.Data().ItemIds(400101).size(), 1u) << "the room on screen stays as it is";
    RoomManager::Instance().ExitRoom();
    EXPECT_EQ(SmallHome::Enter().Data().ItemIds(400101).size(), 2u);
}

TEST_F(RoomTest, APlaceIsFullWhenHeHasAllThatHeCanChoose) {
    Room& room = Begin({{400101, R"("node_Constraint": [0])", "old a b"},
                        {400102, R"("node_Constraint": [-2, 400101])", "old c d"}});
    // Of the two pieces of 400102 he has won one. With -2 just the won pieces can be chosen, so
    // that one is enough for a full place.
    Home().GainedNodeItems.Add("400102_1#c");
    EXPECT_FALSE(room.Data().NodeFullTest(400101));
    for (const int id : {400101, 400102}) room.BuyNode(id, {});
    EXPECT_TRUE(room.Data().NodeFullTest(400101));
    EXPECT_TRUE(room.Data().NodeFullTest(400102)) << "the other one he has still to win";
}

TEST_F(RoomTest, TellsHowFarItIs) {
    Room& room = Begin({{400101, R"("node_Constraint": [0], "hideNode": [400102])", "old a b"},
                        {400102, ""},
                        {400103, "", "old"}});
    const RoomData& data = room.Data();
    EXPECT_TRUE(data.Unlocked());
    EXPECT_TRUE(data.IsHidedByOthers(400102));
    EXPECT_FALSE(data.IsHidedByOthers(400101));
    EXPECT_EQ(room.GetNodeFirstItem(400101), "400101_1#a");
    EXPECT_EQ(room.GetNodeFirstItem(400103), "") << "there are only old things";
    EXPECT_EQ(Errors(), "Can't find node 400103 item");
    // Buys 400101, 400102 and 400103 in turn, as 400104 - 3 = 400101; the hidden 400102 counts as
    // well.
    for (const int left : {3, 2, 1, 0}) {
        EXPECT_EQ(data.GetUnFinishedNodeCount(), left);
        EXPECT_EQ(data.IsAllNodeFinished(), left == 0);
        if (left > 0) room.BuyNode(400104 - left, {});
    }
    Room::WaitingStatus();
    EXPECT_EQ(room.RoomStatus(), Room::Status::Waiting);
    RoomManager::Instance().ExitRoom();
    EXPECT_EQ(room.RoomStatus(), Room::Status::Out);
}

TEST_F(RoomTest, APieceThatWasAwaitedMovesAsIfJustChosen) {
    Room& room = Begin({{400101, R"("node_Constraint": [0])"}});
    RoomItem& piece = *room.GetNode(400101)->GetItem("400101_1#a");
    Recorder::Said();
    // Unlike the companions of a purchase it plays no Choice: the piece is shown and goes straight
    // to its first confirmation.
    piece.PendingReceived();
    EXPECT_EQ(Recorder::Said(), "400101_1#a.Show 400101_1#a.first_confirm");
    EXPECT_EQ(piece.WorldPosition(), Vec2(-4, 2));
    EXPECT_EQ(&piece.ViewConfig(), &room.GetNode(400101)->ViewConfig().ItemCfgs[1]);
}

TEST_F(RoomTest, ARoomCanBeSeenFromCloseByAtFirst) {
    auto& rooms = RoomManager::Instance();
    // No room has been entered yet; the callback has to come all the same, so that its caller can
    // go on.
    rooms.PlayRoomZoom([] { Recorder::Say("nowhere"); });
    EXPECT_EQ(Recorder::Said(), "nowhere");
    EXPECT_EQ(Errors(), "PlayRoomZoom Current not in Room");

    const SceneObject& stage = *Begin({{400101, R"("node_Constraint": [0])"}}).transform();
    Recorder::Said();
    rooms.PlayRoomZoom([] { Recorder::Say("there"); });
    // Each round checks first and then lets 2.1 seconds pass. After the first the scale is back at
    // 1, but the callback comes only during the second.
    for (const auto& [scale, told] : {std::pair(2.0f, ""), {1.0f, ""}, {1.0f, "there"}}) {
        EXPECT_EQ(stage.Scale().x, scale);
        EXPECT_EQ(Recorder::Said(), told);
        for (int i = 0; i < 21; ++i) Frame(0.1);
    }
}

// ---- Tables ----

TEST_F(RoomTest, TheWorldLeadsToItsRooms) {
    auto& rooms = RoomManager::Instance();
    const auto& tables = HomeDataConfigManager::Instance();
    rooms.Release();
    EXPECT_EQ(rooms.GetMaxUnlockChapterId(), 1001) << "nobody knows the player yet";
    Begin({{400101, R"("node_Constraint": [0])"}});
    Home().CurrentChapter = 1002;  // Of a later version.
    EXPECT_EQ(rooms.GetMaxUnlockChapterId(), 1002);
    EXPECT_EQ(rooms.GetCurrentChapterId(), 1001) << "that is where he is";
    EXPECT_EQ(rooms.GetUnlockRoomByResID(4001), 1);
    EXPECT_EQ(tables.GetLastRoomId(1001), 2);
    EXPECT_EQ(tables.GetLastRoomId(0), -1);
    // Asking with 0 is answered by -1 silently, while the unknown world 7 is reported. Emptying
    // the errors here keeps the two apart.
    EXPECT_EQ(Errors(), "");
    EXPECT_EQ(rooms.GetUnlockRoomByResID(4002), 0) << "it is still to come";
    EXPECT_EQ(tables.GetLastRoomId(7), -1);
    EXPECT_EQ(Errors(), "Has No Room By Res 4002\nworld 7 can't be found");
}

TEST_F(RoomTest, ARoomBeginsWithThePlacesOfItsOwnTables) {
    const std::string old = R"({"room_node": [{"id": 400101, "roomResID": 4001, "node_Constraint": [0]},
                                              {"id": 490101, "roomResID": 4901, "node_Constraint": [0]},
                                              {"id": 490102, "roomResID": 4901, "node_Constraint": [490101]},
                                              {"id": 490201, "roomResID": 4902, "node_Constraint": [-7]}]})";
    // 400101 is in both sets of tables with different constraints, so the result tells which one
    // was asked.
    SmallHome::ReadTables({{400101, R"("node_Constraint": null)"}, {400102, ""}}, "", "", old);
    const auto saved = Manager().GetStorage<StorageMain>();
    const struct {
        int choice, resource;  // 1: he has the old home.
        std::vector<int> first;
        const char* errors;
    } cases[] = {
        {2, 4001, {}, "room 4001 node 400101 has null node constraint\nroom 4001 has no first nodes"},
        {2, 4901, {490101}, ""},
        {2, 4902, {}, ""},
        {2, 4701, {}, "Can't find nodes for room 4701"},
        {1, 4001, {400101}, ""},
        {1, 4002, {400201}, ""},
    };
    // With 2 the new tables come first, and 4901 is still found in the old ones; with 1 it is the
    // other way round, as 4002 shows. 490102 needs another node and so isn't a first one. 4902
    // waits for an event and has none, without an error.
    for (const auto& [choice, resource, first, errors] : cases) {
        saved->UseOldHomeData = choice;
        EXPECT_EQ(HomeDataConfigManager::Instance().GetFirstNodes(resource), first) << choice << resource;
        EXPECT_EQ(Errors(), errors);
    }
}

TEST_F(RoomTest, OldRoomsAreAskedFirstByThoseWhoHaveThem) {
    const auto& tables = HomeDataConfigManager::Instance();
    // The old row has a price of 6 and openResource 9. Row 9 of nodeprice goes before that price,
    // so the old node costs 70 coins and the new one 5.
    SmallHome::ReadTables({{400101, R"("price": 5)"}},
                          R"("nodeprice": [{"id": 9, "price": "3,70", "price_2": "2,4"}])", "",
                          R"({"room": [{"roomID": 1, "prefabPath_ID": 4901}],
                                  "room_node": [{"id": 400101, "roomResID": 4901, "price": 6, "openResource": 9}]})");
    const auto saved = Manager().GetStorage<StorageMain>();
    saved->UseOldHomeData = 2;
    EXPECT_EQ(tables.GetRoomNode(400101)->GetCost(), (ItemPrice{ItemPriceType::Coin, 5}));
    EXPECT_EQ(tables.GetHighestPriorityRoom(1)->prefabPath_ID, 4001);
    saved->UseOldHomeData = 1;
    EXPECT_EQ(tables.GetRoomNode(400101)->GetCost(), (ItemPrice{ItemPriceType::Coin, 70}));
    EXPECT_EQ(tables.GetHighestPriorityRoom(1)->prefabPath_ID, 4901);
    EXPECT_EQ(tables.GetRoomNode(400201)->id, 400201);  // Only the new ones know it.
}

}  // namespace
