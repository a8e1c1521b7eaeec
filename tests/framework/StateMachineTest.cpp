/*
 * Runs two kinds of state machine against states that write + on the way in and - on the way out.
 * FsmStateMachine changes at once, within the call, and the hooks in Place let a test ask for
 * another change or throw in the middle of it. FSM puts a change off by a tenth of a second, so
 * its tests push time forward with Frame before they look at the record.
 */
#include <stdexcept>

#include "framework/FSM.h"
#include "framework/FsmStateMachine.h"
#include "support/Global.h"
#include "support/World.h"

namespace {

// A scene state that writes down what happens to it, and does what a test wants done on the way in.
class Place : public FsmState<int> {
public:
    explicit Place(std::string name) : name_(std::move(name)) {}
    void Enter(const Args&) override {
        Recorder::Say("+" + name_);
        // Comes after the record, so that a hook that throws still leaves its + there.
        if (entering) entering();
    }
    void Exit() override {
        Recorder::Say("-" + name_);
        if (leaving) leaving();
    }
    std::function<void()> entering, leaving;

private:
    std::string name_;
};

class StateMachineTest : public WorldTest {
protected:
    int owner = 0;
    FsmStateMachine<int> machine{owner};
    Place title{"Title"}, home{"Home"}, level{"Level"};
};

TEST_F(StateMachineTest, RefusesAChangeInTheMiddleOfAnother) {
    machine.InitCurrentState(&title, {});
    // Runs while the change to Home is still going on. It is refused with an error, and Home
    // stays.
    home.entering = [&] { machine.ChangeState(&level, {}); };
    machine.ChangeState(&home, {});
    EXPECT_EQ(Recorder::Said(), "+Title -Title +Home");
    EXPECT_EQ(Errors(), "state is changing. ignore other changes");
    EXPECT_EQ(machine.GetPreviousState(), &title);
    machine.ReverToPreviousState();
    EXPECT_EQ(Recorder::Said(), "-Home +Title");
}

TEST_F(StateMachineTest, GoesOnAfterAStateThatFails) {
    machine.InitCurrentState(&title, {});
    home.entering = home.leaving = [] { throw std::runtime_error("no room"); };
    // The error of entering reaches the caller, yet Home is left like a current state by the next
    // change. An error of leaving is only noted, and Level is entered all the same.
    EXPECT_THROW(machine.ChangeState(&home, {}), std::runtime_error);
    machine.ChangeState(&level, {});
    EXPECT_EQ(Recorder::Said(), "+Title -Title +Home -Home +Level");
    EXPECT_EQ(machine.GetCurrentState(), &level);
    EXPECT_EQ(Errors(), "leaving a scene state failed: no room");
}

// What the game as a whole does, in the same words.
class Stay : public FSMState<int> {
public:
    explicit Stay(std::string name) : name_(std::move(name)) {}
    void Enter(int&, std::function<void()> onChangeSuccess) override {
        Recorder::Say("+" + name_);
        if (onChangeSuccess) onChangeSuccess();
    }
    void Update(int&, float) override {}
    void Exit(int&) override { Recorder::Say("-" + name_); }

private:
    std::string name_;
};

class GameStateTest : public WorldTest {
protected:
    GameStateTest() { routines.Init(); }

    Routines routines;
    int game = 0;
    FSM<int> machine{game};
    Stay home{"Home"}, away{"Away"};
};

TEST_F(GameStateTest, AChangeWaitsATenthOfASecondAndAllComeInTheirOrder) {
    machine.ChangeState(&home, false, [] { Recorder::Say("there"); });
    // Asked for while Home still waits; it doesn't replace that change but follows it.
    machine.ChangeState(&away, false, {});
    Frame(0.09);
    EXPECT_EQ(Recorder::Said(), "");
    Frame(0.01);
    EXPECT_EQ(Recorder::Said(), "+Home there -Home +Away");
    EXPECT_EQ(machine.PreviousState(), &home);

    machine.ChangeState(&away, false, {});
    EXPECT_EQ(Errors(), "the same as current state!");
}

TEST_F(GameStateTest, AChangeThatWaitsEndsWhenTheStateIsCleared) {
    machine.ChangeState(&home, false, {});
    Frame(0.05);
    // Drops the waiting change when half of its time is gone; the 0.2 seconds after it bring no
    // Enter.
    machine.Clear();
    Frame(0.1);
    Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "");
    EXPECT_EQ(machine.CurrentState(), nullptr);
}

}  // namespace
