#include "storage/resources/DiamondModel.h"

#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"

namespace {

// Old saves have the diamonds as a plain number. It is taken over once.
StorageAmount& Diamonds() {
    const auto wallet = StorageManager::Instance().GetStorage<StorageTovel>();
    if (!wallet->MergedDiamond) {
        wallet->TovelingDiamond.SetValue(wallet->Diamond);
        wallet->MergedDiamond = true;
    }
    return wallet->TovelingDiamond;
}

}  // namespace

int DiamondModel::DiamondNumber() const { return Diamonds().GetValue(); }

void DiamondModel::SetDiamondNumber(int num) { Diamonds().SetValue(num); }
