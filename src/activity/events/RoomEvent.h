#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "activity/ActivityType.h"
#include "activity/events/DailyLimit.h"
#include "protocol/BiEventNames.h"
#include "storage/resources/ResourceId.h"

struct RoomEventConfig;

// What tells the events with a room apart, where they are alike otherwise. It is there without the event,
// too: a payment may arrive when that is over.
struct RoomEvent {
    // What each of them saves.
    struct Record {
        Saved<bool, Plain>& hasEntered;
        Saved<std::int64_t, Plain>& lastBought;
        Saved<int, Plain>& bought;
        Saved<std::int64_t, Plain>& lastWatched;
        Saved<int, Plain>& watched;
    };

    ActivityType type;
    // References, so that no entry compiles without them. Both are looked up each time: tables and progress
    // may be replaced.
    const RoomEventConfig& (&Rules)();
    Record (&Progress)();

    int room;
    ResourceId currency;
    const char* name;        // Of its folder, its windows and its buttons: "ValentineDay".
    const char* reportName;  // What the makers call it.
    const char* giftVideo;   // Where the videos of its gift shop are booked, and when their day begins.
    DailyLimit::Begins videosBegin = DailyLimit::Begins::WithLast;
    BiEventRovanti::ItemChangeReason reason, giftReason;

    int firstLesson;           // How the player finds its room; 0: he needs none.
    bool hidesEntrance;        // Not there before the player knows the event, in place of being grey.
    bool invites;              // A window of its own tells the player that it has begun.
    const char* curtain = "";  // Closes on the way there; empty: the usual one.

    // What the makers hear of it.
    using Report = std::optional<BiEventRovanti::GameEventType>;
    Report ready, failed, entered, giftShop, invited, accepted;
    static void Tell(Report report);

    static const RoomEvent& Of(ActivityType type);
    static const std::vector<RoomEvent>& All();
    static bool HasCurrency(ResourceId resource);  // Whether one of them has it.
    static ResourceId CurrencyIn(int room);        // NotDefined where no event is at home.

    // The path of one of its windows: "Gift" is "ValentineDay/UIValentineDayGift".
    std::string Window(const std::string& which) const;
};
