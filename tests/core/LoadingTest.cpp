/*
 * Follows the game through its loading scene to several targets and under several kinds of
 * network. Each pass must open the loading scene and then the target once, while the bar only
 * moves forward and ends full. The scenes opened are gathered by a callback into one line of text,
 * which Pass empties at its start and returns at its end.
 */
#include "core/GameMain.h"
#include "core/LoadingController.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/ui/Slider.h"
#include "support/Game.h"
#include "ui/UIRoot.h"

namespace {

using Program::Reachability;

class LoadingTest : public GameTest {
protected:
    LoadingTest() {
        Scenes::Loaded().Add(
            [this](const std::string& scene) { scenes_ += (scenes_.empty() ? "" : " ") + scene; });
    }
    // The network setting outlives the test, so it is put back for the next one.
    ~LoadingTest() override { Program::SetNetwork(Reachability::None); }

    // Plays one pass from its beginning to its end: the scenes that it opens.
    std::string Pass() {
        scenes_.clear();
        const auto scene = [] { return SceneFsm::Instance().GetCurrSceneType(); };
        EXPECT_TRUE(Comes([&] { return scene() == SceneType::Loading; }));
        float shown = 0;
        const auto hasArrived = [&] {
            // The bar is read before the scene is checked, so the last look, when the target has
            // been reached, counts as well. That is the value compared with 1 below.
            const float now = UIRoot::Instance().mUILoading->GetAt<Slider>("Slider")->Value();
            EXPECT_GE(now, shown) << "the bar went back";
            shown = now;
            return scene() != SceneType::Loading;
        };
        EXPECT_TRUE(Comes(hasArrived));
        EXPECT_EQ(shown, 1);
        // One more second, so that a scene opened a second time would show up in the result.
        Play(1);
        return scenes_;
    }

private:
    std::string scenes_;
};

TEST_F(LoadingTest, EveryPassFillsTheBarAndSwitchesOnce) {
    EXPECT_EQ(Pass(), "LoadingScene LoginScene");
    // Remembered for the passes below: the same pointer afterwards means that the app wasn't made
    // anew.
    GameApp* const app = GameMain::App();
    ASSERT_TRUE(app);
    const struct {
        SceneType target;
        Reachability network;
        const char* scenes;
    } cases[] = {
        {SceneType::Home, Reachability::None, "LoadingScene DecorationStart"},
        {SceneType::Login, Reachability::LocalNetwork, "LoadingScene LoginScene"},
        {SceneType::TileGame, Reachability::MobileData, "LoadingScene TileGameScene"},
    };
    for (const auto& [target, network, scenes] : cases) {
        Program::SetNetwork(network);
        // The target travels as a parameter of the loading scene, which moves on to it when it is
        // done.
        SceneFsm::Instance().ChangeScene(SceneType::Loading, {target});
        EXPECT_EQ(Pass(), scenes);
        EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), target);
        EXPECT_EQ(GameMain::App(), app) << "what is loaded once was loaded again";
    }
    Errors();  // The starter pack has no tiles yet.
}

}  // namespace
