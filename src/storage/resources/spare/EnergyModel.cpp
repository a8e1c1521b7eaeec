/*
 * Fills up energy that isn't full, and ignores unlimited times below zero.
 */
#include "storage/resources/EnergyModel.h"

void EnergyModel::SetEnergyFull() {
    if (!IsEnergyFull()) SetEnergy(MaxEnergy());
}

void EnergyModel::SetEnergyUnlimitedTimeDirectly(std::int64_t time) {
    if (time >= 0) Rules().SetUnlimitedTime(time);
}
