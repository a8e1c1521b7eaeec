#pragma once

#include "core/events/BaseEvent.h"

// What a level tells everybody.
struct M3GameEvent {
    static constexpr const char* M3_LEVEL_ENTER = "m3LevelEnter";  // Its board has been laid out.
    static constexpr const char* M3_LEVEL_START = "m3LevelStart";  // The player may begin.
    static constexpr const char* M3_GAME_PAUSE = "m3GamePause";    // Boolean: whether it is paused now.
    static constexpr const char* M3_GAME_VICTORY = "m3GameVictory";
    static constexpr const char* M3_GAME_FAILED_CAN_RESURRECT = "m3GameFaildCanResurrect";
    static constexpr const char* M3_LEVEL_BOX_APPEAR = "m3LevelBoxAppear";  // The chest flies to its place.
    static constexpr const char* M3_TIME_UP = "m3TimeUp";  // The clock has run out; more time may follow.

    // The next level, or the same one again, from its end.
    static constexpr const char* M3_PLAY_NEXT_LEVEL = "m3PlayNextLevel";
    static constexpr const char* M3_REPLAY_CURR_LEVEL = "m3ReplayCurrLevel";

    // Tiles on their way; these are M3TileEvents.
    static constexpr const char* M3_ITEM_DROP_STARTED = "m3ItemDropStarted";    // One has left the board.
    static constexpr const char* M3_ITEM_BACK_FINISHED = "m3ItemBackFinished";  // One lies on it again.
    static constexpr const char* M3_ITEM_BEGIN_CRASH = "m3ItemBeginCrash";  // Three alike begin to vanish.
    static constexpr const char* M3_ITEM_CRASH = "m3ItemCrash";             // The three have left the row.

    // What the player's props do.
    static constexpr const char* M3_BACK_STEP = "m3BackStep";
    static constexpr const char* M3_AUTO_MATCH = "m3AutoMatch";
    static constexpr const char* M3_REFRESH_CURR_LEVEL = "m3RefreshCurrLevel";

    // The player has chosen other tiles.
    static constexpr const char* UI_CHANGE_SKIN_THEME = "UIChangeSkinTheme";
};

// A notice about tiles: `Data` is an M3Item*, or an M3Triple for three. By the time it arrives another board
// may stand, and the tiles are gone; so it says which one it means.
class M3TileEvent : public EventData {
public:
    int Board = 0;
};
