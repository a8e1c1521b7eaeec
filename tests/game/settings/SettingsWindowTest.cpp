#include <gtest/gtest.h>

#include "config/localization/LocalizationManager.h"
#include "engine/system/Notices.h"
#include "engine/ui/Touch.h"
#include "plugins/NotificationSubsystem.h"
#include "support/Desktop.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// What the player chooses for himself, at home.
class SettingsWindowTest : public LevelTest {
protected:
    SettingsWindowTest() { ComeHome(); }

    // A copy of this program watches its bus. One that began while a room is on stage would end with a crash.
    Desktop desktop;
};

// Where nobody shows notices there is no bell.
TEST_F(SettingsWindowTest, ItsBellSaysWhetherHeIsCalled) {
    constexpr const char* bell = "Root/ButtonGroupBottom/NotificationButton";
    Notices::Open("game");
    const SceneObject* button = UIManager::Instance().OpenWindow(UINameConst::Settings)->Owner().Find(bell);
    EXPECT_FALSE(button->IsActive());
    takesItsTime = true;
    EXPECT_TRUE(Comes([&] { return button->IsActive(); }));
    takesItsTime = false;
    const bool before = NotificationSubsystem::Instance().IsNotificationOn();
    for (const bool isOn : {!before, before}) {
        ASSERT_TRUE(Press(UINameConst::Settings, bell));
        EXPECT_EQ(NotificationSubsystem::Instance().IsNotificationOn(), isOn);
        EXPECT_EQ(button->Find("OpenIcon")->IsActive(), isOn);
        EXPECT_EQ(button->Find("CloseIcon")->IsActive(), !isOn);
    }
    Notices::Close();
}

// Whoever only looks through the languages keeps his own.
TEST_F(SettingsWindowTest, AConfirmedLanguageIsSpokenFromTheTitleOn) {
    for (const bool isConfirmed : {false, true}) {
        const UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::UIChooseLanguage);
        Play(1);
        const SceneObject* languages = window->Owner().Find("Root/UI/Middle/Scroll View/Viewport/Content");
        const auto german = Touch::PlaceOn(languages->Child(2));  // The first is their pattern.
        ASSERT_TRUE(german);
        Tap(*german);
        Tap(*german);  // One is always chosen.
        ASSERT_TRUE(
            Press(UINameConst::UIChooseLanguage, isConfirmed ? "Root/UI/ButtonOK" : "Root/UI/ButtonClose"));
        Play(1);
        EXPECT_EQ(LocalizationManager::Instance().GetCurrentLocale(), isConfirmed ? "de" : "en");
    }
    EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
}

}  // namespace
