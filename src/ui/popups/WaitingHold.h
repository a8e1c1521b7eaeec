#pragma once

#include <memory>

#include "engine/objects/Callback.h"

// Keeps the player from acting while the game waits for an answer, for as long as it is kept. It is a member
// of whoever waits, so it ends with its owner at the latest. It ends only its own wait: by the time of a late
// answer, somebody else may be waiting.
//
//     waiting_ = WaitingHold::Take();
//     Send(request, Bound(this, [this](const Answer& answer) { waiting_.Release(); }));
class WaitingHold {
public:
    // When no answer comes for so many seconds, the player may act again, and it calls back.
    static WaitingHold Take(float seconds = 30, Callback<> timedOut = {});

    bool IsHeld() const { return bool(wait_); }
    void Release() { wait_.reset(); }

private:
    struct Wait {
        int number;
        ~Wait();
    };
    std::unique_ptr<const Wait> wait_;
};
