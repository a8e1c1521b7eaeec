/*
 * A device finds out that the server has other progress, that the account is in use elsewhere or
 * that the disk is full, and these tests check when and how the player hears of it. Differ hands a
 * made-up server profile to the StorageManager, whose callback fills answers once a choice is
 * made. What is found in a level or while loading has to wait until he is home. After that the
 * tests look at which window is open, which scene they are in and which count of levels was kept.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>
#include <unistd.h>

#include "config/localization/LocalizationManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Label.h"
#include "engine/ui/Canvas.h"
#include "protocol/profile.pb.h"
#include "scenes/ClientMgr.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIChooseProgressController.h"

namespace {

using QuorraKit::Network::API::Protocol::Profile;

constexpr const char* question = UINameConst::UIChooseProgress;
constexpr const char *notice = UINameConst::UINotice, *yes = "Root/ButtonObject/RetryButton";
// The name of a button completes the path. It is Further for the home that is recommended on that
// side, and Other for the one that isn't.
const std::string servers = "Root/UI/Middle/LeftGroup/Button/", own = "Root/UI/Middle/RightGroup/Button/";

// A player on the title, who has played before, and whose account is in use on another device too.
class SDKEventsHandlerTest : public LevelTest {
protected:
    SDKEventsHandlerTest() {
        StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId = 7;
        StorageManager::Instance().NotePlay();
    }

    static StorageM3Game& Levels() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }
    static void GoHome() {
        SceneFsm::Instance().ChangeScene(SceneType::Home, {});
        Play(4);
    }
    // The server has other progress, in which so many levels are won.
    void Differ(int levels, bool isForced = false) {
        auto& storage = StorageManager::Instance();
        // The count is changed for a moment to write the profile, and then count and version are
        // put back, so that the device looks as if nothing had happened to it.
        const std::uint64_t ownVersion = storage.LocalVersion;
        const int before = Levels().PlayedLevelCount;
        Levels().PlayedLevelCount = levels;
        Profile profile;
        // A negative number stands for a profile that can't be parsed.
        profile.set_json(levels < 0 ? "torn" : storage.ToJson());
        // Each profile is newer than the one before: 1000, then 2000.
        profile.set_version(version_ += 1000);
        profile.set_force(isForced);
        Levels().PlayedLevelCount = before;
        storage.LocalVersion = ownVersion;
        storage.OnServerProfileConfict(profile, [this](bool result) { answers.push_back(result); });
    }
    // The server has all that he has done until now.
    static void Confirm() {
        // From here on the device has nothing that the server lacks, until he does something more.
        StorageManager::Instance().SetRemoteVersionACK(StorageManager::Instance().LocalVersion);
    }
    // Says which home is his, and stays with that when he is asked once more.
    static bool Choose(const std::string& button) {
        // The recommended home takes one tap, the other one a second tap in the notice. The result
        // is false if a button couldn't be pressed.
        return Press(question, button.c_str()) && (button.ends_with("Further") || Press(notice, yes));
    }
    static bool IsAsked() { return UIManager::Instance().GetOpenedWindowByPath(question); }
    static bool IsTold() { return UIManager::Instance().GetOpenedWindowByPath(notice); }

    std::vector<bool> answers;

private:
    std::uint64_t version_ = 0;
};

TEST_F(SDKEventsHandlerTest, OnTheTitleThePlayerChoosesHisProgress) {
    Levels().PlayedLevelCount = 5;
    Differ(30);
    EXPECT_TRUE(Comes(IsAsked));
    // The callback doesn't run before he has chosen.
    EXPECT_TRUE(answers.empty());
    EXPECT_TRUE(Choose(servers + "Further"));
    EXPECT_EQ(answers, std::vector<bool>{true});
    EXPECT_EQ(Levels().PlayedLevelCount, 30);
}

// His other devices would follow, and nothing brings it back.
TEST_F(SDKEventsHandlerTest, TheFurtherHomeIsNotLostByOneTap) {
    Levels().PlayedLevelCount = 47;
    Differ(12);
    const std::string smaller = servers + "Other";
    // He backs out twice, first with the back key and then with the button, and has to find the
    // question open and his progress whole each time.
    for (const bool takesBackKey : {true, false}) {
        EXPECT_TRUE(Press(question, smaller.c_str()));
        ASSERT_TRUE(Comes(IsTold));
        const SceneObject& window = UIManager::Instance().GetOpenedWindowByPath(notice)->Owner();
        // 47 levels are won, so he stands at level 48, which he would lose.
        EXPECT_THAT(window.GetAt<Label>("Root/Text")->text, testing::HasSubstr("level 48"));
        Play(0.2f);
        // A tap this early, 0.2 seconds after the notice was seen, has to be ignored.
        Tap(LocalToScreen(*window.Find(yes), {}));
        EXPECT_TRUE(IsTold()) << "he can't have read it yet";
        EXPECT_TRUE(takesBackKey ? UIManager::Instance().Back()
                                 : Press(notice, "Root/ButtonObject/MapButton"));
        Play(1);
        EXPECT_TRUE(IsAsked() && !IsTold()) << "he can still choose";
        EXPECT_EQ(Levels().PlayedLevelCount, 47);
    }
    EXPECT_TRUE(Choose(smaller));
    EXPECT_EQ(Levels().PlayedLevelCount, 12);
}

// A device that only lies open at home saves later than the one that he plays on.
TEST_F(SDKEventsHandlerTest, TheHomeInWhichHeHasDoneMoreIsRecommended) {
    auto& deeds = StorageManager::Instance().GetStorage<StorageCommon>()->Deeds;
    // The profile is written with one deed more than the device has, and the deed is taken back
    // afterwards, as Differ restores just the levels and the version. With equal levels it is the
    // deeds that make the difference.
    deeds.Stamp(deeds + 1);
    Differ(Levels().PlayedLevelCount);
    deeds.Stamp(deeds - 1);
    EXPECT_TRUE(Comes(IsAsked));
    EXPECT_TRUE(Choose(servers + "Further"));
}

TEST_F(SDKEventsHandlerTest, ProgressThatCannotBeReadIsNoAnswer) {
    Differ(-1);
    EXPECT_TRUE(Comes(IsAsked));
    // Torn progress is not the recommended one, so its button is Other.
    EXPECT_TRUE(Choose(servers + "Other"));
    EXPECT_TRUE(Comes(IsTold));
    // The question stays open and no answer goes back, so he can still keep his own home.
    EXPECT_TRUE(IsAsked());
    EXPECT_TRUE(answers.empty());
}

TEST_F(SDKEventsHandlerTest, NobodyIsAskedInTheMiddleOfALevel) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    Differ(30);
    // Now two things wait for him at home, the question and the news of the other device.
    EventManager::Instance().Trigger<AccountLoginOtherDeviceEvent>().Trigger();
    Play(3);
    EXPECT_FALSE(IsAsked() || IsTold());

    GoHome();
    EXPECT_TRUE(Comes(IsAsked));
    Play(2);
    EXPECT_FALSE(IsTold()) << "one thing at a time";
    EXPECT_TRUE(Choose(servers + "Further"));
    EXPECT_EQ(answers, std::vector<bool>{true});
    EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    Play(2);
    // The answer has led to the title, and so the other notice is dropped too and not shown late.
    EXPECT_FALSE(IsAsked() || IsTold()) << "his next tap on play logs in anew";
}

TEST_F(SDKEventsHandlerTest, OfTheOtherDeviceHeHearsAtHome) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    EventManager::Instance().Trigger<AccountLoginOtherDeviceEvent>().Trigger();
    Play(3);
    EXPECT_FALSE(IsTold());
    GoHome();
    EXPECT_TRUE(Comes(IsTold));
    EXPECT_TRUE(Press(notice, yes));
    EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    Play(2);
    EXPECT_FALSE(IsTold()) << "once is enough";
}

// No level ends in progress that it didn't begin in. Whoever has only begun it loses nothing.
TEST_F(SDKEventsHandlerTest, WhatTheServerHasDecidedWaitsForTheEndOfTheLevel) {
    Levels().PlayedLevelCount = 5;
    // This has to follow the change of the count, so that the 5 levels count as known to the
    // server.
    Confirm();
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    Tap(Vec2{1, 1});
    Differ(30);
    Play(2);
    // The profile is there, but the running level keeps the progress that it began in.
    EXPECT_EQ(Levels().PlayedLevelCount, 5);
    GoHome();
    EXPECT_TRUE(Comes(IsTold));
    // The server's 30 levels are in place without a question, and he is just told.
    EXPECT_EQ(Levels().PlayedLevelCount, 30);
    EXPECT_TRUE(Press(notice, yes));
    EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    EXPECT_FALSE(IsAsked());
}

// When it was found, this device had nothing to lose.
TEST_F(SDKEventsHandlerTest, WhoHasWonSomethingSinceIsAsked) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    Confirm();
    Differ(30);
    // The order matters: the profile was found while there was nothing to lose, and the win comes
    // after it. The decision has to be made anew at home, where his 31 levels still stand until he
    // answers.
    Levels().PlayedLevelCount = 31;
    UserData::Instance().Give({RewardOf(ResourceId::Coin, 50)},
                              {UserData::Reason::ITEM_CHANGE_REASON_LEVEL_WIN});
    GoHome();
    EXPECT_TRUE(Comes(IsAsked));
    EXPECT_EQ(Levels().PlayedLevelCount, 31);
}

TEST_F(SDKEventsHandlerTest, WhatIsFoundOnTheWayWaitsForTheHome) {
    ClientMgr::Instance().BeforeEnterWorld();
    ASSERT_TRUE(Comes([] { return Place().starts_with("Loading"); }));
    Differ(30);
    // Looks every tenth of a second, so that a question which shows up during the loading is
    // caught.
    while (Place().starts_with("Loading")) {
        EXPECT_FALSE(IsAsked());
        Play(0.1f);
    }
    EXPECT_TRUE(Comes(IsAsked));
    // The server has more, so his own home is the one that needs the second tap.
    EXPECT_TRUE(Choose(own + "Other"));
    EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    Play(2);
    EXPECT_FALSE(IsAsked()) << "once is enough";
}

TEST_F(SDKEventsHandlerTest, AtHomeBothAnswersLeadToTheTitle) {
    for (const std::string& answer : {servers + "Further", own + "Other"}) {
        GoHome();
        UserData::Instance().Give({RewardOf(ResourceId::Coin, 10)},
                                  {UserData::Reason::ITEM_CHANGE_REASON_DEBUG});
        // In the first round the server has 0 + 2 levels and he takes them. In the second it has 2
        // + 2 and he keeps his own, so the count ends at 2.
        Differ(Levels().PlayedLevelCount + 2);
        ASSERT_TRUE(Comes(IsAsked));
        EXPECT_TRUE(Choose(answer));
        EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
        EXPECT_FALSE(IsTold()) << "he knows it already";
    }
    EXPECT_EQ(Levels().PlayedLevelCount, 2);
}

// Each try of each file fails, and so does the installation of what came with the game.
TEST_F(SDKEventsHandlerTest, OfAFullDiskHeHearsOnceAndAtHome) {
    const auto fail = [] {
        auto& events = EventManager::Instance();
        const std::string words =
            LocalizationManager::Instance().GetLocalizedString("&key.UI_storage_full_notice_text");
        // Six events in all, a failed download and a window with the same words three times over,
        // have to end in one box.
        for (int i = 0; i < 3; ++i) {
            events.Trigger<DownloadFileEvent>().Data("", "DiskFullException", "", 0).Trigger();
            events.Trigger<ConfirmWindowEvent>().Data({.DescString = words}).Trigger();
        }
    };
    const auto isTold = [] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox); };
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    fail();
    Play(2);
    EXPECT_FALSE(isTold());
    GoHome();
    ASSERT_TRUE(Comes(isTold));
    // The same again while the box is open must not put a second one behind it.
    fail();
    EXPECT_TRUE(Press(UINameConst::UIMsgBox, "GeneralPopupContent/ButtonGroup/ButtonOK"));
    Play(4);
    EXPECT_FALSE(isTold());
}

// It waits for room, and is tried again for some seconds before anybody is troubled.
TEST_F(SDKEventsHandlerTest, OfProgressThatCannotBeWrittenHeHearsAtHome) {
    const auto isTold = [] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox); };
    const std::filesystem::path folder = testing::TempDir() + "full-" + std::to_string(getpid());
    GoHome();
    Preferences::Open(folder);
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    rlimit room{};
    getrlimit(RLIMIT_FSIZE, &room);
    // The hard limit stays as it was, since the soft one can be raised again later just up to
    // there.
    const rlimit none{1000, room.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    StorageManager::Instance().SaveToLocal();
    Play(2);
    EXPECT_FALSE(isTold());
    // Waits at most 1000 * 0.02 = 20 seconds of the game and at least 10 real milliseconds in each
    // step, so that both kinds of time go on.
    for (int wait = 0; wait < 1000 && !isTold(); ++wait) {
        Play(0.02f);
        usleep(10'000);
    }
    EXPECT_TRUE(isTold());
    Forgive(testing::HasSubstr("the preferences can't be written"));

    // There has to be room again before the next save.
    setrlimit(RLIMIT_FSIZE, &room);
    StorageManager::Instance().SaveToLocal();
    // Opened anew, the preferences show what has reached the folder and not what was still in
    // memory.
    Preferences::Open(folder);
    EXPECT_TRUE(Preferences::Has("StorageData"));
    Preferences::Close();
    std::filesystem::remove_all(folder);
}

TEST_F(SDKEventsHandlerTest, OnTheTitleNoNoticeIsNeeded) {
    EventManager::Instance().Trigger<AccountLoginOtherDeviceEvent>().Trigger();
    // The event came on the title, where he has to log in anyway, and it must not be kept for the
    // home.
    Play(2);
    GoHome();
    EXPECT_FALSE(IsTold());
}

}  // namespace
