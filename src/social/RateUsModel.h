#pragma once

#include "framework/Singleton.h"

// Asks a player who has come some way to rate the game in the store: once a day at most, until he has
// answered.
class RateUsModel : public Singleton<RateUsModel> {
public:
    // Whether it is time for that. The player has just won or lost a level, and there is a page in a store.
    bool ShouldPopUpRateUs() const;

    // ---- Spare: the game does without these ----

    void PopUpRateUs() const;

private:
    friend class Singleton<RateUsModel>;
};
