#pragma once

#include <cstdint>

class RandomSource;
class StorageSpin;
struct AdCommonDataJson;
struct AdGlobalDataJson;
struct SpinDataJson;

// When the lucky wheel turns for a video, and where it stops. The rules see one player at one moment, by his
// own clock. Whoever asks takes the price and gives the prize.
class WheelRules {
public:
    WheelRules(const AdCommonDataJson& player, const AdGlobalDataJson& settings, StorageSpin& saved,
               std::int64_t now, RandomSource& chance)
        : player_(player), settings_(settings), saved_(saved), now_(now), chance_(chance) {}

    // Some turns cost a video, and hours later as many do again.
    bool HasVideoTurn();
    std::int64_t TimeToVideoTurns() const;
    void CountVideoTurn();

    // The field where the next turn stops. A second one for the same price doesn't count.
    int Turn(const SpinDataJson& wheel, bool counts);

private:
    std::int64_t Pause() const;
    int DrawJackpotCount();

    const AdCommonDataJson& player_;
    const AdGlobalDataJson& settings_;
    StorageSpin& saved_;
    const std::int64_t now_;
    RandomSource& chance_;
};
