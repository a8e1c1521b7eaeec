/*
 * Follows the game from scene to scene and compares the places it passes. Tests ask for a change
 * through ClientMgr or SceneFsm, let time pass with Play, Frame or Journey, and then look at
 * Place, which names the scene type, the scene and whether it is covered. A change only takes
 * effect some frames after it was asked for, so time has to pass before a test looks.
 */
#include <gmock/gmock.h>

#include "engine/objects/Template.h"
#include "engine/time/Tween.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "scenes/ClientMgr.h"
#include "scenes/Main.h"
#include "scenes/TovelingDataUtils.h"
#include "support/Game.h"

namespace {

class SceneChangeTest : public GameTest {
protected:
    // ASSERT_TRUE may only stand in a function that returns void. When it fails it ends this
    // method, not the test that called it.
    void ReachTitle() {
        ASSERT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    }
    static void GoHome() { ClientMgr::Instance().BeforeEnterWorld(); }
    // Goes straight to the scene, without the loading scene that GoHome passes through.
    static void EnterLevel() { SceneFsm::Instance().ChangeScene(SceneType::TileGame, {}); }
};

TEST_F(SceneChangeTest, TheWayFromTheStartToALevelAndBack) {
    EXPECT_EQ(Journey(3),
              "Non Start covered\n"
              "Loading LoadingScene covered\n"
              "Loading LoginScene covered\n"
              "Login LoginScene");
    GoHome();
    // The first line is where the journey begins, so it repeats the last one of the journey
    // before.
    EXPECT_EQ(Journey(3),
              "Login LoginScene\n"
              "Loading LoadingScene covered\n"
              "Loading DecorationStart covered\n"
              "Home DecorationStart covered\n"
              "Home DecorationStart");
    EXPECT_TRUE(Main::Game().IsInHome());
    Tween::DelayedCall(5, [] { Recorder::Say("home"); });  // What waits at home is dropped,
    EnterLevel();
    EXPECT_EQ(Journey(1), "Home DecorationStart\nTileGame TileGameScene");
    EXPECT_FALSE(Main::Game().IsInHome());
    Tween::DelayedCall(5, [] { Recorder::Say("level"); });  // and what waits in a level comes at its end.
    GoHome();
    EXPECT_EQ(Journey(3),
              "TileGame TileGameScene\n"
              "Loading LoadingScene covered\n"
              "Loading DecorationStart covered\n"
              "Home DecorationStart covered\n"
              "Home DecorationStart");
    // Both calls were due after five seconds, but only three have been played since the level's
    // was set. So it came because the level ended and not because its time was up.
    EXPECT_EQ(Recorder::Said(), "level");
    TovelingDataUtils::Instance().BackToLogin();
    Play(3);
    EXPECT_EQ(Place(), "Login LoginScene");
    Forgive(testing::HasSubstr("Can't find m3 level 0"));  // The starter pack has no tiles yet.
}

TEST_F(SceneChangeTest, TakesEffectInTheSecondFrame) {
    ReachTitle();
    SceneFsm::Instance().ChangeScene(SceneType::Home, {});
    Frame();
    // The first frame after the request still belongs to the old scene.
    EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), SceneType::Login);
    Frame();
    EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), SceneType::Home);
}

// Before the player has arrived he may be on his way again; then the home must not open over the next scene.
TEST_F(SceneChangeTest, LeavingTheHomeEndsTheWayIntoIt) {
    ReachTitle();
    // The first pass leaves the game in the level, so the second really does come from there.
    for (const SceneType from : {SceneType::Login, SceneType::TileGame}) {
        // Switched off so that it shows whether the way into the home was finished: it must still
        // be off three seconds after the player has left.
        UIMainGroupController::ButtonClickEnable = false;
        ClientMgr::Instance().EnterScene = from;
        SceneFsm::Instance().ChangeScene(SceneType::Home, {});
        // Long enough to be in the home scene, but too short to have arrived.
        Play(from == SceneType::Login ? 0.05f : 0.5f);
        EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), SceneType::Home);
        EnterLevel();
        Play(3);
        EXPECT_EQ(Place(), "TileGame TileGameScene");
        EXPECT_FALSE(Main::Game().IsInHome());
        EXPECT_FALSE(UIMainGroupController::ButtonClickEnable);
    }
    Forgive(testing::HasSubstr("Can't find m3 level 0"));
}

TEST_F(SceneChangeTest, ABrokenLoadingSceneIsNotTheEnd) {
    ReachTitle();
    // The old text is kept for the repair below.
    const std::string whole = std::exchange(files["Scenes/LoadingScene"], "{}");
    // A template that was read before would otherwise hide the changed file. The same holds after
    // the repair.
    Templates::ClearCache();
    GoHome();
    Play(1);
    EXPECT_EQ(Place(), "Loading LoadingScene covered");
    EXPECT_EQ(Errors(), "the loading scene has no LoadingCtr");

    files["Scenes/LoadingScene"] = whole;
    Templates::ClearCache();
    // The stuck loading scene can be entered anew; the argument says where it leads.
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Login});
    Play(3);
    EXPECT_EQ(Place(), "Login LoginScene");
}

}  // namespace
