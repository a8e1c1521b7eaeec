#pragma once

#include "engine/objects/Callback.h"
#include "framework/SubSystem.h"

// Why the player leaves the program, where the game itself sends him away.
enum class PauseReasonMask : unsigned char { BindFacebook = 1, LikeUs = 2, RateUs = 4, Pay = 8, Share = 16 };

// What a stay in the background means for the game: silence.
class GamePauseManager : public GlobalSystem<GamePauseManager>, public IOnApplicationPause {
public:
    void OnApplicationPause(bool pause) override;

    // ---- Spare: the game does without these ----

    // Names a reason for the next stay in the background; several add up.
    void RegisterPauseReason(PauseReasonMask mask) { pauseReason_ |= static_cast<unsigned char>(mask); }
    // Calls back once, at the next return.
    void AddCallback(Callback<> callback) { pauseCallback_.Add(std::move(callback)); }

private:
    unsigned char pauseReason_ = 0;
    Signal<> pauseCallback_;
    double m_PauseTime_ = 0;
};
