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
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIRoot.h"
#include "util/PathManager.h"

namespace {

constexpr float frame = 1 / 60.0f;

}  // namespace

GameTest::GameTest() {
    std::filesystem::remove_all(data_);
    Program::SetFolders(data_, "build/pack");
    templates["Scenes/Start"] = R"({"children": [
        {"name": "MyMain", "MyMain": {}},
        {"name": "GameMain", "GameMain": {}, "children": [{"name": "ObjectPoolRoot"}]},
        {"name": "SceneFsm", "SceneFsm": {}},
        {"name": "UIRoot", "UIRoot": {"mRoot": "UIRoot/Windows", "mUILoading": "UIRoot/Loading"}, "children": [
            {"name": "Loading", "children": [{"name": "Slider", "size": [100, 10], "Slider": {}}]},
            {"name": "Windows", "size": [1365, 768]}
        ]}
    ]})";
    templates["Scenes/LoadingScene"] = R"({"children": [{"name": "LoadingCtr", "LoadingController": {}}]})";
    for (const char* scene : {"LoginScene", "DecorationStart", "TileGameScene"})
        templates[std::string("Scenes/") + scene] = "{}";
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
    std::stringstream text;
    text << std::ifstream("build/pack.assets/" + std::string(path) + ".json").rdbuf();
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

void GameTest::Play(float seconds) {
    for (float played = 0; played < seconds - frame / 2; played += frame) Frame(frame);
}

bool GameTest::Comes(const std::function<bool()>& moment) {
    for (float played = 0; played < 10 && !moment(); played += frame) Frame(frame);
    return moment();
}

std::string GameTest::Place() {
    static const char* names[] = {"Non", "Loading", "Login", "Home", "TileGame"};
    return std::string(names[int(SceneFsm::Instance().GetCurrSceneType())]) + " " + Scenes::Current() +
           (UIRoot::Instance().mUILoading->IsActive() ? " covered" : "");
}

std::string GameTest::Journey(float seconds) {
    std::string places = Place(), last = places;
    for (float played = 0; played < seconds; played += frame) {
        Frame(frame);
        if (Place() == last) continue;
        last = Place();
        places += "\n" + last;
    }
    return places;
}
