#pragma once

#include "framework/SubSystem.h"

// Counts the frames a second, for developers.
class ProfilerSystem : public GlobalSystem<ProfilerSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {
        if (!Enable) return;
        ++frames_;
        time_ += deltaTime;
        if (time_ < 1) return;
        fps_ = float(frames_) / time_;
        frames_ = 0;
        time_ -= 1;
    }

    // ---- Spare: the game does without these ----

    float Fps() const { return fps_; }

private:
    int frames_ = 0;
    float time_ = 0, fps_ = 0;
};
