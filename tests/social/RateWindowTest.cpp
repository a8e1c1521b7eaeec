/*
 * A player comes home from won levels and is asked to rate the game, and the test follows each of
 * the three answers to the next visit. Coming home runs the checks of StateInHome, of which the
 * fixture leaves just the one for the rating. A day is slept over between visits.
 */
#include <gtest/gtest.h>

#include "engine/time/Clock.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/visit/StateInHome.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageTovel.h"
#include "support/Levels.h"
#include "support/Server.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A game with a page in a store, and a support that is out just now.
struct StorePage {
    // StorePage is the first base of the test class, so the server is named before the constructor
    // of LevelTest runs.
    StorePage() { NameServer("http://127.0.0.1:1", R"(, "gpstore_url": "https://example.org")"); }
};

// Somebody comes home from levels that he has won. Nobody there has anything else to ask.
class RateWindowTest : StorePage, public LevelTest {
protected:
    RateWindowTest() {
        std::erase_if(StateInHome::Instance().Checks,
                      [](const HomeCheck& check) { return check.tag != "CheckRateUs"; });
        ComeHomeAfter(30);
    }

    static void ComeHomeAfter(int wins) {
        Enter(10001);
        // A failed ASSERT leaves this function but not its caller.
        ASSERT_TRUE(Comes(IsPlaying));
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount += wins;
        ComeHome();
        Play(2);
    }
    static void SleepOverIt() { Clock::SetWallTime(Clock::WallTime() + 24 * 3600 * 1000); }
    static bool IsAsked() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIRateUs); }
    static bool SeesMainScreen() {
        const auto* screen = UIMainGroupController::Instance();
        return screen && screen->isBtnsShowed();
    }
};

TEST_F(RateWindowTest, IsAskedUntilHeHasSaidSomething) {
    // If writes is set, the button leads on to the window for the support, which has to be closed
    // too. If isLast is set, he isn't asked again.
    const struct {
        const char* button;
        bool writes, isLast;
    } answers[] = {{"Root/CloseButton", false, false},
                   {"Root/LikeUsButton", false, true},
                   {"Root/RateUsButton", true, true}};
    for (const auto& [button, writes, isLast] : answers) {
        SCOPED_TRACE(button);
        ComeHomeAfter(3);
        ASSERT_TRUE(Press(UINameConst::UIRateUs, button));
        if (writes) ASSERT_TRUE(Press(UINameConst::UIContactUs, "Root/UI/ButtonClose"));
        EXPECT_TRUE(Comes(SeesMainScreen));
        SleepOverIt();
        ComeHomeAfter(3);
        EXPECT_EQ(IsAsked(), !isLast);
        UIManager::Instance().CloseWindow(UINameConst::UIRateUs, true);
        SleepOverIt();
        // Forgets the answer, so that the next button starts with a player who may be asked.
        StorageManager::Instance().GetStorage<StorageTovel>()->RateUsData.Finished = false;
    }
}

}  // namespace
