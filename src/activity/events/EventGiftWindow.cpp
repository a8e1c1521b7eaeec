/*
 * Runs the gift window that several events share: up to three cards, each with goods and a button
 * that buys them or plays a video. Opening finds the event, fills the cards once and starts a loop
 * that keeps limits and countdowns up to date. A tap goes through Take, which hands it to the
 * event's gifts and gets the answer by callback, and then to ShowTaken or ShowState. Subclasses
 * join in through OnTried and OnTaken.
 */
#include "activity/events/EventGiftWindow.h"

#include "activity/ActionRecorder.h"
#include "activity/events/RoomActivity.h"
#include "activity/formats/EventGoods.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/UserData.h"
#include "ui/UIInterface.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

static constexpr EventGifts::Place places[] = {EventGifts::Left, EventGifts::Center, EventGifts::Right};

SceneObject* EventGiftWindow::Card(Place place) const { return GetItem(EventGoods::Card(place)); }

// ---- Coming and going ----

void EventGiftWindow::PrivateAwake() {
    BindWayOut("Root/ButtonClose", Bound(this, [this] { CloseWindowWithinUIMgr(true, CloseCB); }));
    // The right card gives its goods for a video, so its button has another name.
    for (const Place place : places)
        BindEvent(place == EventGifts::Right ? "ButtonWatch" : "ButtonBuy",
                  Bound(this, [this, place] { Take(place); }), Card(place));
    if (SceneObject* person = TryGetItem("Root/Person"))
        CommonUtils::CreateSpineNpcAt(*person, ConstDefine::NeighbourNpcID, "idle", false);
}

void EventGiftWindow::OnOpenWindow(const Args&) {
    event_ = RoomActivity::Of(*this);
    // Without the event nothing is filled and no loop starts, and Take does nothing by the same
    // test.
    if (!event_) return;
    RoomEvent::Tell(event_->event.giftShop);
    VideoButton::Bind(Card(EventGifts::Right), "ButtonWatch", "ButtonLoadADS", event_->event.giftVideo);
    for (const Place place : places) {
        Card(place)->SetActive(event_->gifts.IsThere(place));
        if (event_->gifts.IsThere(place)) ShowGoods(place);
    }
    ShowPurse();
    Start(KeepUpToDate());
}

// ---- What it shows ----

void EventGiftWindow::ShowGoods(Place place) {
    const EventGifts& gifts = event_->gifts;
    // Goods are matched to labels by their resource; one without a label on this card is passed
    // over.
    for (const ResData& each : gifts.Goods(place))
        for (const auto& [resource, path] : EventGoods::Of(event_->event.type).labels) {
            const SceneObject* label = ResourceId(each.id) == resource ? GetItem(path, Card(place)) : nullptr;
            if (!label) continue;
            SetText("", each.NumString(prefix_), label);
            // The event's own currency is drawn larger: a whole cart of pumpkins.
            if (resource != event_->event.currency)
                UIUtils::ShowPicture(GetItem<Image>("Icon", label->Parent()), each);
        }
    // What follows is about prices, and the card with the video has none.
    if (place == EventGifts::Right) return;
    SetText("ButtonBuy/Text", gifts.PriceText(place), Card(place));
    // Beside a price in money stands what the same costs elsewhere.
    constexpr int discount = 50;
    // Price holds a value when the goods cost a currency of the game. Without one they are sold as
    // a product for money, and only then is there another price to set beside it.
    if (gifts.Price(place) || !TryGetItem("ButtonBuy/TextOld", Card(place))) return;
    if (const auto* product = IapDataConfigManager::Instance().GetPurchaseItem(gifts.Product(place)))
        SetText("ButtonBuy/TextOld",
                PurchaseSubSystem::Instance().GetLocalizedPriceString(product->product_id, discount),
                Card(place));
}

void EventGiftWindow::ShowState(Place place) {
    // The left card has no limit to show, so it needs neither countdown nor tickets.
    if (place == EventGifts::Left || !event_->gifts.IsThere(place)) return;
    const SceneObject* card = Card(place);
    const auto show = [&](const std::string& part, bool isShown) {
        CommonUtils::SetVisible(GetItem(part, card), isShown);
    };
    const DailyLimit limit = event_->gifts.Limit(place);
    const int left = limit.Left();
    if (place == EventGifts::Right)
        VideoButton::Offer(card, left > 0);
    else
        show("ButtonBuy", left > 0);
    const std::string button = place == EventGifts::Right ? "ButtonWatch" : "ButtonBuy";
    show(button + "Countdown", left == 0);
    if (left == 0) SetText(button + "Countdown/Text", limit.TimeToNext(), card);
    show("LabelGroup", left > 0);
    SetText("LabelGroup/TextCount",
            LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_event_left_today",
                                                                         std::to_string(left)),
            card);
    // With 2 left, tickets 1 and 2 are seen and 3 is hidden. A card may have fewer tickets or
    // none.
    for (int ticket = 1; ticket <= 3; ++ticket)
        CommonUtils::SetVisible(TryGetItem("TicketGroup/TicketItem" + std::to_string(ticket), card),
                                ticket <= left);
}

