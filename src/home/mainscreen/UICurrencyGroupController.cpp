/*
 * Keeps the bar of the player's resources in step with what screens ask for. Show, Push and Append
 * put wishes on typeStack_; realShowCurrency reduces the stack to the set in currentCurrency_,
 * slides slots in or out and lets leaving purse slots show their last number for a moment. Three
 * events and a loop that runs about ten times a second refresh the numbers, the clocks and the
 * extra buttons. PrivateAwake builds the slots, so it has to run before wishes arrive;
 * OnOpenWindow starts the loop and the listeners.
 */
#include "home/mainscreen/UICurrencyGroupController.h"

#include <algorithm>

#include "activity/events/RoomEvent.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "social/SocialSubSystem.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/ResourceEvents.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/Utils.h"

namespace {

REGISTER_WINDOW(UICurrencyGroupController);

constexpr float slideTime = 0.5f;
constexpr float readingTime = 0.5f;  // A number that has changed stays so long before its slot goes.

// Slots with a number that the player wants to read before they go.
constexpr TopCurrencyType purse = TopCurrencyType::Energy | TopCurrencyType::Coin | TopCurrencyType::Diamond;

// Depends on the room that the player is in, so the same slot can stand for another resource after
// a change of room. Outside a room it is NotDefined.
ResourceId EventCurrency() {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    return room ? RoomEvent::CurrencyIn(room->Id()) : ResourceId::NotDefined;
}

// The stored amount at this moment. A slot's number may still show an older one, and that
// difference is how realShowCurrency and UpdateText notice a change. Item falls to 0; its slot has
// no number.
int Amount(TopCurrencyType type) {
    switch (type) {
        case TopCurrencyType::Energy:
            return UserData::Instance().GetRes(ResourceId::Energy);
        case TopCurrencyType::Coin:
            return UserData::Instance().GetRes(ResourceId::Coin);
        case TopCurrencyType::Diamond:
            return UserData::Instance().GetRes(ResourceId::Diamond);
        case TopCurrencyType::ChristmasBell:
            return UserData::Instance().GetRes(EventCurrency());
        default:
            return 0;
    }
}

// Coins and the currency of an event share two places.
constexpr float besideEnergy = 385, besideDiamonds = 811;
void SetPlace(SceneObject& slot, float x) {
    UIRect& place = *slot.Rectangle();
    place.SetAnchored({x, place.Anchored().y});
}

// Whole seconds, the rest cut off: 90500 ms are passed on as 90 s, 999 ms as 0.
std::string Countdown(std::int64_t milliseconds) {
    return Utils::GetTimeString("%mm:%ss", milliseconds / 1000);
}

}  // namespace

void UICurrencyGroupController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    CurrencyUtils::SetInsUi(this);

    // The later paths are looked up below the slot's place. The event's slot is given no icon, so
    // GetIconTransform returns none for it; the item slot is given no number, so the code for
    // numbers passes it by.
    AddSlot(TopCurrencyType::Energy, "Root/EnergyButton", "Root", "Root/Image", "Root/CountText");
    AddSlot(TopCurrencyType::Coin, "Root/CoinButton", "Root", "Root/Image", "Root/CountText");
    AddSlot(TopCurrencyType::Diamond, "Root/DiamondButton", "Root", "Root/DiamondImage", "Root/CountText");
    AddSlot(TopCurrencyType::ChristmasBell, "Root/CoinValentineDayButton", "Root", nullptr, "Root/CountText");
    AddSlot(TopCurrencyType::Item, "PlayButton", "PlayButton", "PlayButton", nullptr);
    // This slot waits on the other side, at -217 instead of 100. It has to be set before the loop
    // below, which moves the slots to their hiddenAt.
    Find(TopCurrencyType::Item)->hiddenAt = -217;
    // Slots start hidden and switched off, which agrees with currentCurrency_ being None. The
    // first wish can then slide them in from there.
    for (const Slot& slot : slots_) {
        if (slot.moving) slot.moving->Rectangle()->SetAnchored({0, slot.hiddenAt});
        CommonUtils::SetVisible(slot.place.Get(), false);
    }

    BindEvent("Root/EnergyButton/Root/TopEnergyBT", Bound(this, &UICurrencyGroupController::AddEnergy));
    SceneObject* diamonds = BindEvent("Root/DiamondButton/Root/TopDiamondsBT",
                                      Bound(this, &UICurrencyGroupController::AddDiamond));
    BindExtras();
    // The button leads to the shop, so it goes when there is no store.
    CommonUtils::SetVisible(diamonds, PurchaseSubSystem::Instance().HasStore());
}

