/*
 * Pairs a prop's row with a count taken from UserData when the object is made. Later changes reach
 * Count only through Refresh.
 */
#include "storage/resources/spare/BoostModel.h"

#include "config/tables/formats/GlobalTable.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/UserData.h"

BoostModel::BoostModel(const BoostDataJson& config)
    : StaticData(&config), TheBoostType(BoostTypeEnum(config.id)), Count(GetBoostCount(config.id)) {}

void BoostModel::Refresh() { Count = GetBoostCount(StaticData->id); }

int BoostModel::GetBoostCount(int id) { return UserData::Instance().GetRes(ResourceId(id)); }

// Read from a dictionary of its own, BoostsFromIAPData, and so apart from what GetBoostCount
// answers.
int BoostModel::GetBoostFromIAPCount(int id) {
    return StorageManager::Instance().GetStorage<StorageTovel>()->BoostsFromIAPData.Get(std::to_string(id));
}
