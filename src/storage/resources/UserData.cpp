/*
 * Reads and writes each resource where it is kept. GetRes and SetRes switch over the same numbers,
 * so a resource that gets a place of its own needs a case in both. Pay checks the price and calls
 * CosumeRes, which notes the play and hands a negative count to AddRes; that reports the change
 * and writes it through SetRes. SetRes tells the main bus after the store has changed. Unlimited
 * energy leaves this path in AddRes, because EnergyModel adds the time itself.
 */
#include "storage/resources/UserData.h"

#include <algorithm>
#include <limits>

#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "network/MirelBI.h"
#include "storage/CappedSum.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/ResourceEvents.h"
#include "storage/resources/UserDataModel.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"

namespace {

// Everything without a place of its own is only counted, by its number.
StorageDictionary<std::string, int>& Counters() {
    return StorageManager::Instance().GetStorage<StorageTovel>()->BoostsData;
}

// Also the end of the keys for names and descriptions, such as "UI_boost_name_201", so another
// form would lose both the saved counters and the texts.
std::string KeyOf(ResourceId id) { return std::to_string(int(id)); }

// Stored times are in milliseconds, amounts in seconds. Its 64 bits also make count * second a
// 64-bit product, which an int could not hold from about 2.1 million seconds on.
constexpr std::int64_t second = 1000;

// Rounded up: what is added to them loses nothing.
int SecondsUntil(std::int64_t time) {
    const std::int64_t left = time - CommonUtils::GetUTCTime();
    // 1500 ms left gives (1500 + 999) / 1000 = 2. AddRes adds to this number and SetRes counts the
    // sum from now, so rounding down would cost part of a second each time. A time that has passed
    // gives 0.
    return int(std::clamp<std::int64_t>((left + second - 1) / second, 0, std::numeric_limits<int>::max()));
}

}  // namespace

int UserData::GetRes(ResourceId id) const {
    switch (id) {
        case ResourceId::Diamond:
            return DiamondModel::Instance().DiamondNumber();
        case ResourceId::Coin:
            return CoinModel::Instance().CoinNumber();
        case ResourceId::Energy:
            return EnergyModel::Instance().EnergyNumber();
        case ResourceId::infinity_energy:
            // Rounded down, unlike SecondsUntil: AddRes doesn't build on this number, so nothing
            // is lost by it.
            return int(std::min<std::int64_t>(EnergyModel::Instance().EnergyUnlimitedLeftTime() / second,
                                              std::numeric_limits<int>::max()));
        case ResourceId::RemoveAd:
            return StorageManager::Instance().GetStorage<StorageMain>()->RemoveAd ? 1 : 0;
        case ResourceId::RemoveAdWithTime:
            return SecondsUntil(StorageManager::Instance().GetStorage<StorageMain>()->AdData.NoADEndTime);
        default:
            // A number that only the tables know lands here too, and is counted under its own key.
            return IsProp(id) ? UserDataModel::Instance().GetResourceAmount(int(id))
                              : Counters().Get(KeyOf(id));
    }
}

