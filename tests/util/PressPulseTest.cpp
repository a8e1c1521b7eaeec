/*
 * Checks that the pulse of CommonUtils::DoScale returns an object to its resting size, even when a
 * press interrupts the one before.
 */
#include "engine/objects/Template.h"
#include "support/World.h"
#include "util/CommonUtils.h"

namespace {

class PressPulseTest : public WorldTest {};

TEST_F(PressPulseTest, TwoQuickPressesLeaveTheSizeAsItWas) {
    files["Window"] = R"({"name": "Window", "children": [
        {"name": "Icon", "Tag": {"tag": "DoScale"}, "scale": 2}, {"name": "Text", "scale": 2}]})";
    SceneObject& window = *Templates::Create("Window");
    const auto press = [&] { CommonUtils::DoScale(window, "press", true); };
    press();
    Frame(0.06);
    const float grown = window.Find("Icon")->Scale().x;
    EXPECT_GT(grown, 2);
    EXPECT_EQ(window.Find("Text")->Scale().x, 2);
    // The icon is larger than 2 now. A pulse that took this as its resting size would pass 2.2 and
    // end above 2.
    press();
    for (int i = 0; i < 10; ++i) {
        Frame(0.02);
        EXPECT_LE(window.Find("Icon")->Scale().x, 2.2001f);
    }
    EXPECT_EQ(window.Find("Icon")->Scale().x, 2);

    press();
    window.Destroy();
    SceneObject& next = *Templates::Create("Window");
    // Same names, other size: the 2 remembered for the destroyed window must not be used here.
    next.Find("Icon")->SetScale(1);
    CommonUtils::DoScale(next, "press", true);
    Frame();
    EXPECT_EQ(next.Find("Icon")->Scale().x, 1) << "the size of one that has gone";
}

}  // namespace
