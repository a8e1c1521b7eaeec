/*
 * Drives toggles, buttons, links, sliders and scroll views with an imagined finger and checks what
 * they report and show. A test builds boxes under the shared root, lets listeners write into
 * variables, and touches the screen through Tap, Pull or Touch. Input and frames take turns: what
 * a touch does is looked at after a frame has run. Places are screen units with y going up, and
 * the expected numbers follow from the sizes of the boxes.
 */
#include "engine/draw/Label.h"
#include "engine/system/Program.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "support/Interface.h"

namespace {

class WidgetTest : public InterfaceTest {
protected:
    static void Frames(int count, double seconds = 1.0 / 60) {
        for (int i = 0; i < count; ++i) Program::Frame(seconds);
    }
    static void Tap(Vec2 at) {
        Touch::Press(0, at);
        Frames(1);
        Touch::Release(0);
        Frames(1);
    }
    // Pulls a finger over the screen, some pixels a frame, and leaves it there.
    static void Pull(Vec2 from, Vec2 step, int frames) {
        Touch::Press(0, from);
        Frames(1);
        for (int i = 1; i <= frames; ++i) {
            // Counted from the start, so that the finger ends exactly at from + step * frames. A
            // test that wants the end of the drag releases it.
            Touch::Move(0, from + step * float(i));
            Frames(1);
        }
    }
};

TEST_F(WidgetTest, OfAGroupOneToggleIsOn) {
    std::string said;
    auto& group = root.Add<ToggleGroup>();
    std::vector<Toggle*> tabs;
    for (int i = 0; i < 3; ++i) {
        SceneObject& tab = Box("Tab", root, {float(i) * 100, 0, 100, 100});
        auto& toggle = tab.Add<Toggle>();
        toggle.shownWhenOn = &SceneObject::Make("Tick", &tab);
        toggle.SetSilently(false);
        toggle.changed.Add([&said, i](bool on) { said += std::to_string(i) + (on ? "+" : "-"); });
        tabs.push_back(&toggle);
    }
    Tap({50, 50});
    Tap({150, 50});
    Tap({150, 50});
    // The second tap turns tab 0 off before tab 1 goes on. The third says nothing, as a group that
    // may not be empty keeps its chosen toggle.
    EXPECT_EQ(said, "0+0-1+");
    EXPECT_EQ(group.Chosen(), tabs[1]);
    EXPECT_TRUE(tabs[1]->shownWhenOn->IsActive());
    EXPECT_FALSE(tabs[0]->shownWhenOn->IsActive());

    said.clear();
    group.mayBeEmpty = true;
    tabs[2]->interactable = false;
    Tap({250, 50});
    Tap({150, 50});
    // Tells no listener, just as the tap on tab 2 changed nothing. Only tab 1 is heard, which may
    // now be tapped off.
    tabs[0]->SetSilently(true);
    EXPECT_EQ(said, "1-");
}

// The pointer becomes a hand there.
TEST_F(WidgetTest, OnlyWhatWouldDoSomethingAnswers) {
    const auto at = [&](int place) -> SceneObject& {
        return Box("Box", root, {float(place) * 100, 0, 100, 100});
    };
    at(0).Add<Button>();
    at(1).Add<Button>().interactable = false;
    at(2).Add("SecretButton");
    at(3).Add<Toggle>();
    at(4).Add<Toggle>().interactable = false;
    const auto answers = [] {
        std::string answers;
        for (int place = 0; place < 6; ++place)
            answers += Touch::Answers({float(place) * 100 + 50, 50}) ? "yes " : "no ";
        return answers;
    };
    at(5).Add<InputField>();
    EXPECT_EQ(answers(), "yes no no yes no yes ");
    root.Add<CanvasGroup>().interactable = false;
    EXPECT_EQ(answers(), "no no no no no no ");
    Tap({550, 50});
    EXPECT_FALSE(InputField::Current()) << "the window is on its way out";
}

TEST_F(WidgetTest, ALinkInATextCanBeTapped) {
    SceneObject& page = Box("Page", root, {0, 0, 400, 100});
    page.Remove(*page.Get<Image>());
    auto& label = page.Add<Label>();
    label.text = "Read <a href=https://example.org>this</a>";
    std::string opened;
    page.Add<RichText>().linkTapped.Add([&](const std::string& address) { opened += address; });
    const auto characters = label.Characters();
    // Letters count as shown, without the tags: in "Read this" number 1 is the e and number 6 the
    // h, which lies in the link.
    const auto at = [&](std::size_t letter) { return LocalToScreen(page, characters.at(letter).Center()); };
    EXPECT_FALSE(Touch::Answers(at(1)));
    Tap(at(1));
    EXPECT_EQ(opened, "");
    EXPECT_TRUE(Touch::Answers(at(6)));
    Tap(at(6));
    EXPECT_EQ(opened, "https://example.org");
}

TEST_F(WidgetTest, ASliderShowsAndTakesValues) {
    SceneObject& bar = Box("Bar", root, {100, 100, 200, 20});
    SceneObject& fill = Box("Fill", bar, {100, 100, 200, 20});
    // Without a width of its own, the fill shows just what the slider gives it: 0.25 of the bar's
    // 200 is 50.
    fill.Rectangle()->SetSizeDelta({0, 20});
    auto& slider = bar.Add<Slider>();
    slider.fill = &fill;
    float told = -1;
    slider.changed.Add([&](float value) { told = value; });
    slider.Set(0.25f);
    EXPECT_EQ(fill.Rectangle()->Size().x, 50);
    fill.Get<Image>()->kind = ImageKind::Filled;
    // Held at 1, the upper end, and the listener hears the held value too.
    slider.Set(7);
    EXPECT_EQ(fill.Get<Image>()->filled, 1);
    EXPECT_EQ(told, 1);

    Tap({150, 110});
    EXPECT_EQ(slider.Value(), 1) << "it only shows";
    slider.interactable = true;
    Frames(5, 0.1);  // Or this would be the second half of a double click on what lay there before.
    Tap({150, 110});
    EXPECT_NEAR(told, 0.25f, 1e-3f);
    // The finger ends at x 250 and y 360, far above the bar. Only x counts: (250 - 100) / 200 is
    // 0.75.
    Pull({150, 110}, {20, 50}, 5);
    EXPECT_NEAR(told, 0.75f, 1e-3f) << "also beside it";
}

// A list of ten cells of 100 units, in a view of 300.
class ScrollTest : public WidgetTest {
protected:
    ScrollTest() {
        SceneObject& content = Box("Content", view, {0, -600, 500, 1000});
        content.Rectangle()->SetPivot({0.5f, 1});
        // The view's middle lies at y 250 and its top at 400, so a pivot on the top edge stands at
        // 150 while nothing is scrolled. From there the content can go up by 1000 - 300 = 700.
        content.SetLocalPosition({0, 150});
        for (int i = 0; i < 10; ++i) {
            SceneObject& cell = Box("Cell", content, {0, 300 - float(i) * 100, 500, 100});
            cell.Add<Button>().tapped.Add([this, i] { tapped = i; });
        }
        scroll.content = &content;
        scroll.moved.Add([this](Vec2 now) { told = now; });
    }
    float Scrolled() const { return scroll.content->LocalPosition().y - 150; }

