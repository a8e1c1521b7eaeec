/*
 * Counts the tiles of a board and looks for faults in its shape. Fault returns the first one that
 * it finds, going layer by layer, and its messages count layers and tiles from 1. Tiles are
 * compared only within their layer, so those of different layers may cover each other.
 */
#include "tilegame/progression/formats/M3LevelLayout.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

int M3LevelLayout::TileCount() const {
    std::size_t count = 0;
    for (const M3LevelLayer& layer : l) count += layer.t.size();
    return int(count);
}

static bool Overlap(const std::vector<int>& a, const std::vector<int>& b) {
    // Tiles are 100 wide: places 0 and 100 only touch, 0 and 99 overlap if the other axis is as
    // close.
    return std::abs(a[0] - b[0]) < 100 && std::abs(a[1] - b[1]) < 100;
}

// A hundred tiles from the middle: a number that somebody has mistyped, or made up.
static bool IsFarOff(int place) { return place < -10'000 || place > 10'000; }

static std::string LayerFault(const M3LevelLayer& layer) {
    for (std::size_t i = 0; i < layer.t.size(); ++i) {
        // Comes first, since Overlap reads two numbers from each place; the tiles before this one
        // have passed already.
        if (layer.t[i].size() < 2) return fmt::format("tile {} has no place", i + 1);
        if (std::ranges::any_of(layer.t[i], IsFarOff)) return fmt::format("tile {} lies far off", i + 1);
        for (std::size_t k = 0; k < i; ++k)
            if (Overlap(layer.t[i], layer.t[k])) return fmt::format("tiles {} and {} overlap", k + 1, i + 1);
    }
    return {};
}

std::string M3LevelLayout::Fault() const {
    // Zero is divisible by 3, so the last check would let an empty board through.
    if (!TileCount()) return "there is no tile";
    for (std::size_t i = 0; i < l.size(); ++i)
        if (const std::string fault = LayerFault(l[i]); !fault.empty())
            return fmt::format("layer {}: {}", i + 1, fault);
    if (TileCount() % 3) return fmt::format("{} tiles can't vanish in threes", TileCount());
    return {};
}
