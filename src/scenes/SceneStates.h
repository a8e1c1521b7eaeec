#pragma once

#include "scenes/SceneFsm.h"

enum class ActivityType;
class BaseEvent;

// On the way from one scene to another: loads the loading scene and hands the target to its controller.
class SceneFsmLoading : public FsmState<SceneFsm> {
public:
    void Enter(const Args& objs) override;

private:
    void LoadLoadingScene(const Args& objs);
    Routine HandOver(Args objs);

    bool m_IsLoading_ = false;
};

// The title, from which the player goes home.
class SceneFsmLogin : public FsmState<SceneFsm> {
public:
    void Enter(const Args& objs) override;
    void Exit() override;
};

// The player's rooms.
class SceneFsmHome : public FsmState<SceneFsm> {
public:
    // The event whose own room the next entry shows.
    void SetReturnActivity(ActivityType activity) { m_ReturnActivity_ = activity; }
    // Takes a picture of the room, for whatever lies over it next.
    static void GetHomeTexture();

    void Enter(const Args& objs) override;
    void Exit() override;

private:
    ActivityType m_ReturnActivity_{};
};

// A level: runs its board and its clock, unless it is paused.
class SceneFsmTileGame : public FsmState<SceneFsm> {
public:
    SceneFsmTileGame();
    static SceneFsmTileGame& Instance() { return *instance_; }

    // It runs when its own switch is off, no window covers it, nobody holds it, and the play has no outcome.
    bool Pause() const;
    void Enter(const Args& objs) override;
    void Update(float deltaTime) override;
    void Exit() override;
    // The screen is covered: what could be seen of the level until then goes.
    void CleanUp();
    // Makes ready what every level needs, so that the next one opens without a stutter.
    void Cache4Game();

private:
    void StartWithoutCurtain();
    void StartLevel();
    void OnPause(const BaseEvent& event);

    inline static SceneFsmTileGame* instance_ = nullptr;
    bool m_IsPause_ = false;
    bool m_IsStartAsked_ = false;
};
