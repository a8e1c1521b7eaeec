#pragma once

#include <cstdint>

class StorageTovel;
struct GlobalDataJson;

// What the player's energy does: it comes back one period after the other, also while he is away, and during
// an unlimited time levels cost none. The rules see the wallet at one moment, in milliseconds since 1970,
// UTC. All lengths of time are milliseconds as well.
class EnergyRules {
public:
    EnergyRules(StorageTovel& wallet, const GlobalDataJson& config, std::int64_t now)
        : wallet_(wallet), config_(config), now_(now) {}

    // How much energy the player can have.
    int Most() const;
    // Writes the player's energy, and no more than that. False for less than nothing: then nothing changes.
    bool Set(int amount);
    // How much has come back by now, for the caller to add.
    int TakeRefill();
    // Until the next refill, and until the last one that the player needs.
    std::int64_t TimeToRefill() const;
    std::int64_t TimeToFull() const;

    // What is left of the unlimited time, or 0.
    std::int64_t UnlimitedTime() const;
    // Makes it longer, or shorter.
    void AddUnlimitedTime(std::int64_t time) { SetUnlimitedTime(UnlimitedTime() + time); }
    void SetUnlimitedTime(std::int64_t time);

private:
    int Missing() const;
    std::int64_t Period() const;

    StorageTovel& wallet_;
    const GlobalDataJson& config_;
    std::int64_t now_;
};
