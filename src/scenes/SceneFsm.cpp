/*
 * Keeps one state for each scene and switches between them. Created fills the dictionary that
 * InitState and later changes look into, so it has to run first. ChangeScene doesn't switch at
 * once: it starts a routine that waits two frames under a touch mask.
 */
#include "scenes/SceneFsm.h"

#include "engine/objects/SceneObject.h"
#include "scenes/SceneStates.h"
#include "tilegame/progression/LevelOption.h"
#include "ui/TouchMaskHold.h"

namespace {

REGISTER_COMPONENT(SceneFsm);

}  // namespace

void SceneFsm::Created() {
    mInstance = this;
    Owner().KeepAcrossScenes();
    mStateDictionary_[SceneType::Loading] = std::make_unique<SceneFsmLoading>();
    mStateDictionary_[SceneType::Login] = std::make_unique<SceneFsmLogin>();
    mStateDictionary_[SceneType::Home] = std::make_unique<SceneFsmHome>();
    mStateDictionary_[SceneType::TileGame] = std::make_unique<SceneFsmTileGame>();
}

void SceneFsm::InitState() {
    // Loading comes first in either case and gets the real target as its argument.
    const SceneType target = LevelOption::Level() ? SceneType::TileGame : SceneType::Login;
    mFsm_.InitCurrentState(GetState(SceneType::Loading), {target});
}

void SceneFsm::ChangeScene(SceneType type, Args objs) {
    // The latest request counts: one that still waits is stopped and never switches.
    changing_.Stop();
    changing_ = Start(ChangeSoon(type, std::move(objs)));
}

// Nobody opens anything more of the scene that he leaves.
Routine SceneFsm::ChangeSoon(SceneType type, Args objs) {
    {
        const TouchMaskHold quiet = TouchMaskHold::Take();
        co_await NextFrame();
        co_await NextFrame();
    }
    // Emptied before the switch, so a ChangeScene from inside it doesn't stop the routine that it
    // runs in.
    changing_ = {};
    mFsm_.ChangeState(GetState(type), objs);
}

FsmState<SceneFsm>* SceneFsm::GetState(SceneType type) const {
    const auto found = mStateDictionary_.find(type);
    return found == mStateDictionary_.end() ? nullptr : found->second.get();
}

SceneType SceneFsm::TypeOf(const FsmState<SceneFsm>* state) const {
    for (const auto& [type, known] : mStateDictionary_)
        if (known.get() == state) return type;
    return SceneType::Non;
}
