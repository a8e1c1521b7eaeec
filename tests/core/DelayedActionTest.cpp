#include <atomic>
#include <stdexcept>
#include <thread>

#include "core/timers/DelayAction.h"
#include "core/timers/DelayActionManager.h"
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
    Ask("ad", 0, "now");
    EXPECT_EQ(Recorder::Said(), "now");
    Ask("ad", 200, "first");
    Ask("mail", 250, "mail");
    Frame(0.15);
    Ask("ad", 200, "second");
    Clock::SetWallTime(Clock::WallTime() - 3'600'000);  // The end of summer time.
    Frame(0.15);
    EXPECT_EQ(Recorder::Said(), "mail");
    Frame(0.06);
    EXPECT_EQ(Recorder::Said(), "second");
}

TEST_F(DelayedActionTest, OneMayAskForItselfAgainAndOneThatFailsIsOver) {
    delayed.DebounceInMainThread("ad", 100, [this] {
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

// Stands for the thread of whoever has to do the work.
class Worker : public ThreadInvoker {
public:
    bool InvokeRequired() const override { return std::this_thread::get_id() != own_; }
    void Invoke(const std::function<void()>& action) override {
        calls += 1;
        action();
    }
    std::atomic<int> calls = 0;

private:
    const std::thread::id own_ = std::this_thread::get_id();
};

TEST_F(DelayedActionTest, AnInvokerGetsWhatIsntOnItsThread) {
    const auto worker = std::make_shared<Worker>();
    std::atomic<int> done = 0;
    DelayAction::Throttle("mine", 1000, worker.get(), [&] { done += 1; });
    EXPECT_EQ(done, 1);
    EXPECT_EQ(worker->calls, 0);
    DelayAction::Debounce("other", 1, worker, [&] { done += 10; });
    for (int i = 0; i < 500 && done == 1; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(done, 11);
    EXPECT_EQ(worker->calls, 1);
}

TEST_F(DelayedActionTest, WithoutFramesABurstIsOneActionTheFirst) {
    std::atomic<int> sum = 0;
    for (const int number : {1, 10, 100})
        DelayAction::Debounce("file", 100, [&sum, number] { sum += number; });
    for (int i = 0; i < 500 && sum == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(sum, 1);

    DelayAction::Debounce("file", 1, [&] { sum = 5; });
    for (int i = 0; i < 500 && sum == 1; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    DelayAction::Debounce("file", 50, [&] { sum = 6; });
    DelayAction::StopAll();
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_EQ(sum, 5);
}

}  // namespace