void UICurrencyGroupController::AddSlot(TopCurrencyType type, const std::string& place, const char* moving,
                                        const char* icon, const char* number) {
    // A place that the layout lacks gets no slot. Find, GetText and GetIconTransform then return
    // null for its type.
    SceneObject* object = GetItem(place);
    if (!object) return;
    slots_.push_back({.type = type,
                      .place = object,
                      .moving = GetItem(moving, object),
                      .icon = icon ? GetItem(icon, object) : nullptr,
                      .number = number ? std::make_unique<UINumberText>(object, number) : nullptr});
}

void UICurrencyGroupController::OnOpenWindow(const Args&) {
    // OnCloseWindow has cleared this entry, so a bar that opens again has to put itself back.
    CurrencyUtils::SetInsUi(this);
    // Nobody listened while the bar was closed, so the numbers are set outright instead of
    // counting from old values.
    for (const Slot& slot : slots_)
        if (slot.number) slot.number->SetCurrent(Amount(slot.type));
    // Stopped first, so that a second opening leaves one loop and not two.
    energy_.Stop();
    energy_ = Start(KeepClocksUpToDate());
    for (const char* key : {"COIN_CHANGED", "DIAMOND_CHANGED", "COMMON_RESOURCE_CHANGE"}) {
        const auto listener = Bound(this, &UICurrencyGroupController::OnChanged);
        // Taken off before it is added, so that opening twice without a close between doesn't run
        // OnChanged twice for one event.
        EventDispatcher::Instance().RemoveEventListener(key, listener);
        EventDispatcher::Instance().AddEventListener(key, listener);
    }
}

void UICurrencyGroupController::OnCloseWindow(bool) {
    CurrencyUtils::SetInsUi(nullptr);
    for (const char* key : {"COIN_CHANGED", "DIAMOND_CHANGED", "COMMON_RESOURCE_CHANGE"})
        EventDispatcher::Instance().RemoveEventListener(key,
                                                        Bound(this, &UICurrencyGroupController::OnChanged));
}

// ---- Which slots are there ----

void UICurrencyGroupController::Show(TopCurrencyType currency, bool playAnimation) {
    // Appended wishes are forgotten too. A later Remove with one of their numbers finds nothing
    // and changes nothing.
    typeStack_.clear();
    Push(currency, playAnimation);
}

void UICurrencyGroupController::Push(TopCurrencyType currencyType, bool animate) {
    Add({.slots = currencyType, .adds = false}, animate);
}

int UICurrencyGroupController::Append(TopCurrencyType currencyType) {
    return Add({.slots = currencyType, .adds = true}, true);
}

// Numbers count up from 1 and Show doesn't reset them, so a late Remove can't take away a wish
// that somebody else made since.
int UICurrencyGroupController::Add(Wish wish, bool animate) {
    wish.number = ++lastWish_;
    typeStack_.push_back(wish);
    realShowCurrency(animate);
    return wish.number;
}

// The wish may lie anywhere in the stack, so those who append needn't take their slots back in the
// order in which they came.
void UICurrencyGroupController::Remove(int appended) {
    if (std::erase_if(typeStack_, [&](const Wish& wish) { return wish.number == appended; }))
        realShowCurrency(true);
}

