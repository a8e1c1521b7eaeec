#include "engine/system/Notices.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "engine/time/Clock.h"
#include "plugins/spare/MobileNotificationManager.h"
#include "support/Desktop.h"
#include "support/World.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// In milliseconds, as are the moments of notices: noon + 5000 is five seconds later. Frames are
// counted in seconds.
constexpr std::int64_t noon = 1798718400000;  // 2026-12-31
constexpr double minute = 60;

class NoticesTest : public WorldTest {
protected:
    NoticesTest() {
        takesItsTime = true;
        Clock::SetWallTime(noon);
        Notices::Open("game");
    }
    // Closes before the desktop goes, since members are destroyed after this body.
    ~NoticesTest() override { Notices::Close(); }

    // Lets everybody on the bus say what he has to.
    static void Listen() { Play(0.1); }
    // Whether the desktop hears so much, and no more.
    bool Hears(std::size_t lines) const {
        // It returns as soon as the number is reached, so a line that comes later is only noticed
        // after a further Listen.
        return Comes([&] { return desktop.heard.size() >= lines; }) && desktop.heard.size() == lines;
    }

    Desktop desktop;
};

TEST_F(NoticesTest, EachIsShownOnceWhenItsMomentHasCome) {
    const std::vector<Notices::Notice> plan = {
        {noon + 5000, "Mia", "2 < 3 & more"}, {noon + 60000, "Mia", "later"}, {noon + 5000, "<b>", "too"}};
    // Each plan replaces the one before. If they added up, the two notices due after five seconds
    // would be heard six times.
    for (int leaving = 0; leaving < 3; ++leaving) Notices::Plan(plan);
    Listen();
    EXPECT_THAT(desktop.heard, IsEmpty());
    Frame(6);
    EXPECT_TRUE(Hears(2));
    Frame(1);
    Listen();
    // The text is escaped because desktops may read markup in it; the title is passed on as it is.
    EXPECT_THAT(desktop.heard, ElementsAre("Mia: 2 &lt; 3 &amp; more", "<b>: too"));

    // An empty plan takes back the two that are shown and drops "later", whose minute then passes
    // without a word.
    Notices::Plan({});  // He is back.
    Frame(minute);
    EXPECT_TRUE(Hears(4));
    EXPECT_THAT(desktop.heard, ElementsAre("Mia: 2 &lt; 3 &amp; more", "<b>: too",
                                           "-Mia: 2 &lt; 3 &amp; more", "-<b>: too"));
}

TEST_F(NoticesTest, TheyGoByThePlayersClock) {
    Notices::Plan(
        {{noon + 60000, "a", "missed"}, {noon + 600000, "a", "just missed"}, {noon + 3600000, "a", "next"}});
    Listen();
    // It is 11:00 now, and 11:02 after the frames, so even the first notice is 59 minutes away.
    Clock::SetWallTime(noon - 3600000);
    Frame(2 * minute);
    Listen();
    EXPECT_THAT(desktop.heard, IsEmpty()) << "it is an hour earlier now";
    // At 12:15 the first is 14 minutes late and is dropped, while the second is only 5 minutes
    // late and still shown.
    Clock::SetWallTime(noon + 15 * 60000);
    EXPECT_TRUE(Hears(1));
    Clock::SetWallTime(noon + 60 * 60000);
    EXPECT_TRUE(Hears(2));
    EXPECT_THAT(desktop.heard, ElementsAre("a: just missed", "a: next"));
}

// It may think as long as it wants. Whoever is back by then finds nothing left.
TEST_F(NoticesTest, NobodyWaitsForTheDesktop) {
    // The desktop still hears what it is told but gives no answer until Answer is called.
    desktop.isSilent = true;
    bool isFound = false;
    const auto begin = std::chrono::steady_clock::now();
    Notices::FindDesktop([&] { isFound = true; });
    Notices::Plan({{noon + 1000, "a", "b"}});
    Frame(2);
    EXPECT_TRUE(Hears(1));
    // The taking back has to wait until the desktop has answered for the notice that it showed.
    Notices::Plan({});
    Listen();
    // Real time and not the game's: a call that blocked on the silent desktop would show here.
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(15));
    EXPECT_FALSE(isFound);
    EXPECT_THAT(desktop.heard, ElementsAre("a: b"));
    desktop.isSilent = false;
    desktop.Answer();
    EXPECT_TRUE(Hears(2));
    EXPECT_TRUE(isFound);
    EXPECT_THAT(desktop.heard, ElementsAre("a: b", "-a: b"));
}

