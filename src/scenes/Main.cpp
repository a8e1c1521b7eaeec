#include "scenes/Main.h"

#include <stdexcept>

#include "core/timers/spare/DelayAction.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "framework/Manager.h"
#include "util/DebugUtil.h"

Game& Main::Game() {
    if (!game_) throw std::logic_error("there is no game");
    return *game_;
}

void Main::Created() {
    Owner().KeepAcrossScenes();
    ManagerGate::Open();
    game_ = CreateGame();
    if (!game_) return DebugUtil::LogError("Framework.Main: no game instance created");
    game_->Init();
}

void Main::Started() {
    if (game_) game_->Start();
}

void Main::Frame() {
    if (game_) game_->Update(Clock::FrameTime());
}

void Main::PauseChanged(bool paused) {
    if (game_) game_->OnApplicationPause(paused);
}

// Timers of other threads end first, then the subsystems. The managers that they have used end after them,
// and nobody makes new ones on the way out.
void Main::Destroyed() {
    DelayAction::StopAll();
    ManagerGate::Close();
    if (game_) game_->Release();
    game_ = nullptr;
}