// Works out the slots from the whole stack, oldest wish first: one that adds joins the set, one
// that doesn't replaces it. Energy and Coin pushed, then ChristmasBell appended, give three slots;
// Diamond pushed on top gives Diamond alone, with the older wishes still stored below.
void UICurrencyGroupController::realShowCurrency(bool playAnimation) {
    const TopCurrencyType before = std::exchange(currentCurrency_, TopCurrencyType::None);
    for (const Wish& wish : typeStack_)
        currentCurrency_ = wish.adds ? currentCurrency_ | wish.slots : wish.slots;
    // The flag is used up here even when the purse isn't shown. The popup itself hangs on the
    // diamond slot sliding in, so a diamond slot that was already out doesn't bring it.
    const bool asksForDaily = std::exchange(CheckDaily, false) && Holds(currentCurrency_, purse);

    // Contents and places are settled before the slots slide in. The event's slot comes before the
    // coins because PlaceCoins reads where it stands.
    if (Holds(currentCurrency_ - before, TopCurrencyType::Energy)) UpdateEnergy();
    if (Holds(currentCurrency_ - before, TopCurrencyType::ChristmasBell)) ShowEventCurrency();
    if (Holds(currentCurrency_, TopCurrencyType::Coin)) PlaceCoins();
    for (Slot& slot : slots_) {
        const bool was = Holds(before, slot.type), is = Holds(currentCurrency_, slot.type);
        // Purse slots that go are left out here: they stay until HideLeaving, so that their
        // numbers can be read. The event's slot and the item slot go at once.
        if (was == is || (was && Holds(purse, slot.type))) continue;
        Slide(slot, is,
              asksForDaily && slot.type == TopCurrencyType::Diamond
                  ? Callback<>([] { StateInHome::CheckDailyLoginPopup(); })
                  : Callback<>());
    }
    UpdateExtras();

    // Also those that were still about to go.
    hiding_.Stop();
    // A slot that is wished for again drops out of the set. With Coin and Diamond before and Coin
    // now, Diamond is left; if Diamond returns before its time is up, nothing is left to hide.
    leavingSlots_ = (leavingSlots_ | (before - currentCurrency_)) - currentCurrency_;
    const bool isStale = std::ranges::any_of(
        slots_, [](const Slot& slot) { return slot.number && slot.number->Current() != Amount(slot.type); });
    // When no slot leaves, the set is empty, and UpdateText calls HideLeaving at once, which then
    // finds nothing to do.
    UpdateText(leavingSlots_, playAnimation && isStale ? 0.5f : 0,
               Bound(this, &UICurrencyGroupController::HideLeaving));
}

// In each event's room the slot is for another one. Where no coins are shown it takes their place.
void UICurrencyGroupController::ShowEventCurrency() {
    if (EventCurrency() == ResourceId::NotDefined) return;
    const bool hasCoins = Holds(currentCurrency_, TopCurrencyType::Coin);
    // The place is chosen when this slot comes in and isn't changed when coins join later;
    // PlaceCoins then gives way instead.
    SetPlace(*Find(TopCurrencyType::ChristmasBell)->place, hasCoins ? besideDiamonds : besideEnergy);
    UIUtils::SetImage(GetItem("Root/CoinValentineDayButton/Root/Image"),
                      UserData::GetResourceIcon(EventCurrency()));
    GetText(TopCurrencyType::ChristmasBell)->SetCurrent(Amount(TopCurrencyType::ChristmasBell));
}

// Coins that fly in all the same stand where it leaves room for them.
void UICurrencyGroupController::PlaceCoins() {
    // If the event's slot came alone it stands at 385, so coins that join go to 811. If both came
    // together it stands at 811 and the coins at 385. Once the event's slot goes, the next pass
    // puts the coins back at 385.
    const UIRect& event = *Find(TopCurrencyType::ChristmasBell)->place->Rectangle();
    const bool isTaken =
        Holds(currentCurrency_, TopCurrencyType::ChristmasBell) && event.Anchored().x == besideEnergy;
    SetPlace(*Find(TopCurrencyType::Coin)->place, isTaken ? besideDiamonds : besideEnergy);
}

void UICurrencyGroupController::HideLeaving() {
    // Emptied before the slides start, so that the same slots aren't hidden a second time by a
    // later call.
    const TopCurrencyType leaving = std::exchange(leavingSlots_, TopCurrencyType::None);
    for (Slot& slot : slots_)
        if (Holds(purse, slot.type) && Holds(leaving, slot.type)) Slide(slot, false);
}

void UICurrencyGroupController::Slide(Slot& slot, bool shown, Callback<> onShown) {
    if (!slot.place || !slot.moving) return;
    // Switched on before it moves, or the slide in couldn't be seen; switched off only after the
    // slide out has ended.
    if (shown) slot.place->SetActive(true);
    // An earlier slide may still be under way. It is stopped so that two tweens don't pull the
    // same object in different directions.
    slot.slide.Kill();
    slot.slide = Tween::AnchoredY(*slot.moving, shown ? 0 : slot.hiddenAt, slideTime)
                     .OnComplete([place = slot.place, shown, onShown] {
                         // The callback holds its own reference to the place, not one to the slot
                         // inside slots_.
                         if (!shown && place) place->SetActive(false);
                         onShown();
                     });
}

// ---- Numbers ----

