/*
 * Covers two ways to delay an action. DelayActionManager runs its actions within frames, so its
 * tests move time with Frame, and the latest request for a key wins. DelayAction works without
 * frames, on other threads and in real time, so its tests sleep or wait, and the first request of
 * a burst wins. An invoker such as Desk can bring its actions back to a chosen thread.
 */
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "core/timers/DelayActionManager.h"
#include "core/timers/spare/DelayAction.h"
#include "engine/time/Clock.h"
#include "support/World.h"

namespace {

class DelayedActionTest : public WorldTest {
protected:
    void Ask(const std::string& key, int milliseconds, const std::string& word) {
        delayed.DebounceInMainThread(key, milliseconds, [word] { Recorder::Say(word); });
    }

    DelayActionManager& delayed = DelayActionManager::Instance();
};

TEST_F(DelayedActionTest, OnlyTheLatestRequestRunsOnceItsTimeIsOver) {
    // Without a delay the action runs within the call; no frame is needed.
    Ask("ad", 0, "now");
    EXPECT_EQ(Recorder::Said(), "now");
    Ask("ad", 200, "first");
    Ask("mail", 250, "mail");
    Frame(0.15);
    // This starts the wait anew, so "second" is due at 150 + 200 = 350 milliseconds. At 300 only
    // the mail, due at 250, has run; at 360 the other follows.
    Ask("ad", 200, "second");
    Clock::SetWallTime(Clock::WallTime() - 3'600'000);  // The end of summer time.
    Frame(0.15);
    EXPECT_EQ(Recorder::Said(), "mail");
    Frame(0.06);
    EXPECT_EQ(Recorder::Said(), "second");
}

TEST_F(DelayedActionTest, OneMayAskForItselfAgainAndOneThatFailsIsOver) {
    delayed.DebounceInMainThread("ad", 100, [this] {
        // The new request is made while the old one is still running and must survive its failure.
        // It runs once, while the failed action isn't tried again.
        Ask("ad", 100, "again");
        throw std::runtime_error("no ad");
    });
    Ask("mail", 100, "mail");
    Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "mail");
    EXPECT_EQ(Errors(), "a delayed action failed: no ad");
    for (int i = 0; i < 5; ++i) Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "again");
}

// The thread that has made it does what others hand to it, whenever it finds the time.
class Desk : public ThreadInvoker {
public:
    bool InvokeRequired() const override { return std::this_thread::get_id() != own_; }
    // Blocks the caller until Work has run the action; an empty task_ means that it is done. Only
    // one caller at a time: a second action would replace the first.
    void Invoke(const std::function<void()>& action) override {
        std::unique_lock lock(lock_);
        task_ = action;
        changed_.notify_all();
        changed_.wait(lock, [this] { return !task_; });
    }

    bool HasTask() {
        std::unique_lock lock(lock_);
        // The limit turns an action that never comes into a failed test instead of one that hangs.
        return changed_.wait_for(lock, std::chrono::seconds(10), [this] { return bool(task_); });
    }
    void Work() {
        ASSERT_TRUE(HasTask());
        // Runs without the lock, so the action is free to call back into the desk. The caller
        // stays blocked in Invoke until task_ is cleared below.
        task_();
        const std::lock_guard lock(lock_);
        task_ = nullptr;
        changed_.notify_all();
    }

private:
    const std::thread::id own_ = std::this_thread::get_id();
    std::mutex lock_;
    std::condition_variable changed_;
    std::function<void()> task_;
};

TEST_F(DelayedActionTest, AnInvokerGetsWhatIsntOnItsThread) {
    const auto desk = std::make_shared<Desk>();
    std::thread::id mine, other;
    // On the desk's own thread the action has to run directly. Invoke would wait for a Work that
    // this same thread could never reach.
    DelayAction::Throttle("mine", 1000, desk.get(), [&] { mine = std::this_thread::get_id(); });
    EXPECT_EQ(mine, std::this_thread::get_id());
    DelayAction::Debounce("other", 1, desk, [&] { other = std::this_thread::get_id(); });
    desk->Work();
    EXPECT_EQ(other, std::this_thread::get_id());
}

TEST_F(DelayedActionTest, AThrottledActionRunsAtOnceAndThenRests) {
    std::string done;
    const auto ask = [&](const std::string& key, int milliseconds) {
        DelayAction::Throttle(key, milliseconds, [&done, key] { done += key; });
    };
    for (int i = 0; i < 3; ++i) {
        ask("hour ", 3'600'000);
        ask("moment ", 1);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_EQ(done, "hour moment moment moment ");
}

TEST_F(DelayedActionTest, WhoStopsThemWaitsForNoActionThatWaitsForHim) {
    const auto desk = std::make_shared<Desk>();
    std::string done;
    DelayAction::Debounce("handed over", 1, desk, [&] { done += "too late"; });
    ASSERT_TRUE(desk->HasTask());
    // The other thread is blocked in Invoke until this one calls Work, so StopAll must return
    // without waiting for it. The action handed over is then worked off without any effect.
    DelayAction::StopAll();
    desk->Work();
    DelayAction::Debounce("next", 1, desk, [&] {
        // Called from within an action, StopAll mustn't wait for that action to end.
        DelayAction::StopAll();
        done += "next";
    });
    desk->Work();
    EXPECT_EQ(done, "next");
}

TEST_F(DelayedActionTest, WithoutFramesABurstIsOneActionTheFirst) {
    // Atomic, because the actions run on another thread while this one reads.
    std::atomic<int> sum = 0;
    for (const int number : {1, 10, 100})
        DelayAction::Debounce("file", 100, [&sum, number] { sum += number; });
    for (int i = 0; i < 500 && sum == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(sum, 1);

    DelayAction::Debounce("file", 1, [&] { sum = 5; });
    for (int i = 0; i < 500 && sum == 1; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    DelayAction::Debounce("file", 50, [&] { sum = 6; });
    DelayAction::StopAll();
    // Twice the delay of the stopped action, so a 6 would have shown by now.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_EQ(sum, 5);
}

}  // namespace
