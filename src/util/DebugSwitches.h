#pragma once

#include <string>
#include <vector>

// What chance and tables decide, for whoever works on the game and wants something else. As they stand here
// they change nothing, and players have nobody who could touch them.
struct DebugSwitches {
    // ---- The next levels ----
    inline static int DEBUG_DIFFCULTY = 0;                // Above 0: levels are dealt with so many kinds.
    inline static int sDebugTime = 0;                     // Above 0: so many seconds on each clock.
    inline static bool DEBUG_FORCE_RANDOM = false;        // Levels are dealt anew, whatever their rows say.
    inline static std::string LastDeal, NextDeal;         // By the state of chance; empty: any.
    inline static std::vector<int> BannerBlocks;          // Planks in the seats besides, by their hits.
    inline static bool DebugMatchTriggerTreasure = true;  // The magnet's tiles open the treasure box, too.

    // ---- Wheel and events ----
    inline static int DEBUG_SPIN_RET = -1;                // Where the wheel stops, unless below 0.
    inline static bool DebugThanksGivingSlotHit = false;  // Each turn of the slot machine hits.
    inline static int DebugThanksGivingSlotToFur = -1;    // Furniture: 1 always, 0 never, else by chance.

    // ---- Tables ----
    inline static bool ReadsTestTables = false;  // Those of a folder on the device come first.

    // ---- Friends ----
    inline static bool isFBVersion = false;  // At home their window comes up again and again.
};
