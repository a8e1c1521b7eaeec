#pragma once

#include "engine/time/Routine.h"
#include "framework/Singleton.h"

// How the open play comes to its end. That is near when the last tile of a board has been tapped, when the
// row is full and when the clock stands at zero: from then on nothing opens beside the board any more, for it
// would lie over what follows.
//
// What still flies or vanishes may win, or fill the row. So the player is offered a second chance only when
// all of it has landed, and never pays for a level that ends by itself. There is one offer at most, and a new
// one takes its place. With the outcome, and with the board, all that the play has begun goes at once: the
// offer and every window, without what would have followed them.
class PlayEnd : public Singleton<PlayEnd> {
public:
    // A way to go on that has its price.
    struct Chance {
        bool (*canPay)();
        void (*show)();
        void (*giveUp)();
    };

    bool IsNear() const;
    // Whether the player has still to decide.
    bool IsOffered() const { return isOffered_; }
    // Shows the player his chance. Whoever could only look at it has lost.
    void Offer(Chance chance);
    // The player has paid, and the play goes on.
    void Accept();
    // Takes along whatever the play has begun.
    void Clear();

private:
    friend class Singleton<PlayEnd>;
    static Routine Ask(Chance chance);

    RoutineHandle asking_;
    bool isOffered_ = false;
};
