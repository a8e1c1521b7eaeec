#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "framework/Singleton.h"
#include "protocol/BiEventNames.h"

// The player's coins, which furnish his rooms. UserData gives and takes them, and reports it.
class CoinModel : public Singleton<CoinModel> {
public:
    int CoinNumber() const;
    // Less than nothing is nothing. With disEvent the bar at the top shows the change now.
    void SetCoin(int num, bool disEvent);

    // Told inside the call how many coins the player has spent, whatever for.
    Signal<int> Spent;

    // ---- Spare: the game does without these ----

    // Both report as well.
    void AddCoin(int addNum, BiEventRovanti::ItemChangeReason r, bool disEvent, const std::string& data1 = {},
                 const std::string& data2 = {}, const std::string& data3 = {}, const std::string& data4 = {});
    // False, and nothing changes, when the player has fewer.
    bool CostCoin(int costNum, BiEventRovanti::ItemChangeReason r);

private:
    friend class Singleton<CoinModel>;
};
