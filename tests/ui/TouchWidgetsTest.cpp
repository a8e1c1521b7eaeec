/*
 * Plays a finger on two widgets and checks what their callbacks tell. Make stores a template under
 * one fixed name and builds it below the root canvas; the tests then press, move and release
 * through Touch and step the world with Frame. What happens is either counted or told to Recorder,
 * and both are emptied after each gesture, so that one doesn't count for the next.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Template.h"
#include "engine/ui/Canvas.h"
#include "support/World.h"
#include "ui/widgets/spare/ButtonLongPress.h"
#include "ui/widgets/spare/MirelScrollView.h"

namespace {

constexpr Vec2 middle{500, 350};

// A widget in the middle of a window, where a unit is a pixel.
class TouchWidgetsTest : public WorldTest {
protected:
    TouchWidgetsTest() {
        Renderer::Choose(Renderer::Target::Nothing, 1000, 700);
        // 350 is half the window's height of 700. With the canvas reference equal to the window's
        // size, a position in a template is a distance in pixels from the middle.
        SceneObject::Make("Camera").Add<Camera>().size = 350;
        root.Add<Canvas>().reference = {1000, 700};
        root.Get<Canvas>()->Fit();
    }
    ~TouchWidgetsTest() override {
        // This runs before the base class takes the world down. The frame lets the widgets see
        // that the finger is gone.
        Touch::CancelAll();
        Frame();
    }
    SceneObject& Make(const std::string& text) {
        files["Widget"] = text;
        return *Templates::Create("Widget", &root);
    }

    SceneObject& root = SceneObject::Make("Root");
};

TEST_F(TouchWidgetsTest, AButtonWorksInEachFrameInWhichItIsHeld) {
    int frames = 0;
    Make(R"({"size": [100, 100], "Image": {}, "ButtonLongPress": {}})")
        .Get<ButtonLongPress>()
        ->onPress.Add([&frames] { ++frames; });
    const auto hold = [&frames](const std::function<void()>& end) {
        Touch::Press(0, middle);
        // Three frames before the end and three after it: 3 means that the end stopped the
        // presses, 6 that the finger still held.
        for (int i = 0; i < 3; ++i) Frame(0.1);
        end();
        for (int i = 0; i < 3; ++i) Frame(0.1);
        Touch::CancelAll();
        Frame(1);
        return std::exchange(frames, 0);
    };
    EXPECT_EQ(hold([] { Touch::Release(0); }), 3);
    EXPECT_EQ(hold([] { Touch::Move(0, {10, 10}); }), 3) << "the finger has left it";
    EXPECT_EQ(hold([] {}), 6);
}

TEST_F(TouchWidgetsTest, ATapReachesTheUnseenButtonsThatAreScrolled) {
    const SceneObject& scene =
        Make(R"({"size": [300, 200], "Image": {}, "MirelScrollView": {"horizontal": true},
        "children": [{"name": "Viewport", "anchor": "stretch", "children": [
            {"name": "Content", "size": [600, 200], "children": [
                {"name": "left", "at": [-100, 0], "size": [200, 200], "MirelEmptyButton": {}},
                {"name": "right", "at": [100, 0], "size": [200, 200], "MirelEmptyButton": {}}]}]}]})");
    auto& view = *scene.Get<MirelScrollView>();
    view.OnTapScreen.Add([] { Recorder::Say("touched"); });
    for (MirelEmptyButton* button : scene.GetAll<MirelEmptyButton>())
        button->OnPointClick.Add([name = button->Owner().name] { Recorder::Say(name); });

    const auto touch = [&view](Vec2 way, double seconds) {
        // 50 to the right of the middle is over "right", which reaches from 0 to 200 there, though
        // the view shows it only up to 150.
        const Vec2 from = middle + Vec2{50, 0};
        Touch::Press(0, from);
        Frame(0.01);
        EXPECT_TRUE(view.IsTouched);
        for (const float share : {0.5f, 1.0f}) {  // The first move only makes it a drag.
            Touch::Move(0, from + way * share);
            Frame(seconds / 2);
        }
        Touch::Release(0);
        Frame(0.01);
        EXPECT_FALSE(view.IsTouched);
        Frame(1);
        return Recorder::Said();
    };
    EXPECT_EQ(touch({}, 1), "touched right");
    EXPECT_EQ(touch({}, 0.01), "touched") << "a finger that only brushes past";
    // Of the 125 the second half, 62.5, scrolls the content, which is why it ends beyond -50.
    EXPECT_EQ(touch({-125, 0}, 0.1), "touched") << "it scrolls";
    EXPECT_LT(scene.FindDeep("Content")->LocalPosition().x, -50);
}

}  // namespace
