/*
 * Follows a notice from the configuration to the desktop. The test loads one notice and its
 * translations, then leaves the game three times: before the player has agreed, after he has, and
 * after he has taken it back. Desktop collects what arrives in one list that is never emptied, so
 * the expected lines grow from step to step.
 */
#include "plugins/NotificationSubsystem.h"

#include <gmock/gmock.h>

#include "config/localization/LocaleConfigManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/system/Notices.h"
#include "engine/time/Clock.h"
#include "support/Desktop.h"
#include "support/Saves.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using NotificationSubsystemTest = SaveTest;

TEST_F(NotificationSubsystemTest, NobodyIsCalledWhoHasNotAskedForIt) {
    files["Configs/Home/globaldata"] =
        R"({"global": [{}], "resource": [], "boosts": [],
            "pushnotification": [{"id": 1, "type": 1, "timeInSecond": 10, "text": "Hello"}]})";
    MainDataConfigManager::Instance().InitConfigs();
    LocaleConfigManager::Instance().AddLocaleConfig(
        "en", R"([{"Key": "NAME", "Value": "Mia"}, {"Key": "Hello", "Value": "Come & play"}])");
    Clock::SetWallTime(0);
    Start();
    takesItsTime = true;
    Desktop desktop;
    Notices::Open("game");
    NotificationSubsystem notices;
    // Until the desktop has heard so much, and a little longer.
    const auto leave = [&](std::size_t lines) {
        notices.CreateLocalNotification();
        // The notice is due after 10 seconds, so 15 are enough to make it come.
        Frame(15);
        Comes([&] { return desktop.heard.size() >= lines; });
        Play(0.1);
    };
    leave(0);
    EXPECT_THAT(desktop.heard, IsEmpty());
    notices.SetNotification(true);
    leave(1);
    // Title and text are looked up by key, and the ampersand reaches the desktop escaped.
    EXPECT_THAT(desktop.heard, ElementsAre("Mia: Come &amp; play"));
    notices.SetNotification(false);
    // The second line, with a minus, is the notice being taken back.
    leave(2);
    EXPECT_THAT(desktop.heard, ElementsAre("Mia: Come &amp; play", "-Mia: Come &amp; play"));
    Notices::Close();
}

}  // namespace
