#pragma once

#include <string>

#include "engine/objects/Callback.h"

// The row is full, or the clock stands at zero. The player may go on for a price or give up, and each way
// leads on: back to the board, to another try, or home.
struct SecondChance {
    // ---- Full seats ----

    // As soon as everything has landed.
    static void OfferRevive();
    // The player comes back from where he could have paid. If he still can't go on in any way, he has
    // refused, and isn't asked again.
    static void BackToRevive();
    static int RevivePrice();  // In diamonds.
    static bool CanPayRevive();
    // Takes its price; false, and nothing changes, when the player has fewer diamonds.
    static bool PayRevive();
    // The videos that bring one, by the name of their placement.
    static std::string ReviveVideo();

    // ---- A clock at zero ----

    static void OfferTime();
    static void BackToTime();
    // The clock gets its time when the player has seen it arrive.
    static void AddTime();

    // The player wanted to pay and can't: he is led to diamonds, and comes back.
    static void FindDiamonds(Callback<> back);

    // ---- The end ----

    // The player gives up: the loss is written down. After a full row an event may have a word to say.
    static void GiveUpRow();
    static void GiveUpTime();
    // Another try at the same level, or home.
    static void OfferRetry();
    static void Retry();
    static void GoHome();
};