// The models write without reporting: who adds or consumes something has done so already.
void UserData::SetRes(ResourceId id, int count) {
    // Has to be read before the write, since both events below need the old amount.
    const int before = GetRes(id);
    switch (id) {
        case ResourceId::Diamond:
            DiamondModel::Instance().SetDiamondNumber(count);
            // Asks again instead of using count, so the event tells what the model really holds.
            EventDispatcher::Instance().DispatchEvent(DiamondChangedEventd(GetRes(id), GetRes(id) - before));
            break;
        case ResourceId::Coin:
            CoinModel::Instance().SetCoin(count, true);
            break;
        case ResourceId::Energy:
            EnergyModel::Instance().SetEnergy(count);
            break;
        case ResourceId::infinity_energy:
            EnergyModel::Instance().SetEnergyUnlimitedTimeDelay(count * second);
            break;
        case ResourceId::RemoveAd:
            // Kept as yes or no: any count above 0 is yes, and anything less takes it back.
            StorageManager::Instance().GetStorage<StorageMain>()->RemoveAd = count > 0;
            break;
        case ResourceId::RemoveAdWithTime:
            // Replaces the old end, so count is the whole time from now on. With 0 or less the end
            // isn't in the future, and GetRes gives 0.
            StorageManager::Instance().GetStorage<StorageMain>()->AdData.NoADEndTime =
                CommonUtils::GetUTCTime() + count * second;
            break;
        default:
            // The bag raises negative amounts to 0 itself; the counters rely on the max here.
            IsProp(id) ? UserDataModel::Instance().SetResourceAmount(int(id), count, true)
                       : Counters().Set(KeyOf(id), std::max(count, 0));
    }
    // Sent for whatever resource was written, besides the event that diamonds have of their own. A
    // listener that calls GetRes already finds the new amount.
    EventDispatcher::Instance().DispatchEvent(ResourceChangedEvent(id, before, std::max(count, 0)));
}

void UserData::AddRes(ResourceId id, int count, Reason r, const std::string& data1, const std::string& data2,
                      const std::string& data3, const std::string& data4) {
    // The model gets the reason and the texts as well, so neither the report nor SetRes below is
    // reached.
    if (id == ResourceId::infinity_energy)
        return EnergyModel::Instance().AddEnergyUnlimitedTime(count * second, r, data1, data2, data3, data4);
    // Taking more than there is goes below zero: 5 and -8 make -3. The report then says 0 as the
    // amount left, but still -8 as the change.
    const int amount = CappedSum(GetRes(id), count);
    MirelBI::ItemChangeBI(int(id), std::max(amount, 0), count, r, data1, data2, data3, data4);
    SetRes(id, amount);
}

void UserData::CosumeRes(ResourceId id, int count, Reason r, const std::string& data1,
                         const std::string& data2, const std::string& data3, const std::string& data4) {
    // Spending counts as play in itself. AddRes doesn't note it, so whoever gives something must
    // decide that.
    StorageManager::Instance().NotePlay();
    AddRes(id, -count, r, data1, data2, data3, data4);
}

bool UserData::Pay(ResourceId id, int price, Reason r, const std::string& data1, const std::string& data2,
                   const std::string& data3, const std::string& data4) {
    // Has to come before CosumeRes, where a price of -5 would turn into a gain of 5. Nothing is
    // reported for what is free.
    if (price < 1) return true;
    if (!CanAford(id, price)) return false;
    CosumeRes(id, price, r, data1, data2, data3, data4);
    return true;
}

bool UserData::CanAford(const ItemData& item) const { return CanAford(item.id, item.count); }

const Sprite* UserData::GetResourceIcon(int id, ResourceSubType) {
    const auto [atlas, image] = MainDataConfigManager::Instance().GetResourceImage(id);
    return atlas.empty() ? nullptr : ResourcesManager::Instance().GetSpriteVariant(atlas, image);
}

std::string UserData::GetResourceName(ResourceId id) {
    return LocalizationManager::Instance().GetLocalizedString("UI_boost_name_" + KeyOf(id));
}

std::string UserData::GetResourceDesc(ResourceId id) {
    return LocalizationManager::Instance().GetLocalizedString("UI_boost_desc_" + KeyOf(id));
}

std::string UserData::ParseRewardNumText(int id, int num) {
    const bool isTime =
        ResourceId(id) == ResourceId::infinity_energy || ResourceId(id) == ResourceId::RemoveAdWithTime;
    if (!isTime) return std::to_string(num);
    // Uses one unit, the largest that divides evenly, and minutes otherwise: 172800 is "2d", 7200
    // is "2h", 5400 is "90m". ResData::NumString would write the last as "1h 30m".
    return TimeUtils::InOwnUnits(num % 3600 != 0    ? std::to_string(num / 60) + "m"
                                 : num % 86400 != 0 ? std::to_string(num / 3600) + "h"
                                                    : std::to_string(num / 86400) + "d");
}
