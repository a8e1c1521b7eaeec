/*
 * Plays the furnishing of a room as a player would: he taps bubbles, pays with coins, diamonds or
 * videos, tries pieces, keeps them or walks away. The fixture brings each test home with an
 * altered furniture table, and Place() sums up the open panels in one word that the tests compare.
 * Tap() presses a button by its path in the decoration window, while Play() and Comes() let the
 * game run on, so a test waits for SeesHome() before it starts on something new. What stands in
 * the room and what is saved are checked apart, since they differ while he is choosing.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <random>

#include "core/events/EventDispatcher.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/draw/Camera.h"
#include "engine/system/Program.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "home/view/spare/ExperienceLabel.h"
#include "protocol/profile.pb.h"
#include "scenes/ClientMgr.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageHome.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Game.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UITransitionController.h"

using testing::HasSubstr;

namespace {

// Ids of rows in the room_node table. Tables() alters six of them and adds the row of the piano
// itself.
constexpr int sofa = 400101, rug = 400102, table = 400103, boxes = 400105, shelf = 400109,
              television = 400110, piano = 400190;

// A new player in the real living room, where some places are open from the start and cost otherwise. The
// room's files know nothing of a piano.
class DecorationTest : public GameTest {
protected:
    // The tables go to the base class, so they are in place before ComeHome() runs. EXPECT is used
    // because the ASSERT macros return and cannot stand in a constructor.
    DecorationTest() : GameTest(Files{{"Configs/Home/homedata", Tables()}}) {
        ComeHome();
        EXPECT_TRUE(Comes(SeesHome));
    }

    // Takes the real table and changes only what the tests depend on. The path is relative, so the
    // tests have to run from the folder that holds build/; without the file, parse throws.
    static std::string Tables() {
        std::ifstream file("build/pack.assets/Configs/Home/homedata.json");
        auto tables = nlohmann::json::parse(file);
        // The tests count on these prices: 100 coins for the shelf, 5 diamonds for the table, 2
        // videos for the television, nothing for the sofa, the rug and the boxes. Change one here
        // and the sums below no longer fit.
        const std::map<int, nlohmann::json> changed = {
            {rug,
             {{"node_Constraint", nlohmann::json::array()},
              {"price", 0},
              {"autoInstallItem", "400102_rings"}}},
            {table, {{"node_Constraint", {-6}}, {"openResource", 101}, {"price", 5}}},
            {television, {{"node_Constraint", {-6}}, {"openResource", 1}, {"price", 2}}},
            {sofa, {{"price", 0}}},
            {boxes, {{"node_Constraint", nlohmann::json::array()}, {"price", 0}}},
            {shelf, {{"node_Constraint", nlohmann::json::array()}, {"price", 100}}}};
        // update() replaces only the keys named above, and the rest of the row stays as it is in
        // the real table.
        for (auto& row : tables["room_node"])
            if (const auto change = changed.find(row["id"]); change != changed.end())
                row.update(change->second);
        tables["room_node"].push_back({{"id", piano},
                                       {"roomResID", 4001},
                                       {"node_Constraint", {0}},
                                       {"openResource", 201},
                                       {"price", 1}});
        return tables.dump();
    }

    // Needs UIDecorationMain to be open, since the result is dereferenced at once. Tests that
    // close the window must open it again before they use Tap(), Place() or SeesHome().
    static SceneObject& Window() {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIDecorationMain)->Owner();
    }
    static void Tap(const std::string& button) { Window().Get<UIWindow>()->SimulateButtonClick(button); }
    static void TapBubble(int node) {
        Tap("ScreenOrigin/FurniturePointButton_" + std::to_string(node) + "/PlaceBg");
    }
    // Whether he sees the whole home again, without a curtain, and the play button stands in its place.
    static bool SeesHome() {
        // The screen can be missing while scenes change, which simply counts as no, so Comes() can
        // go on asking. The bar has to stand at exactly 0: while it still slides, he is not home
        // yet.
        const auto* screen = UIMainGroupController::Instance();
        return screen && UIMainGroupController::ButtonClickEnable && Place() == "home" &&
               !UITransitionController::CurInstance() &&
               screen->Owner().Find("Root/Bottom")->Rectangle()->Anchored().y == 0;
    }
    // What he is asked for now.
    static std::string Place() {
        // The order decides when several are open: the price goes before the choice, and both
        // before a tip. "waiting" means that he is still decorating but none of these is open, as
        // when coins fly or a piece settles.
        if (Window().Find("NodePurcharse")->IsActive()) return "price";
        if (Window().Find("SelectUI")->IsActive()) return "choice";
        if (UIManager::Instance().GetOpenedWindowByPath(UINameConst::UITipBox)) return "tip";
        return UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Decorating
                   ? "waiting"
                   : "home";
    }
    // This is the saved piece. The one that stands in the room is CurrentItem(), and it can be
    // another while he tries things.
    static std::string Chosen(int node) {
        return RoomManager::Instance().CurrentInRoom()->Data().GetNodeSelectedItemId(node);
    }
    static bool IsOwned(int node) {
        return RoomManager::Instance().CurrentInRoom()->Data().IsNodeOwned(node);
    }
    static int Coins() { return CoinModel::Instance().CoinNumber(); }
};

TEST_F(DecorationTest, APlaceWaitsForItsFiles) {
    // The data has unlocked the piano, so a lock is not why it lacks a bubble. The sofa shows that
    // bubbles have been made at all.
    EXPECT_TRUE(RoomManager::Instance().CurrentInRoom()->Data().IsNodeUnlocked(piano));
    EXPECT_TRUE(Window().Find("ScreenOrigin/FurniturePointButton_" + std::to_string(sofa)));
    EXPECT_FALSE(Window().Find("ScreenOrigin/FurniturePointButton_" + std::to_string(piano)));
}

// ---- What a tap on a bubble leads to ----

TEST_F(DecorationTest, EachBubbleLeadsToWhatItsPlaceNeeds) {
    struct Case {
        const char* place;
        int node;
        std::string first;  // What the tap leads to at once.
        bool isBought;
    };
    // All cases share one game, so their order matters. The sofa has to come last: its choice
    // outlives CancelSelect(), and the next case could not begin from home.
    for (const auto& [place, node, first, isBought] : std::vector<Case>{
             {"one that costs coins", shelf, "price", false},
             {"one that is paid in its panel", table, "choice", false},
             {"one that videos pay for", television, "choice", false},
             {"a free one with a piece of its own", rug, "home", true},
             {"free things to clear away", boxes, "waiting", true},
             {"a free one with a choice", sofa, "choice", true},
         }) {
        EXPECT_TRUE(Comes(SeesHome)) << "before " << place;
        TapBubble(node);
        // No time is played after the tap, so this is what the tap itself has done.
        EXPECT_EQ(Place(), first) << place;
        EXPECT_EQ(IsOwned(node), isBought) << place;
        // Ends the price or the choice of a place that is not paid for, which brings the next case
        // home.
        UIDecorationMainController::CancelSelect();
    }
    EXPECT_EQ(Place(), "choice") << "something has to stand at a place that was just bought";
    // Tables() names this piece as the autoInstallItem of the rug, so it is saved without a
    // choice.
    EXPECT_EQ(Chosen(rug), "400102_rings") << "what is shown is what is saved";
    Tap("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
    EXPECT_TRUE(Comes([] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::Mail); }))
        << "the room has written to him";
    UIManager::Instance().CloseWindow(UINameConst::Mail, true);
    EXPECT_TRUE(Comes(SeesHome));

    UIDecorationMainController::SetPreview(true);
    EXPECT_FALSE(Window().Find("ScreenOrigin/FurniturePointButton_400105")->IsActive())
        << "where the boxes stood is nothing to furnish";
    // Tables() leaves 400108 alone, so it is still locked, and a tap on it explains instead of
    // selling.
    Tap("ScreenOrigin/FurniturePointButton_400108/LockedPlaceBg");
    EXPECT_EQ(Place(), "tip");
}

// The purse and its buttons can be tapped meanwhile, and come back when the window goes.
TEST_F(DecorationTest, AWindowOverTheChoiceEndsIt) {
    // Nothing is paid for the table here, so the second window finds the same choice as the first.
    for (const char* window : {UINameConst::UILikeUs, UINameConst::UIMasterCard}) {
        TapBubble(table);
        EXPECT_EQ(Place(), "choice");
        UIManager::Instance().OpenWindow(window);
        Play(1);
        UIManager::Instance().CloseWindow(window, true);
        EXPECT_TRUE(Comes(SeesHome)) << window;
    }
}

// ---- Money ----

TEST_F(DecorationTest, APlaceIsPaidForOnceAndOnlyByWhoHasThePrice) {
    const std::string buy = "NodePurcharse/BuyGroup/BuyButton";
    // One coin less than the shelf costs. The attempt opens a message and takes nothing, and the
    // price stays open behind it, so the next purchase needs no new tap on the bubble.
    CoinModel::Instance().SetCoin(99, true);
    TapBubble(shelf);
    Tap(buy);
    Play(0.5f);
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBoxWithTexture));
    EXPECT_TRUE(UIManager::Instance().CloseWindow(UINameConst::UIMsgBoxWithTexture, true));
    EXPECT_EQ(Coins(), 99);

    CoinModel::Instance().SetCoin(100, true);
    Tap(buy);
    // The coins are taken only when they have flown. After 0.3 seconds they are still on their
    // way, so cancelling has to stop the payment; the 3 seconds after it would bring a late one to
    // light.
    Play(0.3f);
    UIDecorationMainController::CancelSelect();  // While the coins fly.
    Play(3);
    EXPECT_EQ(Coins(), 100) << "he has changed his mind";
    EXPECT_TRUE(SeesHome());

    TapBubble(shelf);
    // Three taps with no time between them have to count as one purchase: 100 - 100 = 0, and the
    // choice opens as after a single tap.
    for (int tap = 0; tap < 3; ++tap) Tap(buy);
    EXPECT_TRUE(Comes([] { return Place() == "choice"; }));
    EXPECT_EQ(Coins(), 0);
    EXPECT_TRUE(IsOwned(shelf));
}

TEST_F(DecorationTest, FurnitureCanBeDraggedToItsPlace) {
    // The window is opened anew after the flag is set, so that the price panel comes up in the
    // form that can be dragged.
    UINodePurcharsePanel::m_UseDrag = true;
    UIManager::Instance().CloseWindow(UINameConst::UIDecorationMain, true);
    Play(0.5f);
    UIManager::Instance().OpenHomeWindow(UINameConst::UIDecorationMain, {true});
    // Moves a finger from the drag object by the given way on the screen, in ten steps of 0.02
    // seconds; step 5 is halfway. The start is measured on each call. A failed ASSERT leaves only
    // this lambda, not the test.
    const auto drag = [](Vec2 by) {
        const auto from = Touch::PlaceOn(*Window().Find("NodePurcharsePanel/DragButton/DragObject"));
        ASSERT_TRUE(from);
        const Vec2 to = *from + by;
        Touch::Press(0, *from);
        for (int step = 1; step <= 10; ++step) {
            Play(0.02f);
            Touch::Move(0, *from + (to - *from) * (float(step) / 10));
        }
        Play(0.02f);
        Touch::Release(0);
        Play(0.1f);
    };
    const auto toCircle = [] {
        // Turns the way from the button to its target into a distance on the screen. Taking away
        // the picture of the origin removes the camera's own offset, which would otherwise be
        // added to the way.
        const Vec3 way = Window().Find("NodePurcharsePanel/TargetPos")->Position() -
                         Window().Find("NodePurcharsePanel/DragButton")->Position();
        return UIRoot::Instance().mUICamera->ToScreen(way) - UIRoot::Instance().mUICamera->ToScreen({});
    };
    CoinModel::Instance().SetCoin(100, true);
    TapBubble(shelf);
    Play(0.5f);
    // Too short a way to reach the target: the object goes back, nothing is paid, and it can be
    // dragged again.
    drag({40, 0});
    Play(3);
    EXPECT_EQ(Coins(), 100) << "it has returned";
    drag(toCircle());
    EXPECT_TRUE(Comes([] { return Place() == "choice"; }));
    EXPECT_EQ(Coins(), 0);
    EXPECT_TRUE(IsOwned(shelf));
}

TEST_F(DecorationTest, DiamondsBuyAPlaceWithItsFirstPiece) {
    // One less than the 5 that the table costs. The attempt ends the choice, which is why the
    // bubble is tapped again below.
    DiamondModel::Instance().SetDiamondNumber(4);
    TapBubble(table);
    Tap("SelectUI/SelectFurnituresGroup/BuyButton");
    EXPECT_TRUE(Comes(SeesHome)) << "too few";
    DiamondModel::Instance().SetDiamondNumber(6);
    TapBubble(table);
    Tap("SelectUI/SelectFurnituresGroup/FurnituresLayout/FurnitureItem2");
    Tap("SelectUI/SelectFurnituresGroup/BuyButton");
    // 6 - 5 = 1, so the price was taken, and only once.
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 1);
    EXPECT_TRUE(IsOwned(table));
    EXPECT_THAT(Chosen(table), HasSubstr("400103_chest"));
    EXPECT_TRUE(Comes(SeesHome));
}

// He can have left the strip by the time that a video ends.
TEST_F(DecorationTest, VideosBuyAPlaceOneByOne) {
    // isReady decides whether the watch button is offered, and asked collects the callbacks, so
    // the test itself says when a video ends and whether it was watched.
    Videos videos;
    videos.isReady = false;
    const std::string watch = "SelectUI/SelectFurnituresGroup/WatchButton";
    const auto canWatch = [&] { return Window().Find(watch)->IsActive(); };
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_BACK_ID, 5);  // They have the number of videos.
    // The price is the bare number 2, and he owns 5 of this item. The purchase has to fail all the
    // same, because a place that costs videos cannot be paid for from the purse.
    EXPECT_FALSE(RoomManager::Instance().CurrentInRoom()->PayAndBuyNode(
        television, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, {}));
    TapBubble(television);
    EXPECT_FALSE(canWatch());
    videos.isReady = true;
    EXPECT_TRUE(Comes(canWatch)) << "it looks again";

    // Watches one video to its end; false means that he broke it off.
    const auto see = [&](bool isWatched) {
        Tap(watch);
        videos.asked.back()(isWatched);
    };
    // The television costs 2 videos. The one broken off counts for nothing, the next ends after he
    // has left the strip and makes 1, so the place is not his yet; the last one makes 2 and buys
    // it.
    see(false);
    Tap(watch);
    Tap("SelectUI/SelectFurnituresGroup/CloseSelectButton/CloseSelectButton");
    ASSERT_TRUE(Comes(SeesHome));
    videos.asked.back()(true);
    EXPECT_FALSE(IsOwned(television));
    TapBubble(television);
    see(true);
    EXPECT_TRUE(IsOwned(television));
    EXPECT_TRUE(Comes(SeesHome)) << "with the piece that he saw";
}

// Only the place of the video changes, whatever he does by then.
TEST_F(DecorationTest, ALateVideoPutsUpWhatItHasBought) {
    Videos videos;
    const std::string strip = "SelectUI/SelectFurnituresGroup/";
    Room& room = *RoomManager::Instance().CurrentInRoom();
    const auto hasBubble = [](int node) {
        return Window().Find("ScreenOrigin/FurniturePointButton_" + std::to_string(node))->IsActive();
    };
    // Begins the last video, leaves the strip, lets something else happen and only then ends the
    // video. The place has to be bought then, with the saved piece standing in it.
    const auto endLate = [&](const std::function<void()>& meanwhile) {
        // An earlier round has already bought the television, so it is set back first: unlocked,
        // its old piece shown, 1 of 2 videos counted. The bubbles are updated after that, because
        // the tap needs the one that the purchase removed.
        room.Data().GetNodeStorage(television)->Status = int(RoomNode::Status::Unlock);
        room.GetNode(television)->ShowOldItem();
        StorageManager::Instance().GetStorage<StorageMain>()->HomeData.NodeADCounts.Set(television, 1);
        UIDecorationMainController::UpdateBubbles();
        TapBubble(television);
        Tap(strip + "WatchButton");
        Tap(strip + "CloseSelectButton/CloseSelectButton");
        EXPECT_TRUE(Comes(SeesHome));
        EXPECT_TRUE(hasBubble(television));
        meanwhile();
        videos.asked.back()(true);
        EXPECT_EQ(room.GetNode(television)->CurrentItem()->Id(), Chosen(television));
    };
    endLate([] {});
    EXPECT_FALSE(hasBubble(television));

    // The video ends behind another window. The rug is still unbought and serves for comparison:
    // its bubble comes back with the home, while that of the television must not.
    endLate([] {
        UIManager::Instance().OpenWindow(UINameConst::UILikeUs);
        Play(1);
    });
    EXPECT_FALSE(hasBubble(rug)) << "behind a window";
    UIManager::Instance().CloseWindow(UINameConst::UILikeUs, true);
    EXPECT_TRUE(hasBubble(rug));
    EXPECT_FALSE(hasBubble(television));

    // The tap buys the free sofa and opens its choice, and the first piece is only tried. The late
    // video may neither close this choice nor save the piece, so the saved and the shown sofa
    // still differ.
    endLate([&] {
        TapBubble(sofa);
        Tap(strip + "FurnituresLayout/FurnitureItem1");
    });
    EXPECT_EQ(Place(), "choice") << "he has kept nothing yet";
    EXPECT_NE(Chosen(sofa), room.GetNode(sofa)->CurrentItem()->Id());
}

// ---- Choosing ----

TEST_F(DecorationTest, APieceStaysWhenItWasConfirmed) {
    const std::string strip = "SelectUI/SelectFurnituresGroup/",
                      keep = strip + "SureSelectButton/SureSelectButton";
    TapBubble(sofa);
    Tap(strip + "FurnituresLayout/FurnitureItem1");
    Tap(keep);
    const std::string rose = Chosen(sofa);
    EXPECT_THAT(rose, HasSubstr("400101_rose")) << "saved before it moves";
    EXPECT_EQ(Place(), "waiting");
    EXPECT_TRUE(Comes(SeesHome));

    // Touches the sofa itself where it stands on the screen, instead of a bubble. Press and
    // release each get a frame of their own.
    const auto tapSofa = [] {
        const Vec2 at = RoomManager::Instance().CurrentInRoom()->GetRoomNodeScreenPos(sofa);
        Touch::Press(0, at);
        Frame();
        Touch::Release(0);
        Frame();
    };
    tapSofa();
    EXPECT_EQ(Place(), "choice");
    // A tap on a piece changes only what stands in the room. Closing the strip without keeping it
    // puts the saved piece back.
    Tap(strip + "FurnituresLayout/FurnitureItem2");
    EXPECT_EQ(RoomManager::Instance().CurrentInRoom()->GetNode(sofa)->CurrentItem()->Id(), "400101_mint");
    Tap(strip + "CloseSelectButton/CloseSelectButton");
    EXPECT_EQ(RoomManager::Instance().CurrentInRoom()->GetNode(sofa)->CurrentItem()->Id(), rose);
    EXPECT_EQ(Chosen(sofa), rose);
    EXPECT_TRUE(Comes(SeesHome));
}

TEST_F(DecorationTest, APlaceThatLeadsToTwoScenesTellsBoth) {
    // Both scenes wait for the same place. The configs are read again from the new file before the
    // triggers are set up from them, and both has to happen before the sofa is confirmed.
    files["Configs/Home/storydata"] =
        R"({"npc": [{"npcid": 1, "spine_name": "companion"}], "story": [
            {"id": 901, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400101"},
            {"id": 902, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400101"}]})";
    StoryDataConfigManager::Instance().InitConfigs();
    StorySubSystem::Instance().InitStoryTrigger();
    TapBubble(sofa);
    Tap("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
    // Each look also taps an open scene onwards, since nobody else would end it. The second scene,
    // 902, has to be among the finished ones, so the test fails if the first uses up the trigger.
    EXPECT_TRUE(Comes([] {
        if (UIWindow* story = Opened(UINameConst::UIStory)) story->SimulateButtonClick("Root/MaskButton");
        const auto& told = StorageManager::Instance().GetStorage<StorageMain>()->StoryData;
        return told.FinishedStoryTrigger.Contains(902);
    }));
}

TEST_F(DecorationTest, APieceCanBeMarkedWithoutTryingIt) {
    Room& room = *RoomManager::Instance().CurrentInRoom();
    ASSERT_TRUE(room.PayAndBuyNode(sofa, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, {}));
    RoomNode& node = *room.GetNode(sofa);
    // The group works on the SelectUI of the open window, so its effect can be read from the real
    // button.
    UIItemGroup pieces(Window().Find("SelectUI"), {});
    pieces.SetData(node, false);
    const std::string tried = node.CurrentItem()->Id();
    const auto canKeep = [] {
        return Window()
            .GetAt<Button>("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton")
            ->interactable;
    };
    // SetUISelect() only marks a piece and decides whether it can be kept. The tried piece goes on
    // standing in the room, and confirming saves the marked one.
    pieces.SetUISelect("");
    EXPECT_FALSE(canKeep());
    pieces.SetUISelect("400101_mint");
    EXPECT_TRUE(canKeep());
    EXPECT_EQ(node.CurrentItem()->Id(), tried);
    pieces.onSelectionConfirmClick();
    EXPECT_EQ(Chosen(sofa), "400101_mint");
}

TEST_F(DecorationTest, BubblesCanBeThrownAwayAndMadeAnew) {
    // Looks the bubble up anew each time, because a pointer kept from before would not survive
    // clearBubbles().
    const auto bubble = [] { return Window().Find("ScreenOrigin/FurniturePointButton_400101"); };
    EXPECT_TRUE(bubble());
    UIDecorationMainController::clearBubbles();
    Play(0.1f);
    EXPECT_FALSE(bubble());
    UIDecorationMainController::ShowNewBubble(sofa);
    EXPECT_TRUE(bubble());
}

TEST_F(DecorationTest, APieceThatIsNewHopsOnce) {
    Room& room = *RoomManager::Instance().CurrentInRoom();
    room.BuyNode(sofa, {});
    room.Data().GetItemStorage(sofa, "400101_mint")->NewStatus = true;
    // Fills the strip as if it had just been opened and returns the numbers of the slots that hop.
    const auto hopping = [&room] {
        // Every slot goes back to Normal first, or a hop left over from the call before would be
        // counted again.
        for (Animator* slot : Window().Find("SelectUI")->GetAll<Animator>()) slot->Play("Normal");
        UIItemGroup pieces(Window().Find("SelectUI"), {});
        pieces.SetData(*room.GetNode(sofa), false);
        Play(0.4f);
        std::string slots;
        for (const char slot : {'0', '1', '2'}) {
            const auto* item = Window().Find(
                std::string("SelectUI/SelectFurnituresGroup/FurnituresLayout/FurnitureItem") + slot);
            if (item->Get<Animator>()->Current() == "FurnitureItem_unlock_animate") slots += slot;
        }
        return slots;
    };
    // The mint sofa lies in slot 2 and is the only piece marked as new. Showing it uses the mark
    // up, so the second call finds no slot hopping.
    EXPECT_EQ(hopping(), "2");
    Play(1);
    EXPECT_EQ(hopping(), "");
}

TEST_F(DecorationTest, AFingerIsShownWhereATapDoesSomething) {
    Room& room = *RoomManager::Instance().CurrentInRoom();
    const Vec2 place = room.GetRoomNodeScreenPos(sofa);
    // Without bubbles, nothing at an unbought place takes a tap. Once the sofa is owned and stands
    // there, the furniture itself answers.
    UIDecorationMainController::clearBubbles();
    Play(0.1f);
    EXPECT_FALSE(Touch::Answers(place));
    room.BuyNode(sofa, {});
    room.SetItem(sofa, Chosen(sofa), false);
    EXPECT_TRUE(Comes([&room] { return Touch::Answers(room.GetRoomNodeScreenPos(sofa)); }));
}

TEST_F(DecorationTest, WhatHeLearnsFloatsUpFromTheRoom) {
    const auto floats = [] { return Window().Find("Efx_Currency_exp") != nullptr; };
    // The callback has to wait until the label is gone, which is between 0.5 and 1 second.
    PlayFlyExpAnimation([] { Recorder::Say("gone"); });
    Play(0.5f);
    EXPECT_TRUE(floats());
    EXPECT_EQ(Recorder::Said(), "");
    Play(0.5f);
    EXPECT_FALSE(floats());
    EXPECT_EQ(Recorder::Said(), "gone");
    UIManager::Instance().CloseWindow(UINameConst::UIDecorationMain, true);
    // With the window closed there is nothing to float from. The callback still has to come, and
    // at once, or whoever waits for it would wait forever.
    PlayFlyExpAnimation([] { Recorder::Say("unseen"); });
    EXPECT_EQ(Recorder::Said(), "unseen");
}

// ---- The look back ----

TEST_F(DecorationTest, WhoeverHasSeenEnoughOfTheLookBackSeesTheRestAtOnce) {
    Room& room = *RoomManager::Instance().CurrentInRoom();
    room.DebugFinish();
    // Returns how long the look back goes on after its first second. The limit of 20 seconds ends
    // the loop should it never finish. Afterwards the saved piece must stand in the room again.
    const auto lasts = [&room](bool isHurried) {
        EventDispatcher::Instance().DispatchEvent("REVIEW_CUR_ROOM_DECOR");
        Play(1);
        EXPECT_EQ(Place(), "waiting");
        // During the look back this key shortens it and must not ask whether he wants to leave.
        if (isHurried) Program::PressBack();
        float seconds = 0;
        for (; Place() == "waiting" && seconds < 20; seconds += 0.1f) Play(0.1f);
        EXPECT_EQ(room.GetNode(sofa)->CurrentItem()->Id(), Chosen(sofa));
        EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox))
            << "he is asked whether he wants to leave";
        return seconds;
    };
    EXPECT_GT(lasts(false), 1);
    // Less than 0.3 means at most two steps of 0.1 after the key.
    EXPECT_LT(lasts(true), 0.3f);
    Program::PressBack();
    Play(0.5f);
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox))
        << "from now on the key means what it always does";
}

// ---- Another room ----

// What he was doing in a room is over when he leaves it, whatever way he takes.
TEST_F(DecorationTest, EachRoomBeginsAtRest) {
    const auto exit = [] {
        return UIMainGroupController::Instance()->Owner().Find("Root/EnterGroup")->IsActive();
    };
    // The current room is tested for null before its id, because there may be none while the rooms
    // change.
    const auto goTo = [](int room) {
        ClientMgr::Instance().BeforeEnterWorld({.DestRoomID = room});
        return Comes([room] {
            const Room* current = RoomManager::Instance().CurrentInRoom();
            return current && current->Id() == room && SeesHome();
        });
    };
    RoomManager::Instance().UnLockRoom(2);
    // He leaves while the price of the shelf is still open, so the next room must not begin with
    // it.
    TapBubble(shelf);
    UIMainGroupController::Instance()->SimulateButtonClick("Root/Bottom/MsgUI/BtnRoomList");
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIChoseRoom)) << "it goes aside";
    EXPECT_TRUE(goTo(2)) << Place();

    // Makes the exit show in room 2; back in room 1 it has to be gone again.
    RoomManager::Instance().CurrentInRoom()->SetHostLayer(1, false);
    Play(0.1f);
    EXPECT_TRUE(exit());
    EXPECT_TRUE(goTo(1));
    Play(0.1f);
    EXPECT_FALSE(exit());
}

// The room on screen is no longer his: it offers nothing, and he can go into one that is.
TEST_F(DecorationTest, OtherProgressLeadsFromTheChoiceToTheTitle) {
    // Taken before the tap buys the sofa, so replacing the progress takes away the place that he
    // is choosing for.
    const std::string fresh = StorageManager::Instance().ToJson();
    TapBubble(sofa);
    ASSERT_EQ(Place(), "choice");
    ASSERT_TRUE(StorageManager::Instance().ReplaceTree(fresh, 1));
    EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
}

TEST_F(DecorationTest, NobodyIsAskedWhichProgressIsHisBeforeHisPieceStands) {
    const auto isAsked = [] {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIChooseProgress) != nullptr;
    };
    TapBubble(sofa);
    QuorraKit::Network::API::Protocol::Profile other;
    // The same content under a far higher version. The conflict is reported while the choice is
    // open, and 3 seconds give the question time to appear too early; it may come only after he
    // has confirmed.
    other.set_json(StorageManager::Instance().ToJson());
    other.set_version(1'000'000);
    StorageManager::Instance().OnServerProfileConfict(other, {});
    Play(3);
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(Place(), "choice");
    Tap("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
    EXPECT_TRUE(Comes(isAsked));
}

// ---- Whatever he does ----

// Half of the taps go anywhere, the others to something that he could mean.
TEST_F(DecorationTest, RandomTapsAlwaysLeadBackToTheHome) {
    CoinModel::Instance().SetCoin(100'000, true);
    DiamondModel::Instance().SetDiamondNumber(100'000);
    // The fixed seed gives the same taps on each run, so a failure can be repeated with the number
    // that it prints.
    std::mt19937 random(7);
    const Vec2 screen = Screen::Size();
    for (int tap = 0; tap < 2000; ++tap) {
        Vec2 at{float(random() % int(screen.x)), float(random() % int(screen.y))};
        auto buttons = Window().GetAll<Button>();
        std::erase_if(buttons, [](const Button* button) { return !button->Owner().IsActive(); });
        // Odd taps aim at the middle of an active button. When there is none, the random point
        // above remains.
        if (tap % 2 && !buttons.empty()) {
            const SceneObject& button = buttons[random() % buttons.size()]->Owner();
            at = LocalToScreen(button, button.Rectangle()->Area().Center());
        }
        // Neither into a level nor into the settings.
        if (at.x > screen.x * 0.78f && (at.y < screen.y * 0.2f || at.y > screen.y * 0.85f)) continue;
        Touch::Press(0, at);
        Frame(1 / 60.0);
        Touch::Release(0);
        // Mostly in a hurry; now and then he lets coins arrive and furniture settle.
        Play(tap % 16 < 2 ? 2 : float(random() % 4) / 60);
        // The bar at the bottom stands at 0 at home and at -260 when it has moved aside. Taps 16
        // and 17, for example, are each followed by 2 seconds; after the second one everything
        // must have settled, so he is home unless the bar is still aside.
        const bool isAside =
            UIMainGroupController::Instance()->Owner().Find("Root/Bottom")->Rectangle()->Anchored().y == -260;
        if (tap % 16 == 1 && !isAside) EXPECT_EQ(Place(), "home") << tap;
    }
    // Shows that some of the taps have bought something; otherwise the loop could pass without
    // having tried much.
    EXPECT_LT(Coins(), 100'000);

    // Leads him home from wherever the last tap left him. A tip is closed first, then an open
    // choice is confirmed, because cancelling does not end it for a place just bought;
    // CancelSelect() ends an open price.
    Play(3);
    if (Place() == "tip") UIManager::Instance().CloseWindow(UINameConst::UITipBox, true);
    if (Place() == "choice") Tap("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
    UIDecorationMainController::CancelSelect();
    Play(2);
    if (!SeesHome())
        UIMainGroupController::Instance()->SimulateButtonClick("Root/BtnDisplayReturn/BtnDisplayReturn");
    EXPECT_TRUE(Comes(SeesHome)) << Place();
    // Last of all, the home must still work: from here a level can begin.
    UIMainGroupController::PlayGame();
    EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::TileGame; }));
}

}  // namespace
