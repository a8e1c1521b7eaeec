/*
 * Works out what an event's three offers bring and cost, takes the price, and delivers what is
 * paid for with money. Rules and saved progress are read anew in each call, so an EventGifts holds
 * only the event's type and can be made wherever one is needed. Take sends an offer one of three
 * ways: to a video, to coins or diamonds, or to the store. The store's way carries the offer along
 * as text, and the delivery rule turns that back into goods, so it needs neither the window nor
 * the object that began the purchase.
 */
#include "activity/events/EventGifts.h"

#include <memory>
#include <utility>

#include "activity/ActivityDataManager.h"
#include "activity/ActivitySchedule.h"
#include "activity/events/RoomEvent.h"
#include "ads/AdSubSystem.h"
#include "engine/data/Json.h"
#include "shop/Delivery.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/formats/TableDate.h"

namespace {

constexpr const char* ruleName = "EventGift";

// An offer as it travels with its payment: the table may have changed when that arrives.
struct GiftText {
    // The numbers of ActivityType and EventGifts::Place. Renumbering either enum would turn a
    // payment that is still on its way into another offer.
    int event = 0, place = 0;
    std::string brings;               // A GoodsText.
    std::vector<int> goods, amounts;  // What earlier versions wrote in its place.
    FIELDS(GiftText, event, place, brings, goods, amounts)
};

// Fixes the goods at the moment of buying. The two old lists stay empty, so GoodsOf reads
// `brings`.
std::string Write(ActivityType event, EventGifts::Place place) {
    return Json::Write(GiftText{int(event), int(place), GoodsText::Write(EventGifts(event).Goods(place))});
}

std::vector<ResData> GoodsOf(const GiftText& text) {
    return text.brings.empty() ? GoodsText::Read(text.goods, text.amounts) : GoodsText::Read(text.brings);
}

// The player can still use what he has paid for when the event is over: it opens for him once more.
void OpenOnceMore(ActivityType event) {
    const auto opening =
        StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.ActivityOpenStates.Get(int(event));
    const auto end = opening ? ReadSavedDate(opening->EndDate) : std::nullopt;
    // An event that is still running keeps its end. Otherwise the new one is counted from today's
    // date: a payment on the 10th moves it to the 12th, whatever the hour.
    if (end && *end <= DateTime::Now())
        opening->EndDate = TableDate::Of(DateTime::Now().Date().AddDays(2)).Text();
}

// Gives what the text says, not what the table says now.
std::vector<ResData> Deliver(const PurchaseItem& product, const std::string& values) {
    const auto text = Json::Read<GiftText>(values);
    const auto event = ActivityType(text.event);
    const std::vector<ResData> given = UserData::Instance().Give(
        GoodsOf(text),
        {.reason = BiEventRovanti::ITEM_CHANGE_REASON_IAP, .data1 = product.product_id, .isPaid = true});
    // Counted when the payment arrives, not when the purchase begins: one that is broken off uses
    // up none of the day's. The left offer has no limit to count against.
    if (text.place == EventGifts::Center) EventGifts(event).Limit(EventGifts::Center).Count();
    OpenOnceMore(event);
    return given;
}

// While no event is open, nobody else has read their rules.
std::optional<std::string> FindOffer(const PurchaseItem& product) {
    // Must come first, as Product reads those rules.
    ActivityDataManager::Instance().InitConfigs();
    // The first match wins, in the order of RoomEvent::All() and left before centre, so a product
    // should belong to one offer only. The right one is never sold in the store. The text made
    // here holds the goods of the present table.
    for (const RoomEvent& event : RoomEvent::All())
        for (const auto place : {EventGifts::Left, EventGifts::Center})
            if (EventGifts(event.type).Product(place) == product.id) return Write(event.type, place);
    return {};
}

// Deliver gets back the text that Take sent under this name; FindOffer makes such a text from the
// product alone.
const DeliveryRule gifts{ruleName, {.give = Deliver, .recognise = FindOffer}};

}  // namespace

const RoomEvent& EventGifts::Event() const { return RoomEvent::Of(event_); }

// ---- What there is ----

int EventGifts::Product(Place place) const {
    const RoomEventConfig& rules = Event().Rules();
    return place == Left ? rules.giftLeftIAPID : place == Center ? rules.giftCenterIAPID : 0;
}

