#include "storage/resources/EnergyRules.h"

#include <algorithm>

#include "config/tables/formats/GlobalTable.h"
#include "storage/records/StorageTovel.h"

namespace {

// The end of the year 9999, in seconds. A changed progress may name a later one.
constexpr std::int64_t latest = 253'402'300'799;

}  // namespace

int EnergyRules::Most() const { return config_.MaxUserEnergy; }

int EnergyRules::Missing() const { return Most() - std::max<int>(wallet_.Energy, 0); }

std::int64_t EnergyRules::Period() const { return std::int64_t(config_.EnergyRefillTime) * 1000; }

// The first period begins when something is missing, not earlier.
bool EnergyRules::Set(int amount) {
    amount = std::min(amount, Most());
    if (amount < 0) return false;
    const bool wasFull = wallet_.Energy >= Most();
    wallet_.Energy = amount;
    if (wasFull && amount < Most()) wallet_.LastAddEnergyTime = now_;
    return true;
}

int EnergyRules::TakeRefill() {
    const int missing = Missing();
    if (missing < 1 || Period() < 1) return 0;
    // A period that never began, or that began while the device's clock was ahead, would not end for years.
    if (wallet_.LastAddEnergyTime < 1 || wallet_.LastAddEnergyTime > now_) wallet_.LastAddEnergyTime = now_;

    const std::int64_t periods = (now_ - wallet_.LastAddEnergyTime) / Period();
    if (periods < 1) return 0;
    const std::int64_t refill = periods * config_.EnergyRefillAmount;
    if (refill < missing)
        wallet_.LastAddEnergyTime += periods * Period();
    else
        wallet_.LastAddEnergyTime = now_;
    return int(std::min<std::int64_t>(refill, missing));
}

std::int64_t EnergyRules::TimeToRefill() const {
    const std::int64_t begun = std::clamp<std::int64_t>(wallet_.LastAddEnergyTime, 0, latest * 1000);
    return std::max<std::int64_t>(begun + Period() - now_, 0);
}

std::int64_t EnergyRules::TimeToFull() const {
    const int missing = Missing();
    return missing < 1 ? 0 : TimeToRefill() + (missing - 1) * Period();
}

std::int64_t EnergyRules::UnlimitedTime() const {
    const std::int64_t end = std::clamp<std::int64_t>(wallet_.UnlimitEnergyEndUTCTimeInSeconds, 0, latest);
    return std::max<std::int64_t>(end * 1000 - now_, 0);
}

void EnergyRules::SetUnlimitedTime(std::int64_t time) {
    wallet_.UnlimitEnergyEndUTCTimeInSeconds = (now_ + time) / 1000;
}
