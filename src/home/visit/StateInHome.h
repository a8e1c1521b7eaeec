#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "home/visit/HomeChecks.h"
#include "scenes/Game.h"

// The player is at home: his room is on screen, with its music, and the home brings up what it has for him.
// That is one thing at a time, and never over what he has opened himself; the next one comes when he has
// closed it. Whatever is still under way when he leaves ends with his visit.
class StateInHome : public FSMState<Game> {
public:
    static StateInHome& Instance();
    // Set when the opening video ends: it has begun the home's music already.
    inline static bool CGVideoPlay = false;

    void Enter(Game& game, std::function<void()> onChangeSuccess) override;
    void Update(Game&, float) override {}
    void Exit(Game& game) override;

    // Shows the room that the player is in now.
    void enterRoom();

    // ---- What the home has for the player: StateInHome.PopUps.cpp ----

    // What it looks for, in this order.
    std::vector<HomeCheck> Checks = HomeChecks();
    // Whether something may come up by itself now, over the player's home.
    bool MayPopUp() const;
    // Shows something that wants money or a video, unless it is too early: at home, that comes three won
    // levels after the last one, or after the start of the game. Both answer whether it has come.
    bool Offer(const std::function<bool()>& show);
    // An interstitial is one, too. What follows it runs when it is over.
    bool OfferInterstitial(const std::string& position, Callback<> next = {});
    // There is news: looks for what comes next, as soon as the player is free. Nothing outside the home.
    void ExternalCheck();
    // The day's gift pops up, or the piggy bank once something can be taken out, unless the player has seen
    // them today. Whether one did.
    static bool CheckDailyLoginPopup();
    // Whether the shop of this room hasn't been open today. The first question is always too early.
    static bool IsCurRoomShouldPopupFurnitureShop();
    // Opens that shop for a player who has come into another room, unless something else is up.
    Routine PopUpFurnitureShop();

private:
    static bool IsNewHere();
    void Begin();
    void Arrive();
    void SendArrivalEvents();
    void NoteVisit();
    void EndVisit();
    int WonCoins() const;
    void HoldBackWonCoins();
    void ShowWonCoins();

    bool MayOffer() const;
    void NoteOffer();
    std::string ShouldPlayInt() const;
    void PlayInt(const std::string& position);
    Routine Greet();
    Routine CheckSomething();

    RoutineHandle arrival_;
    std::unique_ptr<Object> visit_;  // Answers to what was asked during a visit are bound to it.
    RoutineHandle enterHomeRoutine_;
    bool areCoinsFlying_ = false;     // Those of the last win.
    std::vector<std::string> shown_;  // What has come up in this visit.
    std::optional<int> winsAtOffer_;  // When something was last offered, or when the player first came home.
};
