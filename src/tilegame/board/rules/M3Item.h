#pragma once

// What a tile is doing. Only an open one answers a tap.
enum class M3ItemState {
    Overlap,       // On the board, covered by a higher tile.
    Normal,        // On the board, open.
    Dropping,      // In the air, to a seat or back to the board.
    InBanner,      // In its seat.
    TweeningHide,  // Vanishing, with two others of its kind.
};

enum class TileItemType { NormalItem, BannerBlocker, BannerTreasure };

// Who sent a tile to the seats.
enum class TileClickType { None, UserHand, AutoMatch, Revive };

// A tile: the face it shows, where it lies, and what it is doing right now. The seats hold more than tiles:
// whatever else takes a seat is an M3Item of another type, without a face or a place on the board.
struct M3Item {
    TileItemType type = TileItemType::NormalItem;
    int id = 0;     // 1001 is the first tile of the lowest layer, 3005 the fifth of the third.
    int kind = -1;  // Its face, from 0 to 19; -1 until the board is dealt.
    M3ItemState state = M3ItemState::Overlap;
    TileClickType clickType = TileClickType::None;
    bool canCombo = true;

    int layer = 0;             // 0 is the lowest.
    int cellX = 0, cellY = 0;  // Its place in tenths of a tile; these decide who covers whom.
    float x = 0, y = 0;        // Its middle, in tiles from the middle of the board; y points up.
    float z = 0;               // Smaller lies in front of its neighbours in the same layer.
    int index = 0;             // Its number among all tiles of the board, or among the objects in the seats.

    bool IsTile() const { return type == TileItemType::NormalItem; }
    bool IsOnBoard() const { return state == M3ItemState::Overlap || state == M3ItemState::Normal; }
    bool CanSelect() const { return state == M3ItemState::Normal; }
};
