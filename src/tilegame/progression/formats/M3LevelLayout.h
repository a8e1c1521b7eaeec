#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

// One layer of a board: the places [x, y] of its tiles, in hundredths of a tile, y pointing up.
struct M3LevelLayer {
    std::vector<std::vector<int>> t;
    FIELDS(M3LevelLayer, t)
};

// The shape of a board: its layers, the lowest first. Which faces the tiles get is decided when it is dealt.
struct M3LevelLayout {
    std::vector<M3LevelLayer> l;
    FIELDS(M3LevelLayout, l)

    int TileCount() const;
    // Why no one could ever clear a board of this shape; empty when there is nothing to say against it.
    std::string Fault() const;
};
