#pragma once

#include <cstdint>

// The game's clocks. They are never mixed: game time moves in frames and can be slowed or stopped, real time
// since start can't, and the wall clock is what the player's device says, however wrong. (The server's clock
// belongs to the network.) The frame loop moves them; a headless run and the tests set them by hand.
namespace Clock {

double GameTime();      // Seconds of game time since start; above 0 from the first frame on.
float FrameTime();      // What this frame adds to it: at most 0.1 s, times the speed.
double RealTime();      // Seconds since start.
float RealFrameTime();  // What this frame adds to it.
// How far this frame moves an animation that runs in game time or in real time. After a stall both go on
// from where they were, instead of jumping to their end.
float AnimationTime(bool real);
std::int64_t WallTime();  // Milliseconds since 1970, UTC.
std::int64_t FrameCount();

// Sums of frame times miss a full second by a hair. What ends within this many seconds has ended: nobody
// should wait another frame for a rounding error.
inline constexpr double Hair = 1e-4;

// How fast game time runs: 1 normally, 0 while it stands still.
float Speed();
void SetSpeed(float speed);

// Begins the next frame. Only the frame loop and tests call it.
void Advance(double realSeconds);
// From now on the wall clock moves with real time, starting here; a headless run and tests use it.
void SetWallTime(std::int64_t milliseconds);

}  // namespace Clock
