/*
 * Feeds made-up touches into Touch and compares what listeners and buttons on a canvas of 1000 x
 * 500 are told. Probe writes its object's name and a sign for each notice into one shared string.
 * The fixture's Press, Move and Release pass on a touch, run one update and hand back what was
 * said since the last time, so an expected string covers a single step. Tests that switch widgets
 * or further fingers off switch them on again before they end. ButtonTest uses the same helpers to
 * watch a Button sink and to count its taps.
 */
#include "engine/ui/Touch.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/system/Program.h"
#include "engine/ui/Button.h"
#include "support/Interface.h"

namespace {

std::string said;

// Writes down what it is told: its object's name, then a sign for each notice.
class Probe : public PointerListener {
public:
    bool wantsDrag = false;

    void PointerDown(const PointerEvent&) override { Say("v"); }
    void PointerUp(const PointerEvent&) override { Say("^"); }
    void PointerTapped(const PointerEvent&) override { Say("!"); }
    void PointerEntered(const PointerEvent&) override { Say(">"); }
    void PointerLeft(const PointerEvent&) override { Say("<"); }
    bool WantsDrag() const override { return wantsDrag; }
    void DragBegan(const PointerEvent&) override { Say("("); }
    void Dragged(const PointerEvent& event) override { Say(std::to_string(int(event.movedBy.x))); }
    void DragEnded(const PointerEvent&) override { Say(")"); }

private:
    void Say(const std::string& sign) { said += Owner().name + sign + " "; }
};

class TouchTest : public InterfaceTest {
protected:
    TouchTest() { said.clear(); }

