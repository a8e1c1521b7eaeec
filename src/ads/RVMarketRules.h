#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

class StorageAdData;

// What the places of the little market have, and which video earns it. Each place has offers for each day,
// one after the other, and a day begins at three in the morning. The rules see one player at one moment, by
// his own clock. Whoever asks gives him what he has earned.
class RVMarketRules {
public:
    // The offers of a place, day by day.
    using Days = std::function<std::vector<std::vector<int>>(int place)>;

    RVMarketRules(Days daysAt, StorageAdData& saved, std::int64_t now)
        : daysAt_(std::move(daysAt)), saved_(saved), now_(now) {}

    // A new day brings the next offers. The last ones come every day.
    void Update();
    std::int64_t TimeLeft() const;

    // When the player has had all of today's, the last one stays, and is taken.
    struct Offer {
        int id = 0;
        bool isTaken = false;
    };
    std::optional<Offer> OfferAt(int place) const;
    // Counts a video for an offer that costs so many. Whether it is his now.
    bool Watch(int place, int price);

private:
    const Days daysAt_;
    StorageAdData& saved_;
    const std::int64_t now_;
};
