/*
 * Joins the energy rules to the wallet, the events and analytics. Changes of the count pass
 * through SetEnergy, which lets the rules write it and then sends the event; AddEnergy and
 * CostEnergy report afterwards. Frame collects what time has brought back and notices when
 * unlimited energy begins or ends.
 */
#include "storage/resources/EnergyModel.h"

#include <algorithm>

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/ResourceEvents.h"
#include "storage/resources/UserData.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(EnergyModel);

}  // namespace

// By true Unix time: when summer time begins, nobody loses an hour that he has bought.
EnergyRules EnergyModel::Rules() {
    // Made anew for each call because the rules hold one fixed moment; a kept object would see no
    // time pass.
    return {*StorageManager::Instance().GetStorage<StorageTovel>(),
            MainDataConfigManager::Instance().GlobalConfig(), CommonUtils::GetUTCTime()};
}

int EnergyModel::EnergyNumber() const {
    return StorageManager::Instance().GetStorage<StorageTovel>()->Energy;
}

bool EnergyModel::SetEnergy(int num) {
    const int before = EnergyNumber();
    if (!Rules().Set(num)) return false;
    const int now = EnergyNumber();
    // The change is measured, not taken from num, which the rules cap: at 28 of 30, SetEnergy(35)
    // announces 2.
    EventDispatcher::Instance().DispatchEvent(EnergyChangedEvent(IsEnergyUnlimited(), now, now - before));
    return true;
}

bool EnergyModel::AddEnergy(int addNum, BiEventRovanti::ItemChangeReason r) {
    if (addNum < 1) return false;
    // At 28 of 30, adding 5 becomes 2. When full it becomes 0, which is still reported and
    // answered with true.
    addNum = std::min(addNum, std::max(MaxEnergy() - EnergyNumber(), 0));
    SetEnergy(EnergyNumber() + addNum);
    MirelBI::ItemChangeBI(int(ResourceId::Energy), EnergyNumber(), addNum, r);
    return true;
}

bool EnergyModel::CostEnergy(int costNum, BiEventRovanti::ItemChangeReason r, const std::string& data1,
                             const std::string& data2, const std::string& data3) {
    if (costNum < 1) return false;
    // Comes before the check of the count, so that a player with 0 energy can still start a level.
    if (IsEnergyUnlimited()) return true;
    if (EnergyNumber() < costNum) return false;
    SetEnergy(EnergyNumber() - costNum);
    MirelBI::ItemChangeBI(int(ResourceId::Energy), EnergyNumber(), -costNum, r, data1, data2, data3);
    return true;
}

bool EnergyModel::BuyEnergyWithDiamond() {
    constexpr auto reason = BiEventRovanti::ITEM_CHANGE_REASON_BUY_ENERGY;
    const int price = MainDataConfigManager::Instance().GlobalConfig().EnergyGemPrice;
    // Pay stands last because it takes the diamonds: with full energy it isn't reached.
    if (IsEnergyFull() || !UserData::Instance().Pay(ResourceId::Diamond, price, reason)) return false;
    return AddEnergy(MaxEnergy() - EnergyNumber(), reason);
}

std::int64_t EnergyModel::EnergyUnlimitedLeftShowTime() const {
    return std::max<std::int64_t>(EnergyUnlimitedLeftTime() - UnlimitedDelayShowTime_, 0);
}

void EnergyModel::AddEnergyUnlimitedTime(std::int64_t time, BiEventRovanti::ItemChangeReason r,
                                         const std::string& data1, const std::string& data2,
                                         const std::string& data3, const std::string& data4) {
    Rules().AddUnlimitedTime(time);
    // Analytics gets whole seconds, and the time left after the change: 90500 ms added is reported
    // as 90.
    MirelBI::ItemChangeBI(int(ResourceId::infinity_energy), EnergyUnlimitedLeftTime() / 1000, time / 1000, r,
                          data1, data2, data3, data4);
}

void EnergyModel::Frame() {
    // TakeRefill only moves the start of the period; the energy itself is added here. Between
    // refills it gives 0, which AddEnergy refuses without a report.
    AddEnergy(Rules().TakeRefill(), BiEventRovanti::ITEM_CHANGE_REASON_TIME_ENERGY);
    // Unlimited energy runs out by the clock alone, without a call, so the state is compared each
    // frame and one event sent per switch.
    if (IsEnergyUnlimited() == IsEnergyUnlimitedState_) return;
    IsEnergyUnlimitedState_ = !IsEnergyUnlimitedState_;
    EventDispatcher::Instance().DispatchEvent(EnergyChangedEvent(IsEnergyUnlimitedState_, EnergyNumber(), 0));
}
