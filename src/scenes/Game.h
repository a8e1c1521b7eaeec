#pragma once

#include <functional>

#include "framework/FSM.h"
#include "framework/SubSystemManager.h"

// The running game: its subsystems, and whether the player is at home.
class Game : public Object {
public:
    Game();
    ~Game() override;

    void Init();
    void Start();
    void Update(float deltaTime);
    void OnApplicationPause(bool pause);
    void Release();

    void ChangeState(FSMState<Game>* newState, bool changeWithAnim, std::function<void()> callBack);
    bool IsInHome() const;

    // Puts the player into a room, or into the first one whose files are here when that one's are missing.
    // Calls back when he is there, unless ExitGame comes first. Without any room the loading screen asks him.
    void EnterGame(int roomId, bool enterWithAnim, std::function<void()> callBack);
    // The room that this would be; 0: none.
    int ReadyRoom(int roomId) const;
    // Leaves the home, at once; an entry that is still under way ends as well.
    void ExitGame();

    // ---- Spare: the game does without these ----

    FSMState<Game>* GetPreviousState() const { return fsm_.PreviousState(); }
    bool IsInTileGame() const;

protected:
    virtual void InitSubSystems() = 0;

    SubSystemManager subSystemManager_;

private:
    void EnterPreparedRoom(bool enterWithAnim, std::function<void()> callBack);

    FSM<Game> fsm_;
    int visit_ = 0;  // Rises whenever the home is left, so that a late entry knows it is too late.
};
