/*
 * Runs three widgets through their animations in steps of a tenth of a second: a progress bar, a
 * switch and an object led by curves. Each test builds its widget from a template text, starts
 * something, lets Play pass the time and compares what is shown or recorded. Much of it is about
 * what happens when a second call comes while the first is still running.
 */
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "support/Global.h"
#include "support/World.h"
#include "ui/widgets/CurveAttr.h"
#include "ui/widgets/spare/UIProgress.h"
#include "ui/widgets/spare/UIToggleButton.h"

namespace {

class WidgetsTest : public WorldTest {
protected:
    ~WidgetsTest() override { routines_.Release(); }

    SceneObject& Make(const std::string& text) {
        files["Widget"] = text;
        return *Templates::Create("Widget");
    }
    static void Play(int tenths) {
        for (int i = 0; i < tenths; ++i) Frame(0.1);
    }

private:
    Routines routines_;
};

TEST_F(WidgetsTest, AProgressRunsToItsNewValue) {
    SceneObject& object = Make(R"({"children": [
        {"name": "Fill", "size": [100, 10], "Image": {"kind": "Filled"}}, {"name": "Text", "Label": ""}]})");
    UIProgress progress(&object, "Fill", "Text");
    const auto shown = [&] { return object.GetAt<Label>("Text")->text; };
    // A maximum of 0 can't be divided by, so it becomes 1 with an error line, and the value 5 is
    // cut down to it.
    progress.SetData(5, 0, "{0} of {1}");
    EXPECT_EQ(Errors(), "UIProgress.Init, max value is less than zero, reset it to 1");
    EXPECT_EQ(shown(), "1 of 1");

    progress.SetData(2, 10, "{0} of {1}");
    progress.AnimateTo(10, 1, [] { Recorder::Say("first"); });
    // Half of the way from 2 to 10 is 6, a fill of 0.6. A frame moves it by 0.08, so the tolerance
    // allows for one frame more or less.
    Play(5);
    EXPECT_NEAR(object.GetAt<Image>("Fill")->filled, 0.6f, 0.1f);
    // The new run replaces the one to 10, whose callback is dropped: only "second" is told.
    progress.AnimateTo(4, 0.5f, [] { Recorder::Say("second"); });
    Play(10);
    EXPECT_EQ(shown(), "4 of 10");
    EXPECT_EQ(Recorder::Said(), "second");

    // Without a duration the value is 5 at once, and the callback begins a run to 9. Destroy has
    // to end that one too, or the text would go on from 5.
    progress.AnimateTo(5, 0, [&] { progress.AnimateTo(9, 1); });
    progress.Destroy();
    Play(5);
    EXPECT_EQ(shown(), "5 of 10") << "what a callback has begun can be ended, too";

    progress.SetCurrent(2);
    progress.Animate(3, 0.5f);
    Play(2);
    // Animate takes a difference. After 0.2 of 0.5 seconds the run from 2 to 5 is at about 3.2,
    // and one less is shown as 2; counted from the goal it would be 4.
    progress.Animate(-1, 0);
    EXPECT_EQ(shown(), "2 of 10") << "from where it was";
    progress.Animate(3, 0.5f);
    // The forced text has to outlast the run, which still has 0.5 seconds to go and would
    // otherwise write its numbers over it.
    progress.ForceSetText("Done!");
    Play(8);
    EXPECT_EQ(shown(), "Done!");
    EXPECT_EQ(progress.GetTransform(), object.Find("Fill"));
}

TEST_F(WidgetsTest, ASwitchTellsOnlyWhatChanges) {
    SceneObject& object = Make(R"({"children": [
        {"name": "Button", "Button": {}}, {"name": "Knob"}, {"name": "Off", "at": [-20, 0]},
        {"name": "On", "at": [20, 0]}]})");
    UIToggleButton toggle(&object, {.btnName = "Button",
                                    .goAnimName = "Knob",
                                    .goPosOff = "Off",
                                    .goPosOn = "On",
                                    .onToggle = [](bool on) { Recorder::Say(on ? "on" : "off"); }});
    EXPECT_EQ(object.Find("Knob")->LocalPosition().x, -20);
    // It starts switched off, so this tells nothing. The tap switches it on, and Toggle(true) then
    // finds nothing to change: a single "on" is left.
    toggle.Toggle(false);
    object.GetAt<Button>("Button")->Tap();
    toggle.Toggle(true);
    Play(5);
    EXPECT_EQ(Recorder::Said(), "on");
    EXPECT_EQ(object.Find("Knob")->LocalPosition().x, 20);
}

TEST_F(WidgetsTest, ACurveLeadsToATargetThatMoves) {
    SceneObject& object =
        Make(R"({"children": [{"name": "Goal", "at": [10, 0]}, {"name": "Clock", "CurveAttr": {
        "DestPoint": "Goal", "Curves": [
            {"usage": "x", "keys": [[0, 0], [1, 1]]}, {"usage": "y", "keys": [[0, 5], [1, 0]]}]}}]})");
    const SceneObject& clock = *object.Find("Clock");
    clock.Get<CurveAttr>()->DoCurve();
    // The goal moves after the start. The clock has to end at (30, 8), not at (10, 0), so the
    // goal's place is read while the curves run.
    object.Find("Goal")->SetLocalPosition({30, 8});
    Play(12);
    EXPECT_EQ(clock.Position(), Vec3(30, 8));
    clock.Get<CurveAttr>()->Reset();
    EXPECT_EQ(clock.Position(), Vec3());

    float driven = -1;
    // A bound function takes the curve's value instead of the position: it gets the final 1, while
    // x stays at 0. With two curves the indices are 0 and 1, so 2 is refused.
    clock.Get<CurveAttr>()->BindFunc(0, [&](float value) { driven = value; });
    clock.Get<CurveAttr>()->BindFunc(2, {});
    EXPECT_EQ(Errors(), "bind curve index 2 exceed curve array len 2 on Clock");
    clock.Get<CurveAttr>()->DoCurve();
    Play(12);
    EXPECT_EQ(driven, 1);
    EXPECT_EQ(clock.Position().x, 0);
}

}  // namespace
