/*
 * Drives coroutines through hand-made frames and compares the order of what they say with an
 * expected string. Frame moves the clock by 0.1 seconds and resumes the routines twice, at the
 * ordinary moment and at the end of the frame, so the place of a word between the marks tells when
 * its routine went on. The routines are free functions and share one string, which the fixture
 * empties before a test starts.
 */
#include "engine/time/Routine.h"

#include <gmock/gmock.h>

#include <stdexcept>
#include <string>

#include "engine/time/Clock.h"
#include "support/World.h"

namespace {

std::string said;

// What the routines say, with "|" where a frame begins and "." where its late half does.
class RoutineTest : public WorldTest {
protected:
    RoutineTest() { said.clear(); }

    static void Frame() {
        Clock::Advance(0.1);
        said += "|";
        ResumeRoutines(Wait::Moment::Routines);
        said += ".";
        ResumeRoutines(Wait::Moment::EndOfFrame);
    }
    std::string Frames(int count) {
        for (int i = 0; i < count; ++i) Frame();
        return said;
    }

    RoutineList list;
};

// The words are taken by value since a coroutine outlives the call that starts it: a reference to
// a temporary would dangle after the first wait.
Routine Say(Wait wait, std::string before, std::string after) {
    said += before;
    co_await wait;
    said += after;
}

TEST_F(RoutineTest, EachWaitHasItsMoment) {
    list.Start(Say(NextFrame(), "", "n"));
    list.Start(Say(EndOfFrame(), "", "e"));
    list.Start(Say(Seconds(0), "", "0"));
    list.Start(Say(Seconds(0.3f), "", "3"));
    list.Start(Say(Until([] { return true; }), "", "u"));
    // Started after the wait of 0.3 seconds, so in the third frame it is asked once "3" has been
    // said and ends in the same pass.
    list.Start(Say(While([] { return said.find('3') == said.npos; }), "", "w"));
    ResumeRoutines(Wait::Moment::Routines);  // This frame's moment doesn't end what began in it.
    ResumeRoutines(Wait::Moment::EndOfFrame);
    EXPECT_EQ(Frames(4), "e|n0u.|.|3w.|.");
}

TEST_F(RoutineTest, PausesStretchGameTimeOnly) {
    list.Start(Say(Seconds(0.1f), "", "game"));
    list.Start(Say(RealSeconds(0.1f), "", "real"));
    Clock::SetSpeed(0);
    Frames(2);
    Clock::SetSpeed(1);
    EXPECT_EQ(Frames(1), "|real.|.|game.");
}

Routine Outer(RoutineHandle* handle) {
    said += "a";
    co_await Say(NextFrame(), "b", "c");
    said += "d";
    co_await *handle;
    said += "e";
}

TEST_F(RoutineTest, WaitsForOthersAndGoesOnAtOnce) {
    RoutineHandle other = list.Start(Say(Seconds(0.2f), "", "2"));
    list.Start(Outer(&other));
    EXPECT_EQ(Frames(2), "ab|cd.|2e.");
}

TEST_F(RoutineTest, StoppingEndsPartsAndLetsWaitersGoOn) {
    RoutineList others;
    RoutineHandle other = others.Start(Say(Seconds(9), "", "never"));
    RoutineHandle nested = list.Start(Outer(&other));
    Frames(1);
    // Done between two frames; the waiting routine goes on in the next one, hence "e" after the
    // mark.
    others.StopAll();
    EXPECT_EQ(Frames(1), "ab|cd.|e.");
    EXPECT_FALSE(nested.IsRunning());

    said.clear();
    nested = list.Start(Outer(&other));
    list.StopAll();
    nested.Stop();
    RoutineHandle().Stop();
    EXPECT_EQ(Frames(2), "ab|.|.");
}

Routine StopsItself(RoutineList* list, int kind, std::shared_ptr<int> token) {
    co_await NextFrame();
    list->StopAll();
    said += "x";
    // Each kind waits for something else. The part of kind 1 doesn't even say its first word.
    if (kind == 0) co_await NextFrame();
    if (kind == 1) co_await Say(NextFrame(), "never", "never");
    if (kind == 2) co_await RoutineHandle();
    said += "never";
}

TEST_F(RoutineTest, StoppedFromWithinItRunsToItsNextWait) {
    for (int kind = 0; kind < 3; ++kind) {
        said.clear();
        const auto token = std::make_shared<int>();
        list.Start(StopsItself(&list, kind, token));
        EXPECT_EQ(Frames(3), "|x.|.|.");
        // One owner is left, the local one, so the coroutine's copy was destroyed along with it.
        EXPECT_EQ(token.use_count(), 1) << "what it held is freed";
    }
}

Routine StopsOuter(RoutineList* list) {
    co_await NextFrame();
    list->StopAll();
    said += "x";
}

Routine AroundStopsOuter(RoutineList* list) {
    co_await StopsOuter(list);
    said += "never";
}

TEST_F(RoutineTest, APartMayStopWhatItBelongsTo) {
    list.Start(AroundStopsOuter(&list));
    EXPECT_EQ(Frames(2), "|x.|.");
}

Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("no coins");
}

Routine AroundFails() {
    co_await Fails();
    said += "on";
}

TEST_F(RoutineTest, AFailureEndsOnlyTheRoutineItself) {
    list.Start(AroundFails());
    // A condition that throws ends the wait like one that is met, so "!" is said.
    list.Start(Say(Until([]() -> bool { throw std::runtime_error("no answer"); }), "", "!"));
    EXPECT_EQ(Frames(1), "|on!.");
    Forgive(testing::HasSubstr("no coins"));
    Forgive(testing::HasSubstr("no answer"));
}

TEST_F(RoutineTest, RoutinesMayStartAndStopOthersInTheMiddle) {
    RoutineHandle second;
    list.Start(Say(Until([&] {
                       // This runs within a pass: the second routine is stopped before its turn,
                       // and the new one says its first word at once but waits for the next frame.
                       second.Stop();
                       list.Start(Say(NextFrame(), "new", "later"));
                       return true;
                   }),
                   "", "1"));
    second = list.Start(Say(NextFrame(), "", "2"));
    EXPECT_EQ(Frames(2), "|new1.|later.");
}

}  // namespace
