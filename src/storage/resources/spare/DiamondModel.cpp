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
    SetDiamondNumber(CappedSum(DiamondNumber(), num));
    if (disEvent) EventDispatcher::Instance().DispatchEvent(DiamondChangedEventd(DiamondNumber(), num));
    DebugUtil::Log("Add diamond : {0}", num);
    MirelBI::ItemChangeBI(int(ResourceId::Diamond), DiamondNumber(), num, r);
    return true;
}

const Sprite* DiamondModel::getDiamondSprite() {
    return ResourcesManager::Instance().GetSpriteVariant("UICommonAtlas", "icon_small_currency_diamond");
}
