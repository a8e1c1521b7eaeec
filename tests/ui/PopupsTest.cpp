/*
 * Opens the game's popups through their controllers and checks what each one answers, when it goes
 * and what it leaves behind. A test opens a window, lets time pass with Play, presses a button by
 * its path or goes back, then reads the words the callbacks left in Recorder. Reading them also
 * clears them, so a check sees just what was said since the last one. The reward tests add storage
 * and a purse to the same fixture, since rewards are booked before a window shows them.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "config/localization/LocaleConfigManager.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Template.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Touch.h"
#include "storage/StorageManager.h"
#include "storage/resources/Reward.h"
#include "support/Global.h"
#include "support/Windows.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIMsgBoxController.h"
#include "ui/popups/UITransitionController.h"
#include "ui/popups/UIWaitingController.h"
#include "ui/popups/WaitingHold.h"
#include "ui/popups/spare/UIPublicTextFlyController.h"
#include "util/CommonUtils.h"

namespace {

constexpr const char* box = "Home/UIMsgBox";
constexpr const char* notice = "Common/Notice";
constexpr const char* waiting = "Home/UIWaiting";
constexpr const char* rewards = "Common/UIGetReward";

// The game's own templates, for windows that others only call.
class PopupsTest : public WindowsTest {
protected:
    // The key is the path below the folder without its extension, such as Loading/Common/Notice,
    // so a test can replace a single template. The cache is cleared once the files are in place,
    // so that no template parsed for an earlier test is used again.
    PopupsTest() {
        for (const auto& file : std::filesystem::recursive_directory_iterator("content/templates"))
            if (file.is_regular_file())
                files.emplace(file.path().lexically_relative("content/templates").replace_extension(),
                              ReadFile(file.path()));
        Templates::ClearCache();
        LocaleConfigManager::Instance().AddLocaleConfig(
            "en", R"([{"Key": "UI_button_ok", "Value": "OK"}, {"Key": "UI_button_no", "Value": "No"}])");
    }

    static std::string ReadFile(const std::filesystem::path& path) {
        std::ifstream file(path);
        return {std::istreambuf_iterator(file), {}};
    }
    static Callback<> Say(const char* word) {
        return [word] { Recorder::Say(word); };
    }
    // A window that isn't open fails the test but leaves just this helper: the caller goes on to
    // its next line.
    static void Press(const char* window, const char* button) {
        UIWindow* open = Windows().GetOpenedWindowByPath(window);
        ASSERT_TRUE(open) << window;
        open->SimulateButtonClick(button);
    }
    static void Notice(Callback<> ok, Callback<> cancel = {}) {
        NoticeUIData data;
        data.OKCallback = std::move(ok);
        data.CancelCallback = std::move(cancel);
        data.HasCancelButton = true;
        CommonUtils::OpenCommonConfirmWindow(data);
    }
};

TEST_F(PopupsTest, EachAnswerRunsItsOwnCallback) {
    const struct {
        const char *window, *button, *told;
    } cases[] = {
        {box, "GeneralPopupContent/ButtonGroup/ButtonOK", "ok"},
        {box, "GeneralPopupContent/ButtonGroup/ButtonCancel", "cancel"},
        {box, "GeneralPopupContent/Top/Btnclose", "cancel"},
        {notice, "Root/ButtonObject/RetryButton", "ok"},
        {notice, "Root/ButtonObject/MapButton", "cancel"},
        {notice, "Root/ButtonClose", "cancel"},
    };
    for (const auto& [window, button, told] : cases) {
        // This compares pointers, not texts. It works because the table holds the very pointer
        // named box.
        if (window == box)
            UIMsgBoxController::Popup({.onButtonOk = Say("ok"), .onButtonCancel = Say("cancel")});
        else
            Notice(Say("ok"), Say("cancel"));
        Play(0.3f);
        Press(window, button);
        EXPECT_EQ(Recorder::Said(), told) << window << " " << button;
        Play(0.3f);
        EXPECT_EQ(Seen(), "");
    }
}

// Whoever asked waits for an answer, also when the player gives it with the back key.
TEST_F(PopupsTest, TheBackKeyAnswersLikeTheWayOut) {
    const auto ok = Say("ok"), no = Say("cancel");
    const auto tell = [](NoticeUIData data) { CommonUtils::OpenCommonConfirmWindow(data); };
    const struct {
        const char* question;
        std::function<void()> ask;
        const char* told;
        bool stays = false;
    } cases[] = {
        {"a box", [&] { UIMsgBoxController::Popup({.onButtonOk = ok, .onButtonCancel = no}); }, "cancel"},
        {"one that only tells",
         [&] { UIMsgBoxController::Popup({.showClose = false, .onButtonOk = ok, .onButtonCancel = no}); },
         "ok"},
        {"a notice", [&] { tell({.OKCallback = ok, .CancelCallback = no}); }, "cancel"},
        {"one that only tells",
         [&] { tell({.OKCallback = ok, .CancelCallback = no, .HasCloseButton = false}); }, "ok"},
        {"one that has to be answered", [&] { tell({.CancelCallback = no, .IsLockSystemBack = true}); }, "",
         true},
        {"a wait", [&] { UIWaitingController::Popup(10, no); }, "", true},
        {"a curtain", [&] { UITransitionController::Show({}); }, "", true},
    };
    for (const auto& [question, ask, told, stays] : cases) {
        // Quick lies below each popup, so seeing it at the end means that the popup has gone. The
        // wait of 10 seconds has had only one by then, so its callback can't have come from
        // running out.
        Windows().OpenWindow("Quick");
        Play(0.1f);
        Recorder::Said();
        ask();
        Play(0.5f);
        EXPECT_TRUE(Windows().Back());
        EXPECT_EQ(Recorder::Said(), told) << question;
        Play(0.5f);
        EXPECT_EQ(Seen() != "Quick", stays) << question << ": " << Seen();
        Windows().CloseAllWindows();
        Recorder::Said();
    }
}

// A retry that fails at once asks again, from inside the answer to the first question.
TEST_F(PopupsTest, WhatAnAnswerShowsAnewStays) {
    // The first press says "again" and opens the same window anew from inside the answer. The
    // second press finds a window only if closing the old one hasn't taken the new one along.
    const auto again = [](const char* window, const char* button, const Callback<>& show) {
        show();
        Play(0.3f);
        Press(window, button);
        Play(0.5f);
        EXPECT_EQ(Recorder::Said(), "again") << window;
        Press(window, button);
        Play(0.5f);
        EXPECT_EQ(Recorder::Said(), "done") << window;
        EXPECT_EQ(Seen(), "") << window;
    };
    again(box, "GeneralPopupContent/ButtonGroup/ButtonOK", [] {
        UIMsgBoxController::Popup({.onButtonOk = [] {
            Recorder::Say("again");
            UIMsgBoxController::Popup({.onButtonOk = Say("done")});
        }});
    });
    again(notice, "Root/ButtonObject/RetryButton", [] {
        Notice([] {
            Recorder::Say("again");
            Notice(Say("done"));
        });
    });

    // No button here: the wait runs out after 1 second and its callback starts another. At 1.5 the
    // second has about half a second left, so the window is open; at 2.5 it has run out as well.
    UIWaitingController::Popup(1, [] {
        Recorder::Say("again");
        UIWaitingController::Popup(1, Say("done"));
    });
    Play(1.5f);
    EXPECT_EQ(Recorder::Said(), "again");
    EXPECT_TRUE(Windows().GetOpenedWindowByPath(waiting));
    Play(1);
    EXPECT_EQ(Recorder::Said(), "done");
    EXPECT_EQ(Seen(), "");
}

// He has left what he waited for, and waits for something else, when the first answer comes.
TEST_F(PopupsTest, ALateAnswerEndsNobodyElsesWait) {
    const auto isWaiting = [] { return Windows().GetOpenedWindowByPath(waiting) != nullptr; };
    WaitingHold first = WaitingHold::Take();
    Windows().CloseAllWindows();
    WaitingHold second = WaitingHold::Take();
    first.Release();
    EXPECT_TRUE(isWaiting());
    // The right side runs first, so the new hold is taken before the old one is let go. Letting go
    // must not close the window under the new hold.
    second = WaitingHold::Take();
    EXPECT_TRUE(isWaiting()) << "he has begun another one";
    second.Release();
    EXPECT_FALSE(isWaiting());
}

TEST_F(PopupsTest, TheOtherWaitShowsItselfLateAndCallsBackOnce) {
    const char* path = "Common/Waiting";
    // The values are the whole wait, the delay before the picture turns up, and the callback. So
    // the picture is still hidden at 0.4, shows at 0.7, and the wait has ended at 1.2.
    const auto wait = [&] { Windows().OpenWindow(path, {1.0f, 0.5f, Say("late")}); };
    wait();
    const Ref<SceneObject> spinner = Windows().GetOpenedWindowByPath(path)->Owner().Find("Image");
    Play(0.4f);
    EXPECT_FALSE(spinner->IsActive());
    Play(0.3f);
    EXPECT_TRUE(spinner->IsActive());
    Play(0.5f);
    EXPECT_EQ(Recorder::Said(), "late");
    // This wait is closed before its second is over, and the next one brings no callback. Silence
    // after 1.2 seconds shows that the old callback isn't kept for the new opening.
    wait();
    Windows().CloseWindow(path);
    Windows().OpenWindow(path, {1.0f});
    Play(1.2f);
    EXPECT_EQ(Recorder::Said(), "");
    EXPECT_EQ(Seen(), "");
}

TEST_F(PopupsTest, TextsThatFloatUpStayUntilTheLastOneIsRead) {
    const char* path = "Home/UIPublicTextFly";
    const auto texts = [&] { return Windows().GetOpenedWindowByPath(path)->Owner().ChildCount() - 1; };
    // Texts come 2 seconds apart, so the first is 22 seconds old at the check and still counted.
    // The eleventh adds nothing, and once the window has closed a new text counts from one again.
    for (int i = 0; i < 11; ++i) {
        UIPublicTextFlyController::Show("UI_button_ok");
        Play(2);
    }
    EXPECT_EQ(texts(), 10) << "more than that find no room";
    Play(2);
    EXPECT_EQ(Seen(), "");
    UIPublicTextFlyController::Show("UI_button_ok");
    EXPECT_EQ(texts(), 1);
}

// A curtain turns touches off, yet a notice above it needs them, so they are on while it is open
// and off again after the answer.
TEST_F(PopupsTest, ANoticeCanBeAnsweredAboveTheCurtain) {
    UITransitionController::Show(Say("covered"));
    Play(1);
    Notice(Say("ok"));
    Play(0.3f);
    EXPECT_TRUE(Touch::AreWidgetsEnabled());
    Press(notice, "Root/ButtonObject/RetryButton");
    Play(0.3f);
    EXPECT_FALSE(Touch::AreWidgetsEnabled());
    EXPECT_EQ(Recorder::Said(), "covered ok");

    Notice(Say("ok"));
    UITransitionController::Show(Say("covered"));
    Play(0.3f);
    EXPECT_TRUE(Touch::AreWidgetsEnabled()) << "the next curtain falls behind it";
}

TEST_F(PopupsTest, AQuestionThatCantBeAskedIsAnsweredWithNo) {
    Routines routines;
    files["Loading/Common/Notice"] = "{";
    Templates::ClearCache();
    Notice(Say("ok"), Say("cancel"));
    // The answer must not hang on a tween, as those are all stopped before time goes on.
    Tween::KillAll();  // The player leaves his home just then.
    Play(0.1f);
    EXPECT_EQ(Recorder::Said(), "cancel");
    Forgive(testing::HasSubstr("Loading/Common/Notice"));
}

TEST_F(PopupsTest, NoWindowShinesThroughTheOneAboveIt) {
    UIMsgBoxController::Popup({});
    Play(0.5f);
    const Ref<SceneObject> below = &Windows().GetOpenedWindowByPath(box)->Owner();
    // A part counts as seen unless a CanvasGroup on it has an alpha below 1; a part without such a
    // group is seen.
    const auto isSeen = [below](const char* part) {
        return std::ranges::none_of(below->Find(part)->Components(), [](const auto& component) {
            const auto* group = dynamic_cast<CanvasGroup*>(component.get());
            return group && group->alpha < 1;
        });
    };
    const auto ask = [](Callback<> ok) {
        Notice(std::move(ok));
        Play(0.5f);
    };
    ask({});
    EXPECT_FALSE(isSeen("GeneralPopupContent"));
    EXPECT_TRUE(isSeen("Shade"));
    Press(notice, "Root/ButtonObject/RetryButton");
    Play(0.5f);
    EXPECT_TRUE(isSeen("GeneralPopupContent"));

    // The answer closes the box below as well, and its content must not come back for the moment
    // in which both windows are leaving.
    ask([below] { below->Get<UIWindow>()->CloseWindowWithinUIMgr(true); });
    Press(notice, "Root/ButtonObject/RetryButton");
    Play(0.1f);
    ASSERT_TRUE(below);
    EXPECT_FALSE(isSeen("GeneralPopupContent")) << "it leaves with the other one";
}

// ---- Rewards ----

class RewardsTest : public PopupsTest {
protected:
    RewardsTest() {
        Preferences::Close();
        StorageManager::Instance().Init();
    }

    static void Give(int id, int amount, const char* word) {
        UIGetRewardController::Show({RewardOf(id, amount)}, Say(word), {});
    }
    static int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }

private:
    // Members are built before the constructor's body runs, so this is there when the storage is
    // initialised.
    Global<UserData> purse_;
};

TEST_F(RewardsTest, AreOwnedBeforeTheyAreShown) {
    Give(201, 30, "left");
    EXPECT_EQ(Coins(), 30);
    Play(0.3f);
    Tap();
    EXPECT_TRUE(Windows().GetOpenedWindowByPath(rewards)) << "it is still coming";

    // The second reward arrives while the first is on show. The next tap ends neither of them;
    // after the two later taps both callbacks have run, in the order in which the rewards came.
    Give(101, 5, "left again");
    Play(0.5f);
    Tap();
    EXPECT_EQ(Recorder::Said(), "");
    Play(0.5f);
    Tap();
    Tap();
    Play(0.3f);
    EXPECT_EQ(Recorder::Said(), "left left again");
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(Errors(), "Can't find resource 201\nCan't find resource 101")
        << "without its table nobody knows the rewards' pictures";
}

TEST_F(RewardsTest, AreOwnedWithoutAWindow) {
    files["Prefabs/UI/Common/UIGetReward"] = "{";
    Templates::ClearCache();
    // No time passes between the gift and the checks, so with no window to wait for the callback
    // has to run inside Show.
    Give(201, 30, "left");
    EXPECT_EQ(Coins(), 30);
    EXPECT_EQ(Recorder::Said(), "left");
    Forgive(testing::HasSubstr("Common/UIGetReward"));
}

}  // namespace