    static Probe& ProbeOn(SceneObject& object) { return object.Add<Probe>(); }
    static std::string Update() {
        Touch::Update();
        return std::exchange(said, {});
    }
    static std::string Press(Vec2 at, int finger = 0) {
        Touch::Press(finger, at);
        return Update();
    }
    static std::string Move(Vec2 at, int finger = 0) {
        Touch::Move(finger, at);
        return Update();
    }
    static std::string Release(int finger = 0) {
        Touch::Release(finger);
        return Update();
    }
};

TEST_F(TouchTest, AFingerIsDownInOneFrameAndUpInTheNext) {
    using Phase = Finger::Phase;
    // These five calls come before the first update. A finger goes down or up once a frame at
    // most, so they are spread out: the move joins the press, and the release and the second press
    // get a frame of their own. Finger 7 isn't down and is ignored.
    Touch::Press(1, {10, 10});
    Touch::Move(1, {13, 14});
    Touch::Release(1);
    Touch::Press(1, {50, 50});
    Touch::Release(7);
    const struct {
        std::vector<Phase> phases;
        Vec2 at, movedBy;
    } frames[] = {{{Phase::Down}, {13, 14}, {3, 4}},
                  {{Phase::Up}, {13, 14}, {}},
                  {{Phase::Down}, {50, 50}, {}},
                  {{Phase::Still}, {50, 50}, {}}};
    for (const auto& frame : frames) {
        Touch::Update();
        ASSERT_EQ(Touch::Fingers().size(), frame.phases.size());
        EXPECT_EQ(Touch::Fingers()[0].phase, frame.phases[0]);
        EXPECT_EQ(Touch::Fingers()[0].at, frame.at);
        EXPECT_EQ(Touch::Fingers()[0].movedBy, frame.movedBy);
    }
    Touch::Move(1, {51, 50});
    Touch::SetManyFingers(false);
    Touch::Press(2, {0, 0});
    Touch::Update();
    Touch::SetManyFingers(true);
    ASSERT_EQ(Touch::Fingers().size(), 1u);
    EXPECT_EQ(Touch::Fingers()[0].phase, Phase::Moved);
    Touch::CancelAll();
    Touch::Update();
    EXPECT_EQ(Touch::Fingers()[0].phase, Phase::Cancelled);
    Touch::Update();
    EXPECT_TRUE(Touch::Fingers().empty());
}

TEST_F(TouchTest, TheNearestListenerUpwardsIsTold) {
    SceneObject& window = Box("W", root, {100, 100, 400, 300});
    SceneObject& button = Box("B", window, {200, 200, 100, 50});
    // Box takes canvas coordinates whatever the parent is, so 195, 195 lies on the icon but
    // outside the button.
    Box("Icon", button, {190, 190, 20, 70});
    ProbeOn(window);
    ProbeOn(button);
    EXPECT_EQ(Press({120, 120}), "W> Wv ");
    EXPECT_EQ(Release(), "W^ W! W< ");
    EXPECT_EQ(Press({195, 195}), "B> Bv ") << "its icon sticks out";
    EXPECT_EQ(Release(), "B^ B! B< ");
    EXPECT_EQ(Press({50, 50}), "");
    EXPECT_EQ(Move({150, 150}), "W> ");
    EXPECT_EQ(Release(), "W< ") << "pressed elsewhere";
}

TEST_F(TouchTest, AFingerThatLeavesTapsNothing) {
    ProbeOn(Box("A", root, {0, 0, 100, 100}));
    ProbeOn(Box("B", root, {100, 0, 100, 100}));
    EXPECT_EQ(Press({50, 50}), "A> Av ");
    EXPECT_EQ(Move({150, 50}), "A< B> ");
    EXPECT_EQ(Release(), "A^ B< ");
    Press({50, 50});
    Move({150, 50});
    EXPECT_EQ(Move({50, 50}), "B< A> ");
    EXPECT_EQ(Release(), "A^ A! A< ") << "unless it comes back";
    Press({50, 50});
    Touch::CancelAll();
    EXPECT_EQ(Update(), "A^ A< ");
}

TEST_F(TouchTest, WhatLiesInFrontCatchesTheTouch) {
    SceneObject& low = Box("Low", root, {0, 0, 100, 100});
    SceneObject& front = SceneObject::Make("Front", &root);
    front.Add<UIRect>().SetAnchors({0, 0}, {1, 1});
    front.Add<Canvas>();
    front.Get<Canvas>()->ownOrder = true;
    front.Get<Canvas>()->order = 5;
    SceneObject& sheet = Box("Sheet", front, {0, 0, 100, 100});
    SceneObject& late = Box("Late", root, {0, 0, 100, 100});
    const auto hit = [] { return Touch::ObjectAt({50, 50}); };
    EXPECT_EQ(hit(), &sheet);
    // Without an order of its own the canvas lies by its place among its siblings, and Late comes
    // after it.
    front.Get<Canvas>()->ownOrder = false;
    EXPECT_EQ(hit(), &late);

    late.Get<Image>()->catchesTouch = false;
    front.Add<CanvasGroup>().catchesTouch = false;
    EXPECT_EQ(hit(), &low);
    front.Get<CanvasGroup>()->catchesTouch = true;
    // The canvas now covers the right half only, so the sheet, moved back over Low, sticks out of
    // it. That doesn't matter until a RectMask cuts it off.
    front.Get<UIRect>()->SetAnchors({0.5f, 0}, {1, 1});
    sheet.SetPosition(low.Position());
    EXPECT_EQ(hit(), &sheet);
    front.Add<RectMask>();
    EXPECT_EQ(hit(), &low) << "cut away";
    low.SetActive(false);
    EXPECT_EQ(hit(), nullptr);
}

TEST_F(TouchTest, TellsWhatCanBeTapped) {
    ProbeOn(Box("Covered", root, {700, 300, 100, 100}));
    SceneObject& window = Box("Window", root, {200, 100, 600, 300});
    SceneObject& sheet = Box("Sheet", window, {300, 150, 400, 200});
    ProbeOn(Box("Button", sheet, {450, 200, 100, 100}));
    ProbeOn(Box("Outside", root, {-200, 0, 100, 100}));
    ProbeOn(Box("Hidden", root, {0, 0, 100, 100})).Owner().SetActive(false);
    Box("Picture", root, {0, 0, 100, 100});
    ProbeOn(window);
    std::string targets;
    // A target's place has to reach the object itself: the window's middle won't do, since its
    // Button lies there. PlaceOn does give that middle, 200 + 600 / 2 and 100 + 300 / 2.
    for (const Touch::Target& target : Touch::Targets()) {
        targets += target.object->name + " ";
        EXPECT_NE(Press(target.at).find(target.object->name + "v"), std::string::npos);
        Release();
    }
    EXPECT_EQ(targets, "Window Button ");
    EXPECT_EQ(Touch::PlaceOn(window), Vec2(500, 250));
    EXPECT_FALSE(Touch::PlaceOn(*root.Find("Covered")));
    Touch::SetWidgetsEnabled(false);
    EXPECT_TRUE(Touch::Targets().empty() && !Touch::PlaceOn(window));
    Touch::SetWidgetsEnabled(true);
}

TEST_F(TouchTest, SpritesCatchTouchesOnlyForThoseWhoListen) {
    SceneObject& tile = SceneObject::Make("Tile");
    auto& sprite = tile.Add<SpriteRenderer>();
    sprite.outline = {{-1, -1}, {1, -1}, {0, 1}};
    sprite.order = 9;
    tile.layer = 3;
    // Nobody listens on the tile yet, so ObjectAt passes it over, while OutlineAt goes by the
    // outline and the layer.
    EXPECT_EQ(Touch::ObjectAt({500, 250}), nullptr);
    EXPECT_EQ(Touch::OutlineAt({500, 250}, 3), &tile);
    // At 100 units to one of the world this is -0.8, 0.8: within the triangle's bounds, but left
    // of its slanting side.
    EXPECT_EQ(Touch::OutlineAt({420, 330}, 3), nullptr) << "outside of the outline";
    EXPECT_EQ(Touch::OutlineAt({500, 250}, 0), nullptr);
    ProbeOn(tile);
    EXPECT_EQ(Press({500, 250}), "Tile> Tilev ");
    EXPECT_FALSE(Touch::IsOnCanvas(0));
    Box("Shade", root, {0, 0, 100, 100});
    Move({50, 50});
    EXPECT_TRUE(Touch::IsOnCanvas(0));
}

TEST_F(TouchTest, ADragTakesTheFingerFromTheButton) {
    SceneObject& list = Box("L", root, {0, 0, 500, 500});
    ProbeOn(list).wantsDrag = true;
    ProbeOn(Box("B", list, {0, 0, 500, 100}));
    EXPECT_EQ(Press({50, 50}), "B> Bv ");
    // 5 units are too few for a drag; 20 from where it was pressed are enough. The button then
    // hears the finger go up without a tap, and the first step of the drag is the 15 moved in that
    // frame.
    EXPECT_EQ(Move({55, 50}), "");
    EXPECT_EQ(Move({70, 50}), "B^ L( L15 ");
    EXPECT_EQ(Move({90, 50}), "L20 ");
    EXPECT_EQ(Release(), "L) B< ");
    Press({50, 50});
    EXPECT_EQ(Release(), "B^ B! B< ");
}

TEST_F(TouchTest, WidgetsCanBeSwitchedOff) {
    ProbeOn(Box("A", root, {0, 0, 100, 100}));
    Press({50, 50});
    Touch::SetWidgetsEnabled(false);
    // Switching widgets off takes the press back without a tap, but the fingers themselves are
    // still listed.
    EXPECT_EQ(Update(), "A^ A< ");
    Release();
    EXPECT_EQ(Press({50, 50}), "");
    EXPECT_EQ(Touch::Fingers().size(), 1u);
    Touch::SetWidgetsEnabled(true);
    EXPECT_EQ(Release(), "") << "pressed before";
}

// A bubble makes way for its price, and a tile for the one below it, before a double click is over.
TEST_F(TouchTest, ADoubleClickMeetsOneObject) {
    ProbeOn(Box("Price", root, {0, 0, 200, 100}));
    SceneObject& bubble = Box("Bubble", root, {0, 0, 100, 100});
    ProbeOn(bubble);
    const auto click = [](Vec2 at) { return Press(at) + Release(); };
    EXPECT_EQ(click({50, 50}), "Bubble> Bubblev Bubble^ Bubble! Bubble< ");
    EXPECT_EQ(click({52, 50}), "Bubble> Bubblev Bubble^ Bubble! Bubble< ") << "who is quick taps twice";
    bubble.SetActive(false);
    // The second tap falls on the same place but would now meet Price, so it is dropped, and its
    // finger isn't listed either.
    EXPECT_EQ(click({50, 50}), "");
    EXPECT_TRUE(Touch::Fingers().empty()) << "the board mustn't hear of it either";
    EXPECT_EQ(click({150, 50}), "Price> Pricev Price^ Price! Price< ")
        << "somewhere else it is a tap of its own";
    click({50, 50});
    bubble.SetActive(true);
    for (const bool isLate : {false, true}) {  // A slow frame shows him nothing yet.
        // 0.31 seconds in a single frame aren't enough; in the second round, after three short
        // frames more, the tap is heard.
        Program::Frame(0.31);
        EXPECT_EQ(click({50, 50}) != "", isLate);
        for (int i = 0; i < 3; ++i) Program::Frame(0.01);
    }
}

// Whoever taps on while a notice comes up by itself hasn't read it yet, be it with a finger or a key.
TEST_F(TouchTest, WhatComesByItselfIsSeenBeforeItIsTapped) {
    SceneObject& notice = Box("Notice", root, {0, 0, 1000, 500});
    ProbeOn(notice);
    std::string keys;
    notice.Add<Button>().tapped.Add([&] { keys += "Enter "; });
    Program::BackPressed().Add([&] { keys += "Back "; });
    const auto pressKeys = [&] {
        Program::PressBack();
        Program::PressEnter();
        Program::Frame(0.1);
        return std::exchange(keys, {});
    };
    Touch::LetLook();
    // Each round passes 0.1 seconds in pressKeys, so nothing is heard for 0.4 seconds; one more
    // frame of 0.1 ends the wait.
    for (int taps = 0; taps < 4; ++taps) {
        EXPECT_EQ(Press({50, 50}) + Release(), "") << taps;
        EXPECT_EQ(pressKeys(), "") << taps;
    }
    Program::Frame(0.1);
    EXPECT_EQ(Press({50, 50}), "Notice> Noticev ");
    EXPECT_EQ(pressKeys(), "Back Enter ");
    // The listener refers to a local string and must not stay behind.
    Program::BackPressed().Clear();
}

TEST_F(TouchTest, AFingerCanBeCancelledBeforeAnybodyHasHeardOfIt) {
    ProbeOn(Box("A", root, {0, 0, 100, 100}));
    Touch::Press(0, {50, 50});
    // No update has run yet, so the press isn't told at all and there is nothing to take back. The
    // release that follows finds no press, and the finger can start anew.
    Touch::CancelAll();
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Release(), "");
    EXPECT_EQ(Press({50, 50}), "A> Av ");
}

