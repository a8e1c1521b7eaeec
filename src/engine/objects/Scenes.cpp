/*
 * Swaps the objects on stage for those of another scene's template. A request makes a SceneLoad,
 * shared between the caller and the list in State, and FinishLoads moves the listed loads on by
 * one step. The first step reads the template, the second destroys the old objects and creates the
 * new ones; a load from Load starts at the second.
 */
#include "engine/objects/Scenes.h"

#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "engine/system/Log.h"

namespace Scenes {

namespace {

// How far a load gets before the old scene has to go.
constexpr float prepared = 0.9f;

struct State {
    std::string current;
    std::vector<std::shared_ptr<SceneLoad>> loads;
    Signal<const std::string&> loaded;
};

State& Stage() {
    static State state;
    return state;
}

std::string PathOf(std::string_view scene) { return "Scenes/" + std::string(scene); }

std::shared_ptr<SceneLoad> Ask(std::string_view name) {
    auto load = std::make_shared<SceneLoad>();
    load->scene = name;
    if (Templates::Exists(PathOf(name))) {
        Stage().loads.push_back(load);
    } else {
        Log::Error("there is no scene " + load->scene);
        load->isDone = load->hasFailed = true;
    }
    return load;
}

void DestroyOldObjects() {
    // Once more for what they leave behind while they go.
    for (int round = 0; round < 2; ++round)
        for (SceneObject* object : SceneObject::OnStage())
            if (!object->KeepsAcrossScenes()) object->Destroy();
}

// With mayFinish left true, a load needs two calls: progress goes from 0 to 0.9 in one, and to 1
// in the next.
void Advance(SceneLoad& load) {
    if (load.progress < prepared) {
        load.progress = prepared;
        // A template that can't be read ends the load here, while the old scene is still whole.
        load.isDone = load.hasFailed = !Templates::Prepare(PathOf(load.scene));
        return;
    }
    if (!load.mayFinish) return;
    DestroyOldObjects();
    // Set before the nodes exist, so that their components already find the new name in Current.
    Stage().current = load.scene;
    load.hasFailed = !Templates::CreateNodes(PathOf(load.scene));
    load.progress = 1;
    load.isDone = true;
    Stage().loaded(load.scene);
}

}  // namespace

bool Load(std::string_view name) {
    const auto load = Ask(name);
    load->progress = prepared;
    return !load->hasFailed && Templates::Prepare(PathOf(name));
}

std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name) { return Ask(name); }

const std::string& Current() { return Stage().current; }
Signal<const std::string&>& Loaded() { return Stage().loaded; }

void FinishLoads() {
    const auto now = Stage().loads;  // What a new scene asks for while it opens waits for the next frame.
    for (const auto& load : now) Advance(*load);
    std::erase_if(Stage().loads, [](const auto& load) { return load->isDone; });
}

void Forget() { Stage() = {}; }

}  // namespace Scenes
