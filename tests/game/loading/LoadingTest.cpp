#include "config/localization/LocalizeRichText.h"
#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Touch.h"
#include "game/loading/LoadingController.h"
#include "game/start/GameMain.h"
#include "support/Game.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {

using Program::Reachability;

class LoadingTest : public GameTest {
protected:
    LoadingTest() {
        Scenes::Loaded().Add(
            [this](const std::string& scene) { scenes_ += (scenes_.empty() ? "" : " ") + scene; });
    }
    ~LoadingTest() override { Program::SetNetwork(Reachability::None); }

    // Plays one pass from its beginning to its end: the scenes that it opens.
    std::string Pass() {
        scenes_.clear();
        const auto scene = [] { return SceneFsm::Instance().GetCurrSceneType(); };
        EXPECT_TRUE(Comes([&] { return scene() == SceneType::Loading; }));
        float shown = 0;
        const auto hasArrived = [&] {
            const float now = UIRoot::Instance().mUILoading->GetAt<Slider>("Slider")->Value();
            EXPECT_GE(now, shown) << "the bar went back";
            shown = now;
            return scene() != SceneType::Loading;
        };
        EXPECT_TRUE(Comes(hasArrived));
        EXPECT_EQ(shown, 1);
        Play(1);
        return scenes_;
    }

private:
    std::string scenes_;
};

TEST_F(LoadingTest, EveryPassFillsTheBarAndSwitchesOnce) {
    EXPECT_EQ(Pass(), "LoadingScene LoginScene");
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
        SceneFsm::Instance().ChangeScene(SceneType::Loading, {target});
        EXPECT_EQ(Pass(), scenes);
        EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), target);
        EXPECT_EQ(GameMain::App(), app) << "what is loaded once was loaded again";
    }
    Errors();  // The starter pack has no tiles yet.
}

// Rooms, levels and props stand on rows of the tables, and all of them must find the new ones.
TEST_F(LoadingTest, NewTablesTakeThePlaceOfTheOldOnes) {
    Pass();
    for (const SceneType target : {SceneType::Home, SceneType::Home, SceneType::TileGame, SceneType::Home}) {
        SceneFsm::Instance().ClientInited = false;
        UIManager::Instance().SaveExistWindows();  // As all do who leave a place.
        SceneFsm::Instance().ChangeScene(SceneType::Loading, {target});
        Pass();
        EXPECT_TRUE(SceneFsm::Instance().ClientInited);
        Play(1);
    }
    Errors();  // The small scenes lack what rooms and boards look for.
}

// Answers for one table with what a test says, and lets the game find everything else by itself.
class FaultyTableTest : public GameTest {
protected:
    FaultyTableTest() {
        Resources::SetSource(
            [this](const std::string& path, ResourceKind kind) -> std::optional<std::string> {
                ++reads[path];
                if (path == faulty && !text.empty()) return text;
                const auto file = templates.find(path);
                return kind == ResourceKind::Template && file != templates.end() ? std::optional(file->second)
                                                                                 : std::nullopt;
            });
        SceneObject& slider = *UIRoot::Instance().mUILoading->Find("Slider");
        SceneObject& tip = SceneObject::Make("loadingtips", &slider);
        tip.Add<Label>();
        tip.Add<LocalizeRichText>();
    }

    static std::string Tip() {
        return UIRoot::Instance().mUILoading->GetAt<Label>("Slider/loadingtips")->text;
    }
    static void Tap() {
        Touch::Press(0, {10, 10});
        Frame(0.02);
        Touch::Release(0);
        Play(0.1f);
    }

    std::string faulty, text;
    std::map<std::string, int> reads;
};

TEST_F(FaultyTableTest, StopsLoadingUntilATapFindsItWhole) {
    const std::pair<const char*, const char*> cases[] = {
        {"Configs/Home/globaldata", R"({"global": [{"MoveSpeed": "fast"}], "resource": [], "boosts": []})"},
        {"Configs/Home/leveldata", R"({"level_config": [{"id")"},
    };
    for (const auto& [path, fault] : cases) {
        faulty = path;
        text = fault;
        const std::string name = faulty.substr(faulty.rfind('/') + 1);
        EXPECT_TRUE(Comes([&] { return Tip().find(name) != std::string::npos; })) << path;
        EXPECT_NE(Errors().find(path), std::string::npos);
        Play(12);
        EXPECT_NE(Tip().find(name), std::string::npos) << "another tip has covered it";
        Tap();
        EXPECT_NE(Errors().find(path), std::string::npos) << "a tap reads it again";
        EXPECT_FALSE(SceneFsm::Instance().ClientInited);
        // The next one is faulty already when this one has been mended.
        text.clear();
        if (path == cases[0].first) faulty = cases[1].first, text = cases[1].second;
        Tap();
    }
    EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
    EXPECT_EQ(reads["Configs/Home/iapdata"], 1) << "a step was repeated";
    EXPECT_EQ(Errors(), "");
}

}  // namespace
