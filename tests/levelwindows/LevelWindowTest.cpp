/*
 * Checks how windows over a level hold it and let it go on. Two windows without any content are
 * registered; one test closes them in turn and watches whether the level is covered, the other
 * counts how often the step after a window runs, even if the window can't open.
 */
#include "levelwindows/LevelWindow.h"

#include <gmock/gmock.h>

#include "scenes/Attention.h"
#include "support/Global.h"
#include "support/Windows.h"

namespace {

// It adds nothing, so what the tests see is the work of LevelWindow. It is opened as "StepOne",
// without the ending of the class name.
class StepOneController : public LevelWindow {
    void PrivateAwake() override {}
};
REGISTER_WINDOW(StepOneController);

class StepTwoController : public LevelWindow {
    void PrivateAwake() override {}
};
REGISTER_WINDOW(StepTwoController);

class LevelWindowTest : public WindowsTest {
protected:
    LevelWindowTest() { files["Prefabs/UI/StepOne"] = files["Prefabs/UI/StepTwo"] = "{}"; }
    ~LevelWindowTest() override { routines.Release(); }

    Routines routines;
};

// Windows close in any order, hidden or for good: the level stands still until the last one has gone.
TEST_F(LevelWindowTest, TheLastOneLetsTheLevelRun) {
    for (const bool destroys : {false, true}) {
        Windows().OpenWindow("StepOne");
        Windows().OpenWindow("StepTwo");
        EXPECT_TRUE(Attention::IsCovered());
        Windows().CloseWindow("StepOne", destroys);
        EXPECT_TRUE(Attention::IsCovered());
        Windows().CloseWindow("StepTwo", destroys);
        // Closing the second brings back a first one that was only hidden, so that has to be
        // closed again. A destroyed one doesn't return.
        if (!destroys) {
            EXPECT_TRUE(Attention::IsCovered()) << "the hidden one has come back";
            Windows().CloseWindow("StepOne");
        }
        EXPECT_FALSE(Attention::IsCovered());
    }
}

TEST_F(LevelWindowTest, TheLevelGoesOnWithAndWithoutTheWindow) {
    int steps = 0;
    LevelWindow::OpenThen("StepOne", [&] { ++steps; });
    EXPECT_TRUE(Windows().Back());
    EXPECT_EQ(steps, 1);

    // StepTwo is still registered but has lost its prefab, and Unknown has never had either. Each
    // must still run its step, which takes the count from 1 to 3.
    files.erase("Prefabs/UI/StepTwo");
    for (const char* missing : {"StepTwo", "Unknown"}) {
        LevelWindow::OpenThen(missing, [&] { ++steps; });
        Play(0.05f);
    }
    EXPECT_EQ(steps, 3);
    Forgive(testing::HasSubstr("StepTwo"));
    Forgive(testing::HasSubstr("Unknown"));
}

}  // namespace
