#pragma once

#include <algorithm>
#include <functional>

// Counts up to a time, as far as its owner lets it.
class Timer {
public:
    explicit Timer(float interval) : interval_(interval) {}

    float Current() const { return current_; }
    float Interval() const { return interval_; }
    float Remain() const { return interval_ - current_; }
    float Normalize() const { return interval_ <= 0 ? 1 : current_ / interval_; }
    bool IsOver() const { return current_ >= interval_; }
    void Reset() { current_ = 0; }
    void SetInterval(float interval) { interval_ = interval; }

    // Moves on; true once its time is reached.
    bool Update(float deltaTime) {
        const float reached = current_ + deltaTime;
        current_ = std::min(interval_, reached);
        return reached >= interval_;
    }

private:
    float current_ = 0, interval_;
};

// One that also calls back every so often on its way, at most once in an update, and stands still at its end
// until it is started again.
class AdvancedTimer : public Timer {
public:
    AdvancedTimer(float interval, float cycle) : Timer(interval), cycle_(cycle) {}

    std::function<void(AdvancedTimer&)> onCycle, onEnd;

    void Pause() { pause_ = true; }
    void Start() { pause_ = false; }

    // Moves on; true in the update that reaches its end.
    bool Update(float deltaTime) {
        if (pause_) return false;
        const bool hasEnded = Timer::Update(deltaTime);
        curr_ += deltaTime;
        if (curr_ >= cycle_) {
            if (onCycle) onCycle(*this);
            curr_ -= cycle_;
        }
        if (!hasEnded) return false;
        if (onEnd) onEnd(*this);
        pause_ = true;
        return true;
    }

private:
    float cycle_, curr_ = 0;
    bool pause_ = false;
};
