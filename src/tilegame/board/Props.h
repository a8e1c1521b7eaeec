#pragma once

#include <span>

#include "shop/packs/PackGroup.h"
#include "storage/resources/ResourceId.h"
#include "tilegame/progression/LevelRuntimeVO.h"

class M3Board;

// What the player can use in the middle of a level.
struct Prop {
    ResourceId id;
    bool (*hasWork)(const M3Board& board);  // A prop is neither used nor taken where it would do nothing.
    const char* notice;                     // What the board is told. Integer: how many were used.
    const char* button;                     // Beside the board; null where it has none.
    const char* video;                      // Some of it for a video, in place of diamonds.
    PackGroupPopupType lack;                // The pack that is offered first to whoever has none.
    int LevelRuntimeVO::*count;             // How many were used in this level, free ones too.
};

std::span<const Prop> Props();
// Null for all that is no prop of a running level.
const Prop* FindProp(int id);
