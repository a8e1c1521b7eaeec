#pragma once

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// Asks a player who has come some way to rate the game in the store.
class RateUsModel : public Singleton<RateUsModel> {
public:
    bool ShouldPopUpRateUs() { return Pending("RateUsModel::ShouldPopUpRateUs", false); }
    // Asks him now; `onClose` runs when he stays at home after that. False when the window doesn't come.
    bool PopUpRateUs(Callback<> onClose) { return Pending("RateUsModel::PopUpRateUs", false); }

private:
    friend class Singleton<RateUsModel>;
};
