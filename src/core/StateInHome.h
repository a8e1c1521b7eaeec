#pragma once

#include "engine/system/Pending.h"
#include "framework/Game.h"

// The player is at home: his room is on screen, with its music. Whatever is still under way when he leaves
// ends with his visit.
class StateInHome : public FSMState<Game>, public Object {
public:
    static StateInHome& Instance();
    // Set when the opening video ends: it has begun the home's music already.
    inline static bool CGVideoPlay = false;

    void Enter(Game& game, std::function<void()> onChangeSuccess) override;
    void Update(Game&, float) override {}
    void Exit(Game& game) override;

    // Shows the room that the player is in now.
    void enterRoom();
    // The day's gift pops up, unless he has had it.
    static void CheckDailyLoginPopup() { Pending("StateInHome::CheckDailyLoginPopup"); }

private:
    void Arrive();
    Routine ArriveSoon(std::function<void()> onChangeSuccess);
    void SendArrivalEvents();
    void NoteVisit();
    std::string InterstitialOnArrival();
    void CheckSomething();
    Routine Greet();
    int WonCoins() const;
    void HoldBackWonCoins();
    void ShowWonCoins();

    RoutineHandle visit_, greeting_;
};