void EventGiftWindow::ShowPurse() {
    // The event's own counter is found by its name: an event called Xmas would have
    // CoinXmasButton. A window may lack some of these.
    const std::pair<std::string, ResourceId> counters[] = {
        {std::string("Coin") + event_->event.name + "Button", event_->event.currency},
        {"CoinButton", ResourceId::Coin},
        {"DiamondButton", ResourceId::Diamond}};
    for (const auto& [counter, resource] : counters)
        if (TryGetItem(counter))
            SetText(counter + "/Root/CountText", std::to_string(UserData::Instance().GetRes(resource)));
}

Routine EventGiftWindow::KeepUpToDate() {
    for (;;) {
        // Each round looks at the limits again, so a button comes back by itself when the hour
        // passes while the window is open.
        for (const Place place : places) ShowState(place);
        co_await RealSeconds(1);
    }
}

// ---- Taking something ----

void EventGiftWindow::Take(Place place) {
    // The flag stays set until the callback answers, so a second tap in between doesn't take the
    // goods twice.
    if (!event_ || isTaking_) return;
    const auto price = event_->gifts.Price(place);
    // This comes before the flag is set, because FindMore leads away without the callback that
    // would clear it.
    if (price && !UserData::Instance().CanAford(*price)) {
        OnTried(place, false);
        return FindMore(price->id);
    }
    isTaking_ = true;
    const auto seen = [this, place](bool hasGot) {
        // Cleared on failure too, or the window would take no more taps.
        isTaking_ = false;
        OnTried(place, hasGot);
        if (hasGot)
            ShowTaken(place);
        else
            ShowState(place);
    };
    event_->gifts.Take(place, Bound(this, seen));
}

// The ticket that the player has used goes before the next ones are counted.
void EventGiftWindow::ShowTaken(Place place) {
    ShowPurse();
    // This counts on the limit having counted what was just taken: with 1 left it was ticket 2
    // that was used. On the left card 0 stands for no ticket.
    const int used = place == EventGifts::Left ? 0 : event_->gifts.Limit(place).Left() + 1;
    if (auto* tickets = used ? TryGetItem<Animator>("TicketGroup", Card(place)) : nullptr)
        tickets->Play("TicketItem" + std::to_string(used));
    // ShowState hides the used ticket, so this call waits a moment for its animation.
    Start(CommonUtils::DelayWork(0.5f, Bound(this, [this, place] { ShowState(place); })));
    OnTaken();
}

// Coins come from levels, diamonds from the shop, which leads back here.
void EventGiftWindow::FindMore(ResourceId currency) {
    // The callback keeps the event and not the window, which is closed by then. The event may be
    // gone too when the shop is done, hence the test.
    if (currency == ResourceId::Diamond)
        return CloseWindowWithinUIMgr(true, [event = event_] {
            PurchaseSubSystem::Instance().OpenShopPanel([event](bool) {
                if (event) event->OpenGiftShop();
            });
        });
    UIInterface::Instance().ShowLackResMsgBox(
        currency, Bound(this, [this] { CloseWindowWithinUIMgr(true, UIMainGroupController::PlayGame); }));
}

// ---- The windows ----

namespace {

class UIThanksGivingGiftController : public EventGiftWindow {};
class UIChristmasGiftController : public EventGiftWindow {
    static constexpr const char* stay = "UIChristmasGiftController";

    // The makers hear where the player has come from, how long he looks, and what he tries.
    void OnOpenWindow(const Args& objs) override {
        EventGiftWindow::OnOpenWindow(objs);
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::ChristmasGift, true);
        UIRoot::Instance().EventTimeBegin(stay);
    }
    void OnCloseWindow(bool) override { UIRoot::Instance().EventTimeEnd(stay, actions_.ToString()); }
    void OnTried(EventGifts::Place place, bool hasGot) override {
        // Place is used as the index, so the names must stand in the order of its values.
        static constexpr const char* names[] = {"Left", "Center", "Ad"};
        // A gift that was taken at index 2 is noted as ClickAdSuc, one that wasn't as ClickAdFail.
        actions_.DoAction(std::string("Click") + names[place] + (hasGot ? "Suc" : "Fail"));
    }

    ActionRecorder actions_;
};
class UIValentineDayGiftController : public EventGiftWindow {};
REGISTER_WINDOW(UIThanksGivingGiftController);
REGISTER_WINDOW(UIChristmasGiftController);
REGISTER_WINDOW(UIValentineDayGiftController);

}  // namespace
