/*
 * Moves time by hand, through Update for single timers and through Frame for the whole world, and
 * checks what has run by then. Callbacks leave their word with Recorder; reading it with Said also
 * empties it, so a later expectation sees only what has come since. Callbacks that throw show that
 * the others still get their turn.
 */
#include <gmock/gmock.h>

#include <stdexcept>

#include "core/timers/TimeScheduler.h"
#include "core/timers/spare/SingleActionManager.h"
#include "core/timers/spare/Timer.h"
#include "core/timers/spare/TimerManager.h"
#include "engine/time/Clock.h"
#include "support/Global.h"
#include "support/World.h"
#include "util/CommonUtils.h"

namespace {

TEST(TimerTest, CountsUpToItsTimeAndStandsStill) {
    Timer timer(2);
    EXPECT_FALSE(timer.Update(1.5f));
    EXPECT_FLOAT_EQ(timer.Normalize(), 0.75f);
    EXPECT_TRUE(timer.Update(1));
    EXPECT_EQ(timer.Current(), 2) << "it never goes beyond its end";
    // The time already counted stays: 2 of 5 leaves 3.
    timer.SetInterval(5);
    EXPECT_FALSE(timer.IsOver());
    EXPECT_EQ(timer.Remain(), 3);
    timer.Reset();
    EXPECT_EQ(timer.Remain(), timer.Interval());
    EXPECT_EQ(Timer(0).Normalize(), 1) << "no time is over at once";

    std::string said;
    // The clock ticks at 1, 2 and 3 and ends at 3. The 5 seconds while it is paused don't count,
    // and an update after the end says nothing more.
    AdvancedTimer clock(3, 1);
    clock.onCycle = [&](const AdvancedTimer&) { said += "tick "; };
    clock.onEnd = [&](const AdvancedTimer&) { said += "end "; };
    EXPECT_FALSE(clock.Update(1));
    clock.Pause();
    EXPECT_FALSE(clock.Update(5));
    clock.Start();
    EXPECT_FALSE(clock.Update(1));
    EXPECT_TRUE(clock.Update(1));
    EXPECT_FALSE(clock.Update(1));
    EXPECT_EQ(said, "tick tick tick end ");
}

class TimersTest : public WorldTest {
protected:
    static std::function<void()> Saying(const std::string& word) {
        return [word] { Recorder::Say(word); };
    }
};

TEST_F(TimersTest, AnActionRunsOnceInItsTime) {
    auto& single = SingleActionManager::Instance();
    const auto ask = [&](const std::string& key, int milliseconds) {
        single.ExecuteOnceInFreezeTime(key, milliseconds, Saying(key));
    };
    for (int i = 0; i < 2; ++i) {
        ask("ad", 200);
        ask("mail", 0);
    }
    EXPECT_EQ(Recorder::Said(), "ad mail mail");
    // 0.15 s is within the 200 ms, so the next call is refused. That doesn't start the wait again:
    // 0.25 s after the first call the key is free.
    Frame(0.15);
    ask("ad", 200);
    Frame(0.1);
    ask("ad", 200);
    EXPECT_EQ(Recorder::Said(), "ad");
}

TEST_F(TimersTest, PlainClassesWorkInEveryFrame) {
    TimerManager::Instance().AddDelegate([](float) { throw std::runtime_error("no time"); });
    TimerManager::Instance().AddDelegate([](float seconds) { Recorder::Say(std::to_string(seconds)); });
    GeneralUpdate::Instance().Register(Saying("frame"));
    Frame(0.05);
    EXPECT_EQ(Recorder::Said(), "0.050000 frame");
    EXPECT_EQ(Errors(), "a listener failed: no time");
}

TEST_F(TimersTest, ADelayedCallComesWhileTheGameStandsStill) {
    CommonUtils::DelayedCall(0.1f, [] { throw std::runtime_error("no milk"); });
    CommonUtils::DelayedCall(0.1f, Saying("real time"));
    CommonUtils::DelayedCall(0.1f, Saying("game time"), false);
    // At speed 0 the frames still bring 0.3 s of real time, but no game time, so the call with
    // false waits until the speed returns.
    Clock::SetSpeed(0);
    for (int i = 0; i < 3; ++i) Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "real time");
    Forgive(testing::HasSubstr("no milk"));
    Clock::SetSpeed(1);
    for (int i = 0; i < 3; ++i) Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "game time");
}

TEST_F(TimersTest, WhatWasStoppedNeverComes) {
    Global<RoutineManager> routines;
    // Before Init nothing is scheduled: the handle isn't running and its word never comes.
    // Stopping the empty handle below leaves the tea untouched.
    RoutineHandle unknown, early = TimeScheduler::Schedule(1, Saying("too early"));
    EXPECT_FALSE(early.IsRunning());
    routines.Init();
    TimeScheduler::Schedule(0.1f, Saying("tea"));
    RoutineHandle milk = TimeScheduler::Schedule(0.1f, Saying("milk")),
                  sugar = TimeScheduler::Schedule(0.1f, Saying("sugar"));
    TimeScheduler::Stop(milk);
    routines.StopRoutine(sugar);
    routines.StopRoutine(unknown);
    Frame(0.2);
    EXPECT_EQ(Recorder::Said(), "tea");
    TimeScheduler::Schedule(0.1f, Saying("cake"));
    routines.StopAllRoutines();
    Frame(0.2);
    EXPECT_EQ(Recorder::Said(), "");
}

}  // namespace
