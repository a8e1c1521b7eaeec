#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/objects/Callback.h"

// A scene being loaded, as the one who asked for it sees it.
class SceneLoad {
public:
    std::string scene;
    float progress = 0;     // 0 to 1; stands at 0.9 while the load is held.
    bool mayFinish = true;  // Held while false: everything is ready, but the old scene stays.
    bool isDone = false;
    bool hasFailed = false;
};

// The stage. A scene is a template whose nodes become the objects on stage; loading another one destroys
// all objects except those that survive scene changes.
namespace Scenes {

// Changes the scene at the end of this frame: the old objects go, the new ones are created. They start
// first thing in the next frame. False, with a log line, when there is no such scene.
bool Load(std::string_view name);
// Changes the scene as well, but prepares it in the background over several frames. Ask its `isDone`, or wait
// for it with Until.
std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name);
// The name of the open scene; empty before the first.
const std::string& Current();
// Called when a new scene's objects have been created, before they start.
Signal<const std::string&>& Loaded();

// The frame's end: changes the scene where that is due. ObjectWorld calls it.
void FinishLoads();
// Forgets the open scene's name and all loads, for the end of the game or of a test.
void Forget();

}  // namespace Scenes
