#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "tilegame/board/rules/M3Board.h"
#include "util/formats/RandomSource.h"

struct HomeTileLevelConfig;

// Plays a level without showing it, for the solver, tests and benchmarks: a tapped tile is in its seat at
// once, and three alike are gone at once.
class M3QuickPlay : private M3Stage {
public:
    // Deals one board of the level as the game does. What else sits in its seats is found among the items of
    // the table.
    M3QuickPlay(const HomeTileLevelConfig& level, std::shared_ptr<const M3LevelLayout> layout,
                const std::vector<LevelItemsJson>& items = {});
    // Deals the same level once more, to play it from the start.
    void Restart();

    // Taps the tile with this number; false when the tap is refused.
    bool Tap(int id);
    bool Tap(M3Item& tile);

    bool IsWon() const { return won_; }
    bool IsLost() const { return lost_; }
    const M3Board& Board() const { return board_; }

private:
    void TripleVanishes(const M3Triple& triple) override { vanishing_ = triple; }
    void TripleGone(const M3Triple&, bool isLast) override { won_ = isLast; }
    void RowFull() override { lost_ = true; }

    M3Board board_{*this};
    std::shared_ptr<const M3LevelLayout> layout_;
    std::vector<LevelBannerBlockData> blockers_;
    std::optional<LevelBannerTreasureData> treasure_;
    int difficulty_;
    RandomSource random_;
    std::optional<M3Triple> vanishing_;
    bool won_ = false, lost_ = false;
};
