/*
 * Keeps two numbers on the screen in step with the player's coins and diamonds by listening to
 * their change events. Created registers both handlers and then calls them itself with the present
 * amounts; from there on an event runs through its handler into Show, which both share. Show
 * passes over parts that a template lacks.
 */
#include "ui/currency/spare/TopUIController.h"

#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/ResourceEvents.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(TopUIController);

// Looked up below the owner; the label is then searched for below the slot.
constexpr const char* coins = "TopUILayout/TopCoinUI";
constexpr const char* diamonds = "TopUILayout/TopDiamondsUI";

}  // namespace

void TopUIController::Created() {
    InsUi = this;
    UIUtils::SetImage(Owner().GetAt<Image>("TopUILayout/TopCoinUI/CoinIcon"),
                      UserData::GetResourceIcon(ResourceId::Coin));
    EventDispatcher::Instance().AddEventListener("COIN_CHANGED", Bound(this, &TopUIController::OnCoins));
    EventDispatcher::Instance().AddEventListener("DIAMOND_CHANGED",
                                                 Bound(this, &TopUIController::OnDiamonds));
    // A change of 0 fills in the numbers without a flash.
    OnCoins(CoinChangedEvent(CoinModel::Instance().CoinNumber(), 0, true));
    OnDiamonds(DiamondChangedEventd(DiamondModel::Instance().DiamondNumber(), 0));
}

void TopUIController::SetCoinUIActive(bool active) { CommonUtils::SetVisible(Owner().Find(coins), active); }

void TopUIController::OnCoins(const BaseEvent& event) {
    const auto* change = dynamic_cast<const CoinChangedEvent*>(&event);
    // Coin events whose DisEvent is off leave the strip as it is; diamond events are shown without
    // such a test.
    if (change && change->DisEvent)
        Show(coins, "CoinText", "MainUI_Top_coin", change->CurrentNumber, change->ChangedNumber);
}

void TopUIController::OnDiamonds(const BaseEvent& event) {
    if (const auto* change = dynamic_cast<const DiamondChangedEventd*>(&event))
        Show(diamonds, "DiamondsText", "MainUI_Top_diamond", change->CurrentNumber, change->ChangedNumber);
}

void TopUIController::Show(const char* slot, const char* text, const char* flash, int now, int change) {
    const SceneObject* object = Owner().Find(slot);
    if (!object) return;
    // Only a gain flashes: a change of 20 plays it, one of -50 just alters the text.
    if (auto* animator = object->Get<Animator>(); animator && change > 0) animator->Play(flash);
    if (SceneObject* label = object->Find(text))
        label->GetOrAdd<LocalizeRichText>().SetText(std::to_string(now), true);
}
