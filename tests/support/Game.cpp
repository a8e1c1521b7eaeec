#include "support/Game.h"

#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "game/scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIRoot.h"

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
    // He has seen the film that opens the game.
    StorageManager::Instance().GetStorage<StorageMain>()->CommonData.PlayCG = true;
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