TEST_F(TouchTest, TwoFingersPressTwoButtons) {
    ProbeOn(Box("A", root, {0, 0, 100, 100}));
    ProbeOn(Box("B", root, {100, 0, 100, 100}));
    Touch::Press(1, {50, 50});
    EXPECT_EQ(Press({150, 50}, 2), "A> Av B> Bv ");
    EXPECT_EQ(Release(1), "A^ A! A< ");
    EXPECT_EQ(Release(2), "B^ B! B< ");
}

class ButtonTest : public TouchTest {
protected:
    ButtonTest() {
        button.tapped.Add([this] { ++taps; });
    }
    float Sunk() const { return before - box.Position().y * 100; }

    SceneObject& box = Box("Button", root, {100, 100, 100, 50});
    Button& button = box.Add<Button>();
    // Members are made in the order they are declared, so this has to stand after the box it
    // reads.
    const float before = box.Position().y * 100;
    int taps = 0;
};

TEST_F(ButtonTest, SinksAtOnceAndStaysUnderTheFinger) {
    // Sunk by 5, the button has its upper edge at 145, below the finger at 148. Going by the sunk
    // place would count the finger as gone and lift the button again.
    Press({150, 148});
    EXPECT_NEAR(Sunk(), 5, 1e-3f) << "and the finger now stands above it";
    Move({151, 149});
    EXPECT_NEAR(Sunk(), 5, 1e-3f);
    Release();
    EXPECT_NEAR(Sunk(), 0, 1e-3f);
    EXPECT_EQ(taps, 1);

    Press({150, 120});
    Move({150, 300});
    EXPECT_NEAR(Sunk(), 0, 1e-3f);
    Release();
    EXPECT_EQ(taps, 1);
}

