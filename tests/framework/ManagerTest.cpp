/*
 * Checks how a manager comes into being: made on the first request, taken from the scene if one
 * stands there, made again after its object is destroyed, and refused once the gate is closed.
 * Recorder::Said empties the record, so each look at it shows only what happened since the last
 * one.
 */
#include "framework/Manager.h"

#include "engine/objects/ObjectWorld.h"
#include "framework/spare/ManagerBehaviour.h"
#include "support/World.h"

namespace {

class Librarian : public Manager<Librarian> {
public:
    void InitImmediately() override {
        Recorder::Say("Begin");
        // Instance has to know the manager already while it is being set up, or asking here would
        // ask for another one.
        EXPECT_EQ(&Instance(), this);
    }
};
REGISTER_COMPONENT(Librarian);

using ManagerTest = WorldTest;

TEST_F(ManagerTest, IsMadeWhenSomebodyAsksAndAgainOnceItIsGone) {
    EXPECT_FALSE(Librarian::HasInstance());
    SceneObject& object = Librarian::Instance().Owner();
    EXPECT_EQ(object.name, "Librarian (Singleton)");
    EXPECT_TRUE(object.KeepsAcrossScenes());
    Librarian::Instance();
    EXPECT_EQ(Recorder::Said(), "Begin");

    object.Destroy();
    EXPECT_NE(&Librarian::Instance().Owner(), &object);
    EXPECT_EQ(Recorder::Said(), "Begin");
}

TEST_F(ManagerTest, OneThatStandsInASceneIsTakenAsItIs) {
    SceneObject& desk = SceneObject::Make("Desk", &SceneObject::Make("Room"));
    Librarian& known = desk.Add<Librarian>();
    EXPECT_EQ(&Librarian::Instance(), &known);
    // InitImmediately has not been called for one that was added by hand.
    EXPECT_EQ(Recorder::Said(), "");
}

class Doorman : public ManagerBehaviour<Doorman> {};
REGISTER_COMPONENT(Doorman);

TEST_F(ManagerTest, PlainClassesHearWhenThePlayerLeaves) {
    Doorman::Instance().AddApplicationFocusDelegate(
        [](bool isHere) { Recorder::Say(isHere ? "looks" : "turns"); });
    Doorman::Instance().AddApplicationPauseDelegate(
        [](bool isAway) { Recorder::Say(isAway ? "leaves" : "comes"); });
    // Away first, then back: focus is the opposite of isAway, hence the not.
    for (const bool isAway : {true, false})
        ObjectWorld::Instance().Tell([=](Component& component) {
            component.FocusChanged(!isAway);
            component.PauseChanged(isAway);
        });
    EXPECT_EQ(Recorder::Said(), "turns leaves looks comes");
}

TEST_F(ManagerTest, NoneIsMadeOnTheWayOut) {
    ManagerGate::Close();
    EXPECT_THROW(Librarian::Instance(), GoneError);
}

}  // namespace
