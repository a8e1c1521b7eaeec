#pragma once

// Names and measures of the board that its classes share.
struct M3Const {
    static constexpr const char* M3_LAYER_TEMPLATE_PATH = "GamePrefabs/Match3/M3Layer";
    static constexpr const char* M3_ITEM_TEMPLATE_PATH = "GamePrefabs/Match3/M3Item";
    static constexpr const char* M3_ITEM_APPEAR_PATH = "GamePrefabs/Match3/M3AppearItem";

    // The places of the row, from its centre. Seven are seats; the others are needed while three vanish.
    static constexpr float M3_COLLECTION_BANNER_SEAT_Y[] = {3, 2, 1, 0, -1, -2, -3, -4, -5, -6, -7};
    // The row lies in front of every layer.
    static constexpr float M3_COLLECTION_BANNER_Z_OFFSET = -40;

    // The sprites of the faces are numbered; those of the flat cards stand behind them.
    static constexpr int M3_ITEM_TYPE_OFFSET = 100001;
    static constexpr int CARD_OFFSET = 20000;
};
