#pragma once

#include <cstdint>
#include <string>

#include "framework/Manager.h"
#include "protocol/BiEventNames.h"
#include "storage/resources/EnergyRules.h"

// The player's energy: each level costs one, and it comes back with time. AddEnergy, CostEnergy and
// AddEnergyUnlimitedTime report to analytics; SetEnergy doesn't, and serves those who do so by themselves.
// Lengths of time are milliseconds. Operations that answer give false when they are refused; then nothing has
// changed.
class EnergyModel : public Manager<EnergyModel> {
public:
    int MaxEnergy() const { return Rules().Most(); }
    int EnergyNumber() const;
    bool IsEnergyFull() const { return EnergyNumber() >= MaxEnergy(); }
    bool IsEnergyEmpty() const { return EnergyNumber() < 1 && !IsEnergyUnlimited(); }
    // Until the next refill, and until nothing is missing any more.
    std::int64_t LeftAutoAddEnergyTime() const { return Rules().TimeToRefill(); }
    std::int64_t MilisecondsBeforeEnergyFull() const { return Rules().TimeToFull(); }

    bool SetEnergy(int num);
    // The player gets no more than he can have.
    bool AddEnergy(int addNum, BiEventRovanti::ItemChangeReason r);
    // Takes nothing while energy is unlimited.
    bool CostEnergy(int costNum, BiEventRovanti::ItemChangeReason r, const std::string& data1 = {},
                    const std::string& data2 = {}, const std::string& data3 = {});
    // Everything that is missing, for one price in diamonds.
    bool BuyEnergyWithDiamond();

    // ---- Unlimited energy: for some time levels cost none ----

    bool IsEnergyUnlimited() const { return EnergyUnlimitedLeftTime() > 0; }
    std::int64_t EnergyUnlimitedLeftTime() const { return Rules().UnlimitedTime(); }
    // What the player is shown of that: not the time that is still on its way to the bar at the top.
    std::int64_t EnergyUnlimitedLeftShowTime() const;
    void SetEnergyUnlimitedTimeDelay(std::int64_t time) { UnlimitedDelayShowTime_ = time; }
    // Adds to what is left. Less than nothing shortens it.
    void AddEnergyUnlimitedTime(std::int64_t time, BiEventRovanti::ItemChangeReason r,
                                const std::string& data1 = {}, const std::string& data2 = {},
                                const std::string& data3 = {}, const std::string& data4 = {});

    void Frame() override;

    // ---- Spare: the game does without these ----

    void SetEnergyFull();
    // From now on unlimited energy lasts so long.
    void SetEnergyUnlimitedTimeDirectly(std::int64_t time);

private:
    static EnergyRules Rules();

    std::int64_t UnlimitedDelayShowTime_ = 0;
    bool IsEnergyUnlimitedState_ = false;  // As the others were last told.
};
