#include "engine/time/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <optional>

namespace Clock {

namespace {

// A longer frame, after a stall, would let everything jump.
constexpr double longestFrame = 0.1;

double gameTime = 0;
std::atomic<double> realTime = 0;  // Other threads ask for it too.
double frameTime = 0;
double realFrameTime = 0;
float speed = 1;
std::int64_t frameCount = 0;
std::optional<double> wallStart;  // Set: the wall clock's milliseconds when real time began.

}  // namespace

double GameTime() { return gameTime; }
float FrameTime() { return float(frameTime); }
double RealTime() { return realTime; }
float RealFrameTime() { return float(realFrameTime); }
std::int64_t FrameCount() { return frameCount; }
float AnimationTime(bool real) { return float(real ? std::min(realFrameTime, longestFrame) : frameTime); }
float Speed() { return speed; }
void SetSpeed(float newSpeed) { speed = std::max(newSpeed, 0.0f); }

std::int64_t WallTime() {
    if (wallStart) return std::int64_t(*wallStart + realTime * 1000);
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

void Advance(double realSeconds) {
    ++frameCount;
    realFrameTime = realSeconds;
    realTime += realSeconds;
    frameTime = std::min(realSeconds, longestFrame) * speed;
    gameTime += frameTime;
}

void SetWallTime(std::int64_t milliseconds) { wallStart = double(milliseconds) - realTime * 1000; }

}  // namespace Clock
