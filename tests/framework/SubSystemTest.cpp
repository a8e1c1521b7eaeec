/*
 * Adds small subsystems to a SubSystemManager and checks from the record who is called, when and
 * in which order. Init comes at once when a subsystem is added; Start, Update, pause and Release
 * go out from the manager and reach those that implement the matching interface. One that throws
 * is noted as an error while the others get their turn.
 */
#include <gmock/gmock.h>

#include <stdexcept>

#include "framework/SubSystemManager.h"
#include "support/World.h"

namespace {

// Writes down every call, and whether the rest of the game can reach it at that moment.
template <int number>
class Service : public GlobalSystem<Service<number>>,
                public IInitable,
                public IStart,
                public IUpdatable,
                public IOnApplicationPause {
public:
    void Init() override { Say("Init"); }
    void Release() override { Say("Release"); }
    void Start() override { Say("Start"); }
    void Update(float) override { Say("Update"); }
    void OnApplicationPause(bool pause) override { Say(pause ? "Pause" : "Return"); }

private:
    void Say(const std::string& call) {
        Recorder::Say(std::to_string(number) + call + (Service::HasInstance() ? "" : "(hidden)"));
    }
};

class Plain : public SubSystem {};

class Broken : public SubSystem, public IInitable, public IUpdatable {
public:
    void Init() override { throw std::runtime_error("can't begin"); }
    void Release() override {}
    void Update(float) override { throw std::runtime_error("can't go on"); }
};

using SubSystemTest = WorldTest;

TEST_F(SubSystemTest, EachIsCalledInItsTurn) {
    SubSystemManager all;
    EXPECT_TRUE(all.AddGroup("First"));
    all.AddSubSystem<Service<1>>();
    all.AddSubSystem<Plain>();
    all.AddSubSystem<Service<2>>("Second");
    all.AddSubSystem<Service<3>>("First");
    EXPECT_EQ(Recorder::Said(), "1Init(hidden) 2Init(hidden) 3Init(hidden)");
    all.Start();
    // Start goes group by group, so 3 in First comes before 2 in Second although it was added
    // later. Update and pause keep the order of adding, and Release turns that of Start around.
    EXPECT_EQ(Recorder::Said(), "1Start 3Start 2Start");
    all.Update(0.1f);
    all.OnApplicationPause(true);
    EXPECT_EQ(Recorder::Said(), "1Update 2Update 3Update 1Pause 2Pause 3Pause");

    all.Release();
    EXPECT_EQ(Recorder::Said(), "2Release 3Release 1Release");
    all.Update(0.1f);
    all.OnApplicationPause(false);
    all.Release();
    EXPECT_EQ(Recorder::Said(), "");
    EXPECT_FALSE(Service<1>::HasInstance());
}

TEST_F(SubSystemTest, OneThatFailsKeepsNobodyFromHisTurn) {
    SubSystemManager all;
    // Makes the group Only by the way, which is why AddGroup fails below. Init throws here, yet
    // the subsystem stays and is still updated.
    all.AddSubSystem<Broken>("Only");
    all.AddSubSystem<Service<1>>();
    Recorder::Said();
    all.Update(0.1f);
    EXPECT_EQ(Recorder::Said(), "1Update");
    EXPECT_EQ(Errors(), "a subsystem failed: can't begin\na subsystem failed: can't go on");

    EXPECT_FALSE(all.AddGroup("Only"));
    Forgive(testing::EndsWith("already contains group of name: Only"));
    all.Release();
    Recorder::Said();
}

}  // namespace
