/*
 * Checks that a handler registered for the lack of a resource is run when that lack is shown, and
 * that it gets the caller's ok callback to run itself.
 */
#include "ui/UIInterface.h"

#include "support/World.h"

namespace {

using UIInterfaceTest = WorldTest;

TEST_F(UIInterfaceTest, AResourceMayHaveItsOwnWayOutOfItsLack) {
    auto& questions = UIInterface::Instance();
    const auto lack = [&] {
        questions.ShowLackResMsgBox(ResourceId::ValentineFlower, [] { Recorder::Say("ok"); });
    };
    const auto answer = [](const char* word) {
        return [word](Callback<> ok) {
            Recorder::Say(word);
            ok();
        };
    };
    SceneObject& event = SceneObject::Make("Event");
    questions.RegResLack(ResourceId::ValentineFlower, Bound(&event, answer("first")));
    questions.RegResLack(ResourceId::ValentineFlower, answer("second"));
    EXPECT_EQ(Errors(), "the lack of resource 49903 is handled already");
    lack();
    EXPECT_EQ(Recorder::Said(), "first ok");

    // The first handler was bound to this object and ends with it. That frees the resource, so the
    // registration refused above is now accepted.
    event.Destroy();
    questions.RegResLack(ResourceId::ValentineFlower, answer("second"));
    lack();
    EXPECT_EQ(Recorder::Said(), "second ok");
}

}  // namespace