TEST_F(ButtonTest, OneFingerAtATime) {
    Press({150, 120}, 1);
    Press({160, 120}, 2);
    // Finger 1 holds the button, so the second one neither taps nor lifts it.
    Release(2);
    EXPECT_EQ(taps, 0);
    EXPECT_NEAR(Sunk(), 5, 1e-3f);
    Release(1);
    EXPECT_EQ(taps, 1);
}

TEST_F(ButtonTest, EnterTapsOnlyWhatCoversTheScreen) {
    Button::TapAnywhere();
    EXPECT_EQ(taps, 0);
    int tapsAnywhere = 0;
    SceneObject& sheet = Box("Sheet", root, {-10, -10, 1020, 520});
    sheet.Add<Button>().tapped.Add([&] { ++tapsAnywhere; });
    // The Shade lies in front but has no Button, so the sheet gets the tap all the same.
    Box("Shade", sheet, {-10, -10, 1020, 520});
    Button::TapAnywhere();
    EXPECT_EQ(tapsAnywhere, 1);
}

TEST_F(ButtonTest, IsDeafWhileItCannotBeUsed) {
    int tapsBehind = 0;
    SceneObject& behind = Box("Behind", root, {0, 0, 500, 500});
    behind.SetSiblingIndex(0);
    behind.Add<Button>().tapped.Add([&] { ++tapsBehind; });
    for (bool byGroup : {false, true}) {
        // One of the two switches is off in each round. In the first, the button has to catch the
        // touch although it can't be used, or the one behind it would be tapped.
        button.interactable = byGroup;
        root.GetOrAdd<CanvasGroup>().interactable = !byGroup;
        Press({150, 120});
        EXPECT_NEAR(Sunk(), 0, 1e-3f);
        Release();
    }
    EXPECT_EQ(taps + tapsBehind, 0);
}

TEST_F(ButtonTest, MayHideOrDestroyItselfWhenTapped) {
    button.tapped.Add([this] { box.SetActive(false); });
    Press({150, 120});
    Release();
    box.SetActive(true);
    EXPECT_NEAR(Sunk(), 0, 1e-3f);
    // After this tap box and button may be gone, so only the count is looked at.
    button.tapped.Add([this] { box.Destroy(); });
    Press({150, 120});
    Release();
    Update();
    EXPECT_EQ(taps, 2);
}

}  // namespace
