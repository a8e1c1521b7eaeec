/*
 * Drives the loading screen and follows it to the scene that it opens. LoadingTest watches the bar
 * and the order of scenes while passes are repeated with other targets, networks, tables or
 * damaged files. FaultyTableTest puts itself between the game and its tables, so that a test can
 * spoil one of them, read in the tip line what the player is told, mend it and tap to try again.
 * The errors that a test provokes on purpose are passed to Forgive or read with Errors.
 */
#include <gmock/gmock.h>

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventSpawner.h"
#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Touch.h"
#include "game/loading/LoadingController.h"
#include "game/title/LoginController.h"
#include "home/rooms/RoomManager.h"
#include "support/Game.h"
#include "tilegame/GameApp.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "util/formats/ColumnText.h"

namespace {

using Program::Reachability;

// Collects the names of the loaded scenes, separated by spaces, for Pass to return. The handler is
// added in the constructor, before a test plays its first pass.
class LoadingTest : public GameTest {
protected:
    LoadingTest() {
        Scenes::Loaded().Add(
            [this](const std::string& scene) { scenes_ += (scenes_.empty() ? "" : " ") + scene; });
    }
    // The network state belongs to the whole program, and the next test would inherit it.
    ~LoadingTest() override { Program::SetNetwork(Reachability::None); }

    // Plays one pass from its beginning to its end: the scenes that it opens.
    std::string Pass() {
        scenes_.clear();
        const auto scene = [] { return SceneFsm::Instance().GetCurrSceneType(); };
        EXPECT_TRUE(Comes([&] { return scene() == SceneType::Loading; }));
        // The bar is read in the same call that finds the scene changed, so shown ends as the
        // value at the moment of arrival. It may stand still but not fall.
        float shown = 0;
        const auto hasArrived = [&] {
            const float now = UIRoot::Instance().mUILoading->GetAt<Slider>("Slider")->Value();
            EXPECT_GE(now, shown) << "the bar went back";
            shown = now;
            return scene() != SceneType::Loading;
        };
        EXPECT_TRUE(Comes(hasArrived));
        EXPECT_EQ(shown, 1);
        // One more second, in which a second switch of scenes would still get into scenes_.
        Play(1);
        return scenes_;
    }

private:
    std::string scenes_;
};

TEST_F(LoadingTest, EveryPassFillsTheBarAndSwitchesOnce) {
    EXPECT_EQ(Pass(), "LoadingScene LoginScene");
    GameApp* const app = GameApp::Current.get();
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
        EXPECT_EQ(GameApp::Current.get(), app) << "what is loaded once was loaded again";
    }
    Forgive(testing::HasSubstr("Can't find m3 level 0"));  // The starter pack has no tiles yet.
}

// Rooms, levels and props stand on rows of the tables, and all of them must find the new ones. So do the
// tiles that lie ready for the next level.
TEST_F(LoadingTest, NewTablesTakeThePlaceOfTheOldOnes) {
    Pass();
    EXPECT_TRUE(EventSpawner::HasInstance()) << "other threads can't make it";
    for (const SceneType target :
         {SceneType::Home, SceneType::TileGame, SceneType::Home, SceneType::TileGame}) {
        auto& levels = M3ConfigManager::Instance();
        const int layout = levels.Levels().begin()->second.layout;
        const auto shape = levels.GetLevelLayout(layout);
        // With this flag down, loading has to read the tables again, and it raises the flag when
        // it is done, as the expectation below shows.
        SceneFsm::Instance().ClientInited = false;
        UIManager::Instance().SaveExistWindows();  // As all do who leave a place.
        SceneFsm::Instance().ChangeScene(SceneType::Loading, {target});
        Pass();
        EXPECT_TRUE(SceneFsm::Instance().ClientInited);
        Play(1);
        EXPECT_NE(levels.GetLevelLayout(layout), shape) << "a new deal may lie on a new shape";
        // Old pools may not pile up: the second board finds one child again, not two, and a home
        // none.
        const SceneObject& pools = *SceneObject::FindActive("ObjectPoolRoot");
        EXPECT_EQ(pools.Children().size(), target == SceneType::TileGame ? 1u : 0u);
    }
    Forgive(testing::HasSubstr(
        "Can't find m3 level 0"));  // The small scenes lack what rooms and boards look for.
}

// A player who has lost a file of his room, or half of it, gets it back from what came with the game.
TEST_F(LoadingTest, ARoomThatCameWithTheGameIsNeverClosed) {
    Pass();
    for (const char* bundle : {"roomres/prefabs/room/room4001", "roomres/configs/room/room4001",
                               "spriteatlas/remote/room/icon4001/hd"}) {
        for (const bool isMissing : {true, false}) {
            SCOPED_TRACE(std::string(bundle) + (isMissing ? " missing" : " halved"));
            // The game is ended before its file is damaged and begun again afterwards, so that a
            // fresh start meets the damage. The size was taken while the file was whole: of 1000
            // bytes 500 would be left, and 1000 must be back at the end.
            End();
            const auto file = Program::Started().data / "DownLoad/android" / (std::string(bundle) + ".ab");
            const auto size = std::filesystem::file_size(file);
            // remove returns a bool and resize_file nothing; the cast gives both branches the type
            // void.
            isMissing ? void(std::filesystem::remove(file)) : std::filesystem::resize_file(file, size / 2);
            Begin();
            Pass();
            LoginController::DoSomeInit();
            SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
            Pass();
            EXPECT_TRUE(RoomManager::Instance().CurrentInRoom());
            EXPECT_EQ(std::filesystem::file_size(file), size);
        }
    }
}

