#pragma once

#include <string>

#include "framework/Singleton.h"
#include "protocol/BiEventNames.h"

struct Sprite;

// The player's diamonds, which buy props, energy and another try. UserData gives and takes them, and tells
// the others.
class DiamondModel : public Singleton<DiamondModel> {
public:
    int DiamondNumber() const;
    // Less than nothing is nothing.
    void SetDiamondNumber(int num);

    // ---- Spare: the game does without these ----

    // Reports as well. False, and nothing changes, for less than one.
    bool AddDiamond(int num, BiEventRovanti::ItemChangeReason r, bool disEvent);
    // False, and nothing changes, when the player has fewer. With disEvent the bar at the top shows the
    // change now.
    bool CostDiamond(int costNum, BiEventRovanti::ItemChangeReason r, bool disEvent,
                     const std::string& data1 = {}, const std::string& data2 = {},
                     const std::string& data3 = {}, const std::string& data4 = {});
    static const Sprite* getDiamondSprite();

private:
    friend class Singleton<DiamondModel>;
};
