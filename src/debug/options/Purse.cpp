#include "debug/options/DebugOptions.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"

namespace {

void Set(ResourceId resource, int amount) { UserData::Instance().SetRes(resource, amount); }

const DebugOption options[] = {
    {"_100000_Coin", "10万Coin", [] { Set(ResourceId::Coin, 100000); }},
};
const DebugOptions purse("背包 Purse", options);

}  // namespace
