/*
 * Adds and spends coins through SetCoin, and reports each change to MirelBI with the amount after
 * it.
 */
#include "storage/resources/CoinModel.h"

#include "network/MirelBI.h"
#include "storage/CappedSum.h"
#include "storage/StorageManager.h"
#include "storage/resources/ResourceId.h"

void CoinModel::AddCoin(int addNum, BiEventRovanti::ItemChangeReason r, bool disEvent,
                        const std::string& data1, const std::string& data2, const std::string& data3,
                        const std::string& data4) {
    // Comes before the report, which asks CoinNumber for the new amount.
    SetCoin(CappedSum(CoinNumber(), addNum), disEvent);
    MirelBI::ItemChangeBI(int(ResourceId::Coin), CoinNumber(), addNum, r, data1, data2, data3, data4);
}

bool CoinModel::CostCoin(int costNum, BiEventRovanti::ItemChangeReason r) {
    // A cost below one is refused here, while UserData::Pay takes such a price as free. Nothing
    // has changed yet when this answers false.
    if (costNum < 1 || CoinNumber() < costNum) return false;
    StorageManager::Instance().NotePlay();
    SetCoin(CoinNumber() - costNum, true);
    MirelBI::ItemChangeBI(int(ResourceId::Coin), CoinNumber(), -costNum, r);
    return true;
}