// Answers for one table with what a test says, and lets the game find everything else by itself.
class FaultyTableTest : public GameTest {
protected:
    // The order of the questions counts: throwing goes before the faulty text, and that before the
    // files. An empty text means no fault, so a test that wants an empty table gives a blank
    // instead. Reads are counted in any case, failed ones too.
    FaultyTableTest() {
        Resources::SetSource(
            [this](const std::string& path, ResourceKind kind) -> std::optional<std::string> {
                ++reads[path];
                if (path == faulty && throws) throw std::runtime_error("no memory");
                if (path == faulty && !text.empty()) return text;
                const auto file = files.find(path);
                return file == files.end() ? std::nullopt : std::optional(file->second);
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
    bool throws = false;
    std::map<std::string, int> reads;
};

// Whatever is wrong with a table: the game names it, or goes on without the row, or without the table.
TEST_F(FaultyTableTest, NoTableLeavesHimBeforeABlackScreen) {
    const auto isAtTitle = [] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; };
    ASSERT_TRUE(Comes(isAtTitle));
    for (const std::string name :
         {"globaldata", "homedata", "homedata_old", "leveldata", "iapdata", "storydata", "guidedata"}) {
        const std::string path = "Configs/Home/" + name;
        const std::string whole = Resources::Read(path, ResourceKind::Table).value_or("{}");
        std::string wrong = whole;
        // From the middle on, the first digit that isn't 0 becomes the letter O: {"id": 12} turns
        // into {"id": O2}, which is no JSON. A digit inside a string leaves the table readable,
        // which is why this fault alone may pass without an error below.
        if (const auto digit = wrong.find_first_of("123456789", wrong.size() / 2); digit != wrong.npos)
            wrong[digit] = 'O';
        for (const std::string& fault : {std::string(" "), whole.substr(0, whole.size() / 2), wrong}) {
            SCOPED_TRACE(name + " " + std::to_string(fault.size()));
            faulty = path;
            text = fault;
            SceneFsm::Instance().ClientInited = false;
            SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Login});
            // The game stands at the title already. Without these frames the wait below could end
            // before loading has begun.
            Play(0.1f);
            const auto isNamed = [&] { return Tip().find(name) != std::string::npos; };
            EXPECT_TRUE(Comes([&] { return isAtTitle() || isNamed(); }));
            // The table is mended before the tap, because the tap makes loading read it again.
            text.clear();
            if (isNamed()) Tap();
            EXPECT_TRUE(Comes(isAtTitle));
            EXPECT_TRUE(SceneFsm::Instance().ClientInited);
            const std::string errors = Errors();
            EXPECT_TRUE(fault == wrong || !errors.empty());
            EXPECT_THAT(ReadParts(errors, '\n'), testing::Each(testing::HasSubstr(path)));
        }
    }
}

TEST_F(FaultyTableTest, AStepThatFailsIsToldAndTriedAgain) {
    faulty = "Configs/Home/storydata";
    throws = true;
    // The exception names no table, so the tip shows the general text for a failed step. The tap
    // repeats the step, and by then it no longer throws.
    EXPECT_TRUE(Comes([] {
        return Tip() == LocalizationManager::Instance().GetLocalizedString("&key.UI_loading_error_text");
    }));
    Forgive(testing::HasSubstr("no memory"));
    Forgive(testing::HasSubstr("UI_loading_error_text"));
    throws = false;
    Tap();
    EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
}

// He reads it in the place of the tips, and plays with what came with the game.
TEST_F(FaultyTableTest, AFullDiskIsToldOnTheWayToTheTitle) {
    const auto file = Program::Started().data / "DownLoad/android/roomres/configs/room/room4001.ab.new";
    std::filesystem::create_directories(file.parent_path());
    // On Linux /dev/full can be opened, but each write to it fails for lack of space. The link
    // takes the name under which the bundle's new copy is written, so the copying fails as on a
    // full disk.
    std::filesystem::create_symlink("/dev/full", file);
    EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
    EXPECT_EQ(Tip(), LocalizationManager::Instance().GetLocalizedString("&key.UI_storage_full_notice_text"));
    Forgive(testing::HasSubstr("No space left"));
}

TEST_F(FaultyTableTest, StopsLoadingUntilATapFindsItWhole) {
    // The first is good JSON with a word where a number belongs; the second breaks off in the
    // middle.
    const std::pair<const char*, const char*> cases[] = {
        {"Configs/Home/globaldata", R"({"global": [{"MoveSpeed": "fast"}], "resource": [], "boosts": []})"},
        {"Configs/Home/leveldata", R"({"level_config": [{"id")"},
    };
    for (const auto& [path, fault] : cases) {
        faulty = path;
        text = fault;
        const std::string name = faulty.substr(faulty.rfind('/') + 1);
        EXPECT_TRUE(Comes([&] { return Tip().find(name) != std::string::npos; })) << path;
        Forgive(testing::HasSubstr(path));
        Play(12);
        EXPECT_NE(Tip().find(name), std::string::npos) << "another tip has covered it";
        // The first tap finds the table still faulty and must not let loading end. The second
        // finds it mended and goes on to the next fault, which is set before that tap, since
        // loading could otherwise run past the other table. The loop then sets the same values
        // once more, which changes nothing.
        Tap();
        Forgive(testing::HasSubstr(path));  // The tap has read it again.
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
