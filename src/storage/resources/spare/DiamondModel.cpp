/*
 * Adds and spends diamonds. Both ways refuse a number below one before anything changes, then note
 * the play, write the amount, send the event if asked to, and report. The write comes before the
 * event and the report, because both read the new amount from DiamondNumber.
 */
#include "storage/resources/DiamondModel.h"

#include "assets/ResourcesManager.h"
#include "core/events/EventDispatcher.h"
#include "network/MirelBI.h"
#include "storage/CappedSum.h"
#include "storage/StorageManager.h"
#include "storage/resources/ResourceEvents.h"
#include "util/DebugUtil.h"

bool DiamondModel::AddDiamond(int num, BiEventRovanti::ItemChangeReason r, bool disEvent) {
    if (num < 1) return false;
    StorageManager::Instance().NotePlay();
    // At the upper limit less may be added than num, yet the event and the report still name num
    // as the change.
    SetDiamondNumber(CappedSum(DiamondNumber(), num));
    if (disEvent) EventDispatcher::Instance().DispatchEvent(DiamondChangedEventd(DiamondNumber(), num));
    DebugUtil::Log("Add diamond : {0}", num);
    MirelBI::ItemChangeBI(int(ResourceId::Diamond), DiamondNumber(), num, r);
    return true;
}

bool DiamondModel::CostDiamond(int costNum, BiEventRovanti::ItemChangeReason r, bool disEvent,
                               const std::string& data1, const std::string& data2, const std::string& data3,
                               const std::string& data4) {
    // Tested before NotePlay, so a refused purchase doesn't count as play.
    if (costNum < 1 || DiamondNumber() < costNum) return false;
    StorageManager::Instance().NotePlay();
    SetDiamondNumber(DiamondNumber() - costNum);
    // The change is negative for a cost: paying 20 out of 50 tells 30 and -20.
    if (disEvent) EventDispatcher::Instance().DispatchEvent(DiamondChangedEventd(DiamondNumber(), -costNum));
    DebugUtil::Log("Cost diamond : {0}", costNum);
    MirelBI::ItemChangeBI(int(ResourceId::Diamond), DiamondNumber(), -costNum, r, data1, data2, data3, data4);
    return true;
}

const Sprite* DiamondModel::getDiamondSprite() {
    return ResourcesManager::Instance().GetSpriteVariant("UICommonAtlas", "icon_small_currency_diamond");
}
