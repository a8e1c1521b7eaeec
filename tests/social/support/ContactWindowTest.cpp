/*
 * Uses the support window at home where no server answers, so each message fails to arrive. What
 * he wrote has to survive the failed sending as well as closing and opening the window again. The
 * helpers look the window up anew each time, as it is replaced in between.
 */
#include <gtest/gtest.h>

#include "engine/draw/Label.h"
#include "engine/ui/InputField.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "support/Levels.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"

namespace {

// The window of the support, at home, with nobody behind it.
class ContactWindowTest : public LevelTest {
protected:
    ContactWindowTest() {
        ComeHome();
        Open();
    }

    static void Open() {
        UIManager::Instance().OpenWindow(UINameConst::UIContactUs);
        // While the game shows that it is waiting, the window isn't ready for the test, even if
        // the wait ends without an answer.
        EXPECT_TRUE(Comes([] { return !Global::IsUIWaiting(); })) << "every wait ends";
    }
    static UIWindow& Window() {
        return *UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIContactUs);
    }
    static SceneObject& Find(const std::string& path) { return *Window().Owner().Find("Root/UI/" + path); }
    static InputField& Field() { return *Find("InputField").Get<InputField>(); }
};

TEST_F(ContactWindowTest, HisWordsStayUntilTheyHaveArrived) {
    EXPECT_NE(Find("Hint").Get<Label>()->text, "");
    Window().SimulateButtonClick("Root/UI/SendButton");
    EXPECT_TRUE(NoticeController::IsOpen()) << "an empty message isn't sent";
    // Closed at once, so that the next open notice can only be the one about the failed message.
    UIManager::Instance().CloseWindow(UINameConst::UINotice, true);

    ASSERT_TRUE(InputField::Current()) << "he can write at once";
    InputField::Current()->Write("Hello 🙂!");
    // The emoji is dropped while he writes; the characters around it stay.
    EXPECT_EQ(Field().Text(), "Hello !") << "the support can't read others";
    Window().SimulateButtonClick("Root/UI/SendButton");
    EXPECT_TRUE(Comes([] { return NoticeController::IsOpen() && !Global::IsUIWaiting(); }));
    UIManager::Instance().CloseWindow(UINameConst::UINotice, true);
    EXPECT_EQ(Field().Text(), "Hello !");

    Window().CloseWindowWithinUIMgr(true);
    Play(1);
    EXPECT_TRUE(UIMainGroupController::Instance()->isBtnsShowed());
    // This window is a new one, so its text comes from the kept draft and not from the old field.
    Open();
    EXPECT_EQ(Field().Text(), "Hello !");
}

}  // namespace