void UICurrencyGroupController::UpdateText(TopCurrencyType currencyType, float duration,
                                           Callback<> onFinish) {
    // Energy counts as changed in any case: UpdateEnergy sets its number in the loop, so comparing
    // the two would seldom show that it has changed.
    bool hasChanged = false;
    for (const Slot& slot : slots_) {
        if (!slot.number || !Holds(currencyType, slot.type)) continue;
        const int amount = Amount(slot.type);
        hasChanged |= slot.number->Current() != amount || slot.type == TopCurrencyType::Energy;
        slot.number->AnimateTo(amount, duration);
    }
    if (!onFinish) return;
    // With nothing new to read, the callback runs within this call, before UpdateText returns.
    // Callers have to be ready for that.
    if (!hasChanged || ShowInstant || !IsRunning()) return onFinish();
    // Counting and reading time add up: a duration of 0.5 s waits 1 s, a duration of 0 waits half
    // a second.
    hiding_ = Start(HideSoon(duration + readingTime, std::move(onFinish)));
}

// The callback is taken by value because it has to outlive the caller's while the routine waits.
Routine UICurrencyGroupController::HideSoon(float seconds, Callback<> hide) {
    co_await Seconds(seconds);
    hide();
}

// One listener serves all three keys, and the casts tell the events apart. Coin events without
// DisEvent are passed over, and so are resources other than the current event's. Energy isn't
// handled here, as the loop reads it anyway.
void UICurrencyGroupController::OnChanged(const BaseEvent& event) {
    const auto* coins = dynamic_cast<const CoinChangedEvent*>(&event);
    if (coins && coins->DisEvent) UpdateText(TopCurrencyType::Coin, 0);
    if (dynamic_cast<const DiamondChangedEventd*>(&event)) UpdateText(TopCurrencyType::Diamond, 0);
    const auto* resource = dynamic_cast<const ResourceChangedEvent*>(&event);
    if (resource && resource->ID == EventCurrency()) UpdateText(TopCurrencyType::ChristmasBell, 0.5f);
}

// The pointer leads into slots_, so it holds only as long as the vector doesn't grow. Slots are
// added in PrivateAwake.
UICurrencyGroupController::Slot* UICurrencyGroupController::Find(TopCurrencyType type) {
    const auto slot = std::ranges::find(slots_, type, &Slot::type);
    return slot == slots_.end() ? nullptr : &*slot;
}
const UICurrencyGroupController::Slot* UICurrencyGroupController::Find(TopCurrencyType type) const {
    return const_cast<UICurrencyGroupController*>(this)->Find(type);
}

SceneObject* UICurrencyGroupController::GetIconTransform(TopCurrencyType type) const {
    const Slot* slot = Find(type);
    return slot ? slot->icon.Get() : nullptr;
}

UINumberText* UICurrencyGroupController::GetText(TopCurrencyType type) const {
    const Slot* slot = Find(type);
    return slot ? slot->number.get() : nullptr;
}

// ---- Energy ----

Routine UICurrencyGroupController::KeepClocksUpToDate() {
    while (true) {
        UpdateEnergy();
        UpdateCard();
        UpdateNoAdsTime();
        co_await Seconds(0.1f);
    }
}

// How much there is and when there will be more; or how long levels still cost none.
void UICurrencyGroupController::UpdateEnergy() {
    const auto& energy = EnergyModel::Instance();
    // Both times are in milliseconds. While the unlimited time runs, the sign for it replaces the
    // number, and the button to get more is gone, as it is when the energy is full.
    const std::int64_t unlimited = energy.EnergyUnlimitedLeftShowTime();
    const bool isFull = energy.IsEnergyFull();
    CommonUtils::SetVisible(GetItem("Root/EnergyButton/Root/Infinite"), unlimited > 0);
    CommonUtils::SetVisible(GetItem("Root/EnergyButton/Root/CountText"), unlimited <= 0);
    CommonUtils::SetVisible(GetItem("Root/EnergyButton/Root/TopEnergyBT"), unlimited <= 0 && !isFull);

    UINumberText* number = GetText(TopCurrencyType::Energy);
    // A number that UpdateText is still counting is left alone; setting it here would cut the
    // count short within a tenth of a second.
    if (number && !number->IsAnimating()) number->SetCurrent(energy.EnergyNumber());
    // Three cases: the rest of the unlimited time, the wait for the next energy, or the text for
    // full, which replaces a countdown that has nothing to wait for.
    std::string time = Countdown(unlimited > 0 ? unlimited : energy.LeftAutoAddEnergyTime());
    if (unlimited <= 0 && isFull)
        time = LocalizationManager::Instance().GetLocalizedString("&key.UI_store_energy_full_text");
    SetText("Root/EnergyButton/Root/TimeText", time);
}

