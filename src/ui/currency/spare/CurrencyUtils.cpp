/*
 * Adds slots to the bar by hand and gives out items with all that goes with them. AddItemData
 * books the item, sends an event named after it and then starts an ordinary flight, in that order,
 * so that the item is already the player's when its icons land. Append and Pop belong together,
 * since the added slots stay until Pop.
 */
#include "ui/currency/CurrencyUtils.h"

#include "core/events/EventDispatcher.h"
#include "core/timers/TimeScheduler.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"

namespace {

// The event that tells of a won item bears its name.
std::string NameOf(ResourceId id) {
    switch (id) {
        case ResourceId::RESOURCE_ITEM_BACK_ID:
            return "RESOURCE_ITEM_BACK_ID";
        case ResourceId::RESOURCE_ITEM_MATCH_ID:
            return "RESOURCE_ITEM_MATCH_ID";
        case ResourceId::RESOURCE_ITEM_REFRESH_ID:
            return "RESOURCE_ITEM_REFRESH_ID";
        case ResourceId::RESOURCE_ITEM_REVIVE_ID:
            return "RESOURCE_ITEM_REVIVE_ID";
        case ResourceId::Diamond:
            return "Diamond";
        case ResourceId::Coin:
            return "Coin";
        case ResourceId::Energy:
            return "Energy";
        case ResourceId::infinity_energy:
            return "infinity_energy";
        case ResourceId::RemoveAd:
            return "RemoveAd";
        case ResourceId::RemoveAdWithTime:
            return "RemoveAdWithTime";
        case ResourceId::RoomNodeInChest:
            return "RoomNodeInChest";
        case ResourceId::Tile:
            return "Tile";
        case ResourceId::NodeItemChest:
            return "NodeItemChest";
        case ResourceId::ThanksGivingCoin:
            return "ThanksGivingCoin";
        case ResourceId::ChristmastBell:
            return "ChristmastBell";
        case ResourceId::ValentineFlower:
            return "ValentineFlower";
        case ResourceId::EasterEgg:
            return "EasterEgg";
        case ResourceId::NotDefined:
            return "NotDefined";
    }
    // An id without a case above is named by its number, so its event still goes out under a name
    // of its own.
    return std::to_string(int(id));
}

}  // namespace

void CurrencyUtils::Append(TopCurrencyType currencyType, Callback<> callback) {
    // What the bar gives back is dropped here, so these slots go by Pop and not by Remove.
    if (auto* bar = Bar()) bar->Append(currencyType);
    // Scheduled even if there is no bar, so a caller that waits for it is not left hanging.
    if (callback) TimeScheduler::Schedule(untilSlotIsThere, callback);
}

void CurrencyUtils::Pop() {
    if (auto* bar = Bar()) bar->Pop();
}

void CurrencyUtils::SetButtonEnabled(bool enable) {
    // Asks insUi_ and not Bar(), so a closed bar stays closed and the call does nothing.
    if (insUi_) insUi_->SetButtonEnabled(enable);
}

void CurrencyUtils::AddItemData(const ItemData& itemData, Vec3 startPos, BiEventRovanti::ItemChangeReason r,
                                Callback<> finishFly) {
    UserData::Instance().Give({RewardOf(itemData.id, itemData.count)}, {r});
    EventDispatcher::Instance().DispatchEvent(
        BaseEvent(NameOf(itemData.id), {itemData.captureCount, itemData.count}));
    // A count of 5 sends three icons, which take 0.8, 0.95 and 1.1 seconds; a count of 1 sends
    // one.
    flyRewardItem(itemData.id, startPos,
                  {.objCount = itemData.count > 1 ? 3 : 1,
                   .duration = 0.8f,
                   .scaleAnimate = true,
                   .controlType = TransformFly::ControlType::Right},
                  std::move(finishFly));
}
