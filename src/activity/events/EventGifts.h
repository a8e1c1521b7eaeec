#pragma once

#include <optional>
#include <string>
#include <vector>

#include "activity/ActivityType.h"
#include "activity/events/DailyLimit.h"
#include "engine/objects/Callback.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/ResData.h"

struct RoomEvent;

// The gift shop of an event: three offers of its currency, and what comes with it. The left one can be had at
// any time, the one in the middle a few times a day, and the right one for videos, a few a day as well. What
// they cost stands in the event's rules.
//
// All that is taken here is the player's in the call that takes the price, delivers the payment or counts the
// video. A payment may arrive after the end of the event: then that opens once more, for two days.
class EventGifts {
public:
    enum Place { Left, Center, Right };

    explicit EventGifts(ActivityType event) : event_(event) {}

    // Whether there is such an offer here: money needs a store, and videos need advertising.
    bool IsThere(Place place) const;
    bool IsOpen() const { return IsThere(Left) || IsThere(Center) || IsThere(Right); }
    // Whether a video can be watched now.
    bool HasVideo() const;

    std::vector<ResData> Goods(Place place) const;
    // The coins or diamonds that it costs; none for money and videos.
    std::optional<ItemData> Price(Place place) const;
    int Product(Place place) const;            // What it is in the store; 0: not sold there.
    std::string PriceText(Place place) const;  // "150", "$0.99"
    // How often the one in the middle, or the right one, can still be had today.
    DailyLimit Limit(Place place) const;

    // Buys it, or shows the video. `seen` runs when all is over, and hears whether the player has got it; by
    // then he has seen what. Nothing happens when he can't pay.
    void Take(Place place, Callback<bool> seen) const;

private:
    const RoomEvent& Event() const;
    void Pay(Place place, const ItemData& price, Callback<bool> seen) const;
    void Watch(Callback<bool> seen) const;

    const ActivityType event_;
};
