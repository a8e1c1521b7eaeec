#include "storage/resources/DiamondModel.h"

#include "core/events/EventDispatcher.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/ResourceEvents.h"
#include "util/DebugUtil.h"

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

bool DiamondModel::CostDiamond(int costNum, BiEventRovanti::ItemChangeReason r, bool disEvent,
                               const std::string& data1, const std::string& data2, const std::string& data3,
                               const std::string& data4) {
    if (costNum < 1 || DiamondNumber() < costNum) return false;
    StorageManager::Instance().NotePlay();
    SetDiamondNumber(DiamondNumber() - costNum);
    if (disEvent) EventDispatcher::Instance().DispatchEvent(DiamondChangedEventd(DiamondNumber(), -costNum));
    DebugUtil::Log("Cost diamond : {0}", costNum);
    MirelBI::ItemChangeBI(int(ResourceId::Diamond), DiamondNumber(), -costNum, r, data1, data2, data3, data4);
    return true;
}