TEST_F(NoticesTest, OneCanBeTakenBackComeAgainAndTellThatItLedBack) {
    std::string told;
    MobileNotificationManager::Init();
    MobileNotificationManager::OnNotificationReceived.Add(
        [&](const MobileNotificationManager::MobileNotification& notice) { told += notice.title + " "; });
    MobileNotificationManager::OnNotificationResponded.Add(
        [&](int id, const std::string& data) { told += std::to_string(id) + data + " "; });
    // Due in 60000 milliseconds, one minute, with "!" as the data that comes back with a click.
    const auto send = [](int id, const char* title, bool repeats = false) {
        MobileNotificationManager::SendNotification(id, 60000, title, "", "!", repeats);
    };
    send(1, "replaced");
    // The same number as the line above, so it takes the place of "replaced".
    send(1, "often", true);
    send(2, "once");
    send(3, "taken back");
    MobileNotificationManager::CancelScheduledNotification(3);
    Listen();
    Frame(minute + 1);
    EXPECT_TRUE(Hears(2));
    // Only the repeating one comes a second time, which makes three.
    Frame(minute + 1);
    EXPECT_TRUE(Hears(3));
    EXPECT_THAT(desktop.heard, ElementsAre("often: ", "once: ", "often: "));
    // Counted from zero in what was heard, so this is "once", whose number is 2.
    desktop.Click(1);
    Listen();
    EXPECT_EQ(told, "often once often 2! ");
    EXPECT_EQ(MobileNotificationManager::GetLastRespondedNotificationId(), 2);
    EXPECT_EQ(MobileNotificationManager::GetLastRespondedNotificationData(), "!");
    // Ends the repeating and takes back both times "often" was shown: three lines and two more.
    MobileNotificationManager::CancelScheduledNotification(1);
    EXPECT_TRUE(Hears(5)) << "both that can be seen";
}

// Whoever sends single ones needn't know when the others are planned anew.
TEST_F(NoticesTest, APlanReplacesOnlyTheLastOne) {
    // This one is replaced before its moment, so "old" is never shown. The single ones aren't part
    // of a plan and stay.
    Notices::Plan({{noon + 1000, "a", "old"}});
    for (const char* text : {"single", "another"}) Notices::Add({noon + 1000, "b", text});
    Notices::Plan({{noon + 1000, "a", "new"}});
    Frame(2);
    EXPECT_TRUE(Hears(3));
    Play(1);
    // Takes back only "new", the fourth line; the two single ones follow with TakeAllBack and make
    // six.
    Notices::Plan({});
    EXPECT_TRUE(Hears(4));
    Notices::TakeAllBack();
    EXPECT_TRUE(Hears(6));
    EXPECT_THAT(desktop.heard,
                ElementsAre("b: single", "b: another", "a: new", "-a: new", "-b: single", "-b: another"));
}

TEST_F(NoticesTest, AProgramThatEndsLeavesNothingBehind) {
    Notices::Plan({{noon, "a", "b"}});
    EXPECT_TRUE(Hears(1));
    Play(1);
    // The fixture closes once more at the end, so Close has to bear a second call.
    Notices::Close();
    // Nobody here listens any more, and its last words may still be on their way to the desktop.
    for (int wait = 0; wait < 10000 && desktop.heard.size() < 2; ++wait) {
        // The bus is served by GLib's main loop, which has to be turned by hand here, for about
        // ten seconds at the least before it gives up.
        g_main_context_iteration(nullptr, false);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_THAT(desktop.heard, ElementsAre("a: b", "-a: b"));
    // After the end a plan is ignored, and the question for a desktop gets no answer.
    Notices::Plan({{noon, "a", "c"}});
    Notices::FindDesktop([] { ADD_FAILURE() << "nobody may be asked"; });
    Listen();
    EXPECT_THAT(desktop.heard, testing::SizeIs(2));
}

}  // namespace
