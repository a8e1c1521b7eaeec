#include "storage/resources/CoinModel.h"

#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/resources/ResourceId.h"

bool CoinModel::CostCoin(int costNum, BiEventRovanti::ItemChangeReason r) {
    if (costNum < 1 || CoinNumber() < costNum) return false;
    StorageManager::Instance().NotePlay();
    SetCoin(CoinNumber() - costNum, true);
    MirelBI::ItemChangeBI(int(ResourceId::Coin), CoinNumber(), -costNum, r);
    return true;
}
