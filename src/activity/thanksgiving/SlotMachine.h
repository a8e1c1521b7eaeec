#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "activity/events/DailyLimit.h"

class RandomSource;
class StorageActivityThanksGiving;
struct ThanksGiving2021Config;

// A field on the reels of the slot machine.
struct SlotField {
    int node = 0;   // The place of the room that it belongs to; 0 for one that only fills the reels.
    int bonus = 0;  // What it brings, a row of the events' bonuses; 0: the place itself.

    bool IsFurniture() const { return bonus == 0; }
    bool operator==(const SlotField&) const = default;
};

// The rules of the slot machine from which the player wins the places of a room. Each place has a field:
// first it brings the place, then, once, a bonus, and then it is gone. The places come in their order, and
// the more turns have hit nothing, the better is the chance of the next one. When all fields are gone, the
// machine goes on with bonuses only.
class SlotMachine {
public:
    SlotMachine(const ThanksGiving2021Config& rules, StorageActivityThanksGiving& saved, RandomSource& chance)
        : rules_(rules), saved_(saved), chance_(chance) {}

    // New reels: the fields of the places that still have one, and at least five in all.
    std::vector<SlotField> GenSlots() const;
    // These reels after a turn: new ones when a place has lost its field.
    std::vector<SlotField> Renew(std::vector<SlotField> reels) const;

    struct Turn {
        int hit = -1;                        // The field that all reels stop at; -1: none.
        SlotField prize;                     // There is one for every turn.
        std::optional<SlotField> milestone;  // What the day's way has brought besides.
    };
    // Turns these reels, and notes what has been won. Whoever asks takes the price and gives the bonuses.
    Turn Slot(const std::vector<SlotField>& reels);

    bool IsAllFurnitureGot() const { return AreAll(Won); }

    // ---- The day's way: turns that bring something more ----

    // How many turns its two presents take.
    std::pair<int, int> Milestones() const;
    SlotField NextProgress1Prize() const;
    SlotField NextProgress2Prize() const;  // What stands at its end.
    int CurDaySlotCount() const;           // How far the player is; no farther than its end.
    std::string GetProgressResetTimeLeft() const { return Today().TimeToNext(); }

private:
    enum State { ToWin, Won, Gone };
    State StateOf(int node) const;
    bool AreAll(State atLeast) const;
    SlotField FieldOf(int node) const;
    int NextNode() const;  // 0: all are won.
    DailyLimit Today() const;

    bool Happens(float probability);
    bool IsHit(float first, float growth);
    int RollByFurniture(const std::vector<SlotField>& reels);
    int RollByPercent(const std::vector<SlotField>& reels);
    void Take(const SlotField& field);
    std::optional<SlotField> TakeMilestone(int turnsToday);

    const ThanksGiving2021Config& rules_;
    StorageActivityThanksGiving& saved_;
    RandomSource& chance_;
};
