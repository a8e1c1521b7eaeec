/*
 * Starts the whole game on data of its own, brings the player to where a test needs him, and tells
 * where he is. The constructor sets folders and files before Begin loads the first scene, and
 * Begin then marks the stories and lessons as known. Place puts the scene type, the loaded scene
 * and the loading cover into one text; Journey and ComeHome watch that text while frames go by.
 * The destructor clears the objects first, then closes the preferences, and removes the folder
 * last.
 */
#include "support/Game.h"

#include <fstream>
#include <sstream>

#include "deco/guide/formats/GuideTable.h"
#include "deco/story/formats/StoryTable.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "scenes/ClientMgr.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "util/PathManager.h"

WorldTest::Files GameTest::SmallScenes() {
    Files scenes;
    // The UIRoot finds its windows and its loading cover by these paths, so the names of the
    // children have to match them. Place needs the cover as well.
    scenes["Scenes/Start"] = R"({"children": [
        {"name": "MyMain", "MyMain": {}},
        {"name": "GameMain", "GameMain": {}, "children": [{"name": "ObjectPoolRoot"}]},
        {"name": "SceneFsm", "SceneFsm": {}},
        {"name": "UIRoot", "UIRoot": {"mRoot": "UIRoot/Windows", "mUILoading": "UIRoot/Loading"}, "children": [
            {"name": "Loading", "children": [{"name": "Slider", "size": [100, 10], "Slider": {}}]},
            {"name": "Windows", "size": [1365, 768]}
        ]}
    ]})";
    scenes["Scenes/LoadingScene"] = R"({"children": [{"name": "LoadingCtr", "LoadingController": {}}]})";
    for (const char* scene : {"LoginScene", "DecorationStart", "TileGameScene"})
        scenes[std::string("Scenes/") + scene] = "{}";
    return scenes;
}

GameTest::GameTest(const Files& own) {
    // The folder is named after the process number, which can come again, so whatever an earlier
    // process has left there goes first.
    std::filesystem::remove_all(data_);
    Program::SetFolders(data_, "build/pack");
    files = own;
    Preferences::SetInt("GDPR", 1);  // The player has agreed before.
    Begin();
}

GameTest::~GameTest() {
    End();
    Preferences::Close();
    std::filesystem::remove_all(data_);
}

void GameTest::Begin() {
    Scenes::Load("Start");
    ObjectWorld::Instance().FreeDestroyed();
    KnowEverything();
}

template <class Table, class Row>
static void Know(StorageList<int>& known, const char* path, std::vector<Row> Table::*rows) {
    // Read straight from the packed assets and not through `files`, so the ids are those of the
    // real tables even on small scenes.
    std::stringstream text;
    text << std::ifstream("build/pack.assets/" + std::string(path) + ".json").rdbuf();
    // Ids that are known already are passed over, so Begin can run again on the same data without
    // doubling them.
    for (const Row& row : Json::Read<Table>(text.str(), {.textIsNumber = true}).*rows)
        if (!known.Contains(row.id)) known.Add(row.id);
}

void GameTest::KnowEverything() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    saved->CommonData.PlayCG = true;  // The film that opens the game.
    Know(saved->StoryData.FinishedStoryTrigger, PathManager::StoryDataConfigPath, &StoryTable::story);
    Know(saved->Guide.FinishedGuideStep, PathManager::GuideDataConfigPath, &GuideTable::step);
}

void GameTest::End() { ObjectWorld::Instance().Clear(); }

std::string GameTest::Place() {
    // The scene type is the index here, so the names must stand in the order of its values.
    static const char* names[] = {"Non", "Loading", "Login", "Home", "TileGame"};
    return std::string(names[int(SceneFsm::Instance().GetCurrSceneType())]) + " " + Scenes::Current() +
           (UIRoot::Instance().mUILoading->IsActive() ? " covered" : "");
}

std::string GameTest::Journey(float seconds) {
    std::string places = Place(), last = places;
    Comes(
        [&] {
            // The condition never holds, so the watch lasts for all the seconds. A line is added
            // only when the place changes, and a place that he comes back to is listed again.
            if (Place() != last) places += "\n" + (last = Place());
            return false;
        },
        seconds);
    return places;
}

void GameTest::ComeHome() {
    // Non and Loading are the lowest types, so this holds until the title or a later scene is
    // reached.
    const auto isUnderWay = [] { return SceneFsm::Instance().GetCurrSceneType() <= SceneType::Loading; };
    EXPECT_TRUE(Comes([&] { return !isUnderWay(); }));
    ClientMgr::Instance().BeforeEnterWorld();
    Play(0.1f);  // Whoever is there already leaves it for a moment.
    EXPECT_TRUE(Comes([] { return IsAtHome() && UIMainGroupController::Instance(); }));
    Play(1);
}

UIWindow* GameTest::Opened(const std::string& path) {
    return UIManager::Instance().GetOpenedWindowByPath(path);
}
