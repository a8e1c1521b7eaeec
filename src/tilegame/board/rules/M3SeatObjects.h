#pragma once

#include "tilegame/board/rules/M3Item.h"
#include "tilegame/progression/formats/LevelItems.h"

// What sits in the row of seats before the first tile comes, and stays through both boards of a level. Three
// alike that vanish right below it hit it.

// Takes a seat away until it has been hit often enough.
struct M3BannerBlocker : M3Item {
    explicit M3BannerBlocker(LevelBannerBlockData data) : m_Data(std::move(data)) {
        type = TileItemType::BannerBlocker;
        state = M3ItemState::InBanner;
    }

    LevelBannerBlockData m_Data;
    int m_CurCrashCount = 0;
    bool IsGone() const { return m_CurCrashCount >= m_Data.RemoveStep; }
};

// Gives something for each hit, and never leaves.
struct M3BannerTreasure : M3Item {
    explicit M3BannerTreasure(LevelBannerTreasureData data) : m_Data(std::move(data)) {
        type = TileItemType::BannerTreasure;
        state = M3ItemState::InBanner;
    }

    LevelBannerTreasureData m_Data;
    int m_CurCrashCount = 0;
    const TreasureGiveOnce& NextReward() const { return m_Data.GetTreasure(m_CurCrashCount); }
};