    SceneObject& view = Box("View", root, {0, 100, 500, 300});
    ScrollView& scroll = view.Add<ScrollView>();
    Vec2 told{-1, -1};
    int tapped = -1;
};

TEST_F(ScrollTest, FollowsTheFingerAndRollsOn) {
    Frames(1);
    EXPECT_EQ(told.y, 1);
    Tap({250, 350});
    EXPECT_EQ(tapped, 0);
    Pull({250, 150}, {3, 20}, 10);
    EXPECT_EQ(Scrolled(), 180) << "without the way that made it a drag";
    EXPECT_EQ(scroll.content->LocalPosition().x, 0);
    EXPECT_NEAR(told.y, 1 - 180 / 700.0f, 1e-3f);
    Touch::Release(0);
    Frames(1);
    EXPECT_EQ(tapped, 0) << "a drag is no tap";
    Frames(30);
    EXPECT_GT(Scrolled(), 300);

    Touch::Press(0, {250, 150});
    Frames(1);
    const float stopped = Scrolled();
    Frames(5);
    EXPECT_EQ(Scrolled(), stopped) << "a finger stops it";
}

TEST_F(ScrollTest, GivesWayAtItsEndsAndComesBack) {
    // None comes last because it leaves the content where it rolled to, while the other two end at
    // about 0, where the next round begins.
    for (const ScrollEdge edge : {ScrollEdge::Soft, ScrollEdge::Hard, ScrollEdge::None}) {
        scroll.edge = edge;
        Pull({250, 350}, {0, -20}, 10);
        const float pulled = Scrolled();
        Touch::Release(0);
        Frames(60);
        if (edge == ScrollEdge::Soft) EXPECT_TRUE(pulled < -50 && pulled > -150) << pulled;
        if (edge == ScrollEdge::Hard) EXPECT_NEAR(pulled, 0, 1e-3f);
        if (edge == ScrollEdge::None)
            EXPECT_LT(Scrolled(), pulled);
        else
            EXPECT_NEAR(Scrolled(), 0, 0.1f);
    }
}

TEST_F(ScrollTest, GoesWhereItIsTold) {
    SceneObject& track = Box("Track", root, {500, 100, 10, 300});
    SceneObject& bar = Box("Bar", track, {500, 100, 10, 300});
    // The height comes from the anchors alone: 300 of 1000 units are in view, so the bar gets 0.3
    // of the track's 300, which is 90.
    bar.Rectangle()->SetSizeDelta({10, 0});
    scroll.verticalBar = &bar;
    scroll.SetNormalized({0.5f, 0});
    EXPECT_EQ(Scrolled(), 700);
    EXPECT_EQ(scroll.Normalized(), (Vec2{0, 0}));
    Frames(1);
    EXPECT_EQ(told, (Vec2{0, 0}));
    EXPECT_NEAR(bar.Rectangle()->Size().y, 90, 0.01f);
    EXPECT_EQ(bar.Rectangle()->AnchorMin().y, 0);

    Touch::Wheel({250, 250}, {0, 2});
    // Outside the view, which ends at y 400, so only the first turn counts: 160 for two notches.
    // Five down from 540 would pass the end and stop at 700.
    Touch::Wheel({250, 450}, {0, 2});
    Frames(1);
    EXPECT_EQ(Scrolled(), 540) << "two notches up";
    Touch::Wheel({250, 250}, {0, -5});
    Frames(1);
    EXPECT_EQ(Scrolled(), 700);

    scroll.content->Rectangle()->SetSize({500, 200});
    Frames(60);
    EXPECT_NEAR(Scrolled(), 0, 0.1f) << "what fits stands at the top";
    EXPECT_FALSE(scroll.WantsDrag());
    EXPECT_FALSE(bar.IsActive());
}

}  // namespace
