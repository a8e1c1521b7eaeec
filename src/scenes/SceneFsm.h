#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/objects/Component.h"
#include "framework/FsmStateMachine.h"

// Where the player can be. The numbers are known to saved data and to the server.
enum class SceneType { Non = 0, Loading = 1, Login = 2, Home = 3, TileGame = 4 };

// A trip into the world: where to, and what the player brings along from where he was.
struct EnterWorldParm {
    bool UseMiddleTransition = false;  // A curtain instead of the loading screen.
    int WorldId = -1;                  // -1: the current world.
    int UnPlayedRewardCoins = -1;      // Won in the level and not yet shown.
    int CompletedLevelId = -1;
    int CompletedLevelCount = 0;
    int DestRoomID = -1;  // -1: the room the player is in, else the furthest that is open.
    int sucLevelCount = 0;
    std::string IntPos;  // Where an interstitial may be tried on arrival.
};

// Moves the game between its four scenes. Nearly every change passes through Loading, which leads on to the
// target; only the home's play button enters a level directly. It stands in the first scene and outlives all.
class SceneFsm : public Component {
public:
    static SceneFsm& Instance() { return *mInstance; }
    static bool HasInstance() { return bool(mInstance); }

    bool ClientInited =
        false;  // Whether the tables have been read. Whoever sets it back has them read again.

    // Begins with Loading, on the way to Login, or to the level that the program was started with.
    void InitState();
    // Takes effect in the second frame after the call; until then the last word counts.
    void ChangeScene(SceneType type, Args objs);
    // Whether a change has been asked for that is still to take effect.
    bool IsChanging() const { return changing_.IsRunning(); }
    void UpdateCurrFSM(float deltaTime) { mFsm_.FsmUpdate(deltaTime); }

    SceneType GetCurrSceneType() const { return TypeOf(mFsm_.GetCurrentState()); }
    // Also while he is being led out of it.
    static bool IsInLevel() { return mInstance && mInstance->GetCurrSceneType() == SceneType::TileGame; }
    SceneType GetPreSceneType() const { return TypeOf(mFsm_.GetPreviousState()); }
    FsmState<SceneFsm>* GetState(SceneType type) const;

    void Created() override;

protected:
    std::map<SceneType, std::unique_ptr<FsmState<SceneFsm>>> mStateDictionary_;

private:
    Routine ChangeSoon(SceneType type, Args objs);
    SceneType TypeOf(const FsmState<SceneFsm>* state) const;

    inline static Ref<SceneFsm> mInstance;
    RoutineHandle changing_;
    FsmStateMachine<SceneFsm> mFsm_{*this};
};