void UICurrencyGroupController::AddEnergy() {
    if (!buttonEnabled_) return DebugUtil::Log("{0}.AddEnergy, button enable = {1}", ClassName(), false);
    // The button is hidden when the energy is full, but that is looked at only ten times a second,
    // so a tap can still arrive just after.
    if (!EnergyModel::Instance().IsEnergyFull()) return CurrencyUtils::OfferEnergy();
    // The energy has filled up just now.
    NoticeUIData notice;
    notice.DescString =
        LocalizationManager::Instance().GetLocalizedString("&key.UI_energy_full_and_no_need_buy_text");
    notice.OKCallback = notice.CancelCallback = [] { UIMainGroupController::TryAnimShow(); };
    CommonUtils::OpenCommonConfirmWindow(notice);
}

void UICurrencyGroupController::AddDiamond() {
    if (!buttonEnabled_) return DebugUtil::Log("{0}.AddDiamond, button enable = {1}", ClassName(), false);
    // A choice in progress while decorating is cancelled before the shop opens.
    if (UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Decorating)
        UIDecorationMainController::CancelSelect();
    PurchaseSubSystem::Instance().OpenShopPanel();
}

// ---- What stands beside the slots ----

void UICurrencyGroupController::BindExtras() {
    BindEvent("Root/ButtonMasterCard", [] {
        UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_MASTERCARD_OPEN_REASON, "3");
    });
    auto& shop = PurchaseSubSystem::Instance();
    // Decided once, when the bar is built. UpdateCard still asks the shop each time whether the
    // hint is due.
    saysCardEnds_ = shop.IsMasterCardOpen() && shop.IsInMasterCardExpireTipCD();
    BindEvent("Root/ButtonLikeUs", [] { UIManager::Instance().OpenWindow(UINameConst::UILikeUs); });
}

// The extras come and go with the purse. Coins that fly into an event's room don't bring them.
bool UICurrencyGroupController::HasExtras() const {
    return Holds(currentCurrency_, purse) && !Holds(currentCurrency_, TopCurrencyType::ChristmasBell);
}

void UICurrencyGroupController::UpdateExtras() {
    const bool isShown = HasExtras();
    auto& shop = PurchaseSubSystem::Instance();
    CommonUtils::SetVisible(GetItem("Root/ButtonMasterCard"),
                            isShown && shop.IsMasterCardOpen() && shop.IsGlobalShowMasterCardAtLobby());
    // Needs no look at HasExtras: what it switches lies below ButtonMasterCard and is hidden along
    // with it.
    UpdateCard();
    UpdateNoAdsTime();
    CommonUtils::SetVisible(GetItem("Root/ButtonLikeUs"),
                            isShown && SocialSubSystem::Instance().AsksForLike());
}

// The time without advertising that the player has won.
void UICurrencyGroupController::UpdateNoAdsTime() {
    // The loop calls this too, so the button goes within about a tenth of a second after the time
    // has run out.
    const bool isShown = HasExtras() && AdSubSystem::Instance().HasAds() && AdSubSystem::IsInNoAdsTime();
    CommonUtils::SetVisible(GetItem("Root/ADSButton"), isShown);
    if (isShown) SetText("Root/ADSButton/Root/CountText", AdSubSystem::GetNoAdsLeftTimeString());
}

void UICurrencyGroupController::UpdateCard() {
    auto& shop = PurchaseSubSystem::Instance();
    const bool isMember = shop.IsMasterCardUser(), saysEnd = saysCardEnds_ && shop.ShowMasterCardExpireTip();
    CommonUtils::SetVisible(GetItem("Root/ButtonMasterCard/Root/Icon"), !isMember);
    CommonUtils::SetVisible(GetItem("Root/ButtonMasterCard/Root/IconMaster"), isMember);
    CommonUtils::SetVisible(GetItem("Root/ButtonMasterCard/Root/UIBubble"), saysEnd);
    if (saysEnd)
        SetText("Root/ButtonMasterCard/Root/UIBubble/TextTime", shop.GetMasterCardCountDownTimeString());
}