std::optional<ItemData> EventGifts::Price(Place place) const {
    const RoomEventConfig& rules = Event().Rules();
    const bool isLeft = place == Left;
    const int coins = isLeft ? rules.giftLeftCoinCount : rules.giftCenterCoinCount;
    const int diamonds = isLeft ? rules.giftLeftDiamondCount : rules.giftCenterDiamondCount;
    // The right one must be ruled out here, since it would otherwise get the centre's price. Coins
    // win when both are set: 150 coins and 20 diamonds cost 150 coins.
    if (place == Right || coins + diamonds == 0) return {};
    return coins > 0 ? ItemData(ResourceId::Coin, coins) : ItemData(ResourceId::Diamond, diamonds);
}

std::string EventGifts::PriceText(Place place) const {
    // Price comes before the product, as in Take, so the text shows what will really be charged.
    if (const auto price = Price(place)) return std::to_string(price->count);
    const PurchaseItem* product = IapDataConfigManager::Instance().GetPurchaseItem(Product(place));
    return product ? PurchaseSubSystem::Instance().GetLocalizePrice(product->product_id) : "";
}

bool EventGifts::IsThere(Place place) const {
    if (place == Right) return AdSubSystem::Instance().HasAds() && Event().Rules().giftRightRVCount > 0;
    // An offer for coins or diamonds needs no store.
    return Price(place) || (Product(place) > 0 && PurchaseSubSystem::Instance().HasStore());
}

bool EventGifts::HasVideo() const {
    return IsThere(Right) && Limit(Right).Left() > 0 && AdSubSystem::Instance().CanPlayRV(Event().giftVideo);
}

std::vector<ResData> EventGifts::Goods(Place place) const {
    const RoomEventConfig& rules = Event().Rules();
    const std::vector<int> rows = place == Left     ? std::vector{rules.giftLeftBonus}
                                  : place == Center ? rules.giftCenterBonus
                                                    : rules.giftRightBonus;
    std::vector<ResData> goods;
    // Numbers without a row in the bonus table are passed over, so the list may be shorter than
    // the rules say, or empty.
    for (const int id : rows)
        if (const ActivityBonusJson* row = ActivityDataManager::Instance().GetActivityBonus(id))
            goods.push_back(row->ToResData());
    return goods;
}

// Whatever isn't Right gets the counters of the centre. Don't count with Left: it would use up the
// centre's purchases.
DailyLimit EventGifts::Limit(Place place) const {
    const RoomEventConfig& rules = Event().Rules();
    const RoomEvent::Record saved = Event().Progress();
    if (place == Right)
        return {saved.lastWatched, saved.watched, rules.giftRightRVCount, rules.giftResetTime,
                Event().videosBegin};
    return {saved.lastBought, saved.bought, rules.giftCenterBuyCount, rules.giftResetTime,
            DailyLimit::Begins::WithFirst};
}

// ---- Taking it ----

void EventGifts::Take(Place place, Callback<bool> seen) const {
    if (place == Right) return Watch(std::move(seen));
    if (const auto price = Price(place)) return Pay(place, *price, std::move(seen));
    const PurchaseItem* product = IapDataConfigManager::Instance().GetPurchaseItem(Product(place));
    if (!product) return seen(false);
    // The answer may come long after this object is gone, so it holds `seen` and not `this`.
    PurchaseSubSystem::Instance().PurchaseItem(product->product_id,
                                               [seen](bool isPaid, const std::string&) { seen(isPaid); },
                                               {ruleName, Write(event_, place)});
}

void EventGifts::Pay(Place place, const ItemData& price, Callback<bool> seen) const {
    const auto reason = Event().giftReason;
    // Asked before the price is taken, so that a player with none left for today loses nothing.
    if (place == Center && Limit(Center).Left() == 0) return seen(false);
    if (!UserData::Instance().Pay(price.id, price.count, reason)) return seen(false);
    if (place == Center) Limit(Center).Count();
    UIGetRewardController::Show(Goods(place), [seen] { seen(true); }, {reason});
}

// The work is split in two: `give` counts the video and hands over the goods, `answer` only shows
// them. They share `given`, which outlives this call. `give` has to run before `answer` says yes,
// or the popup would have an empty list.
void EventGifts::Watch(Callback<bool> seen) const {
    const char* placement = Event().giftVideo;
    const auto given = std::make_shared<std::vector<ResData>>();
    // The goods are looked up now, before the video plays, and the event goes along by its type,
    // as this object may be gone by then.
    const auto give = [event = event_, placement, goods = Goods(Right), given] {
        EventGifts(event).Limit(Right).Count();
        *given = UserData::Instance().Give(goods, {BiEventRovanti::ITEM_CHANGE_REASON_ADS, placement});
    };
    const auto answer = [given, seen](bool isWatched) {
        if (!isWatched) return seen(false);
        UIGetRewardController::ShowGiven(*given, [seen] { seen(true); });
    };
    AdSubSystem::Instance().PlayRV(placement, answer, give);
}
