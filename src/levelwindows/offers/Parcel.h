#pragma once

#include <vector>

#include "tilegame/progression/LevelBalloons.h"

struct Delivery;

// The parcel of a balloon, for as long as somebody may still pay for it: videos end when they like, and the
// balloon may have gone by then. What is in it is the player's in the call that pays for it, and once.
class Parcel {
public:
    explicit Parcel(const InGameBalloon& hanging);  // The player looks at it.

    InGameBalloon balloon;         // As it hung there, with the videos that he has watched since.
    std::vector<ResData> rewards;  // When he has them, what he has really got.
    bool isClaimed = false;

    // False, and nothing changes, when he has fewer.
    bool PayDiamonds();
    int VideosNeeded() const;
    bool CountVideo();  // Whether it has opened the parcel.
    // For money, the rewards travel with the payment. When that has ended, Take says that they are his; false
    // when they were already.
    Delivery ForMoney() const;
    bool Take();

private:
    bool Claim();
    InGameBalloon* Hanging() const;  // None when it has gone.
};
