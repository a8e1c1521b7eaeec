/*
 * Plays a board without any waiting: one tap takes a tile through leaving, landing and vanishing,
 * so the board is settled when Tap returns.
 */
#include "tilegame/board/rules/M3QuickPlay.h"

#include <utility>

#include "tilegame/progression/formats/LevelTable.h"

M3QuickPlay::M3QuickPlay(const HomeTileLevelConfig& level, std::shared_ptr<const M3LevelLayout> layout)
    : layout_(std::move(layout)), difficulty_(level.difficulty) {
    if (!level.randomState.empty()) random_.SetState(level.randomState);
    Restart();
}

void M3QuickPlay::Restart() {
    won_ = lost_ = false;
    // The deal uses up a copy. random_ stays as it was, so each restart begins from the same
    // random state.
    RandomSource random = random_;
    board_.Build(layout_);
    board_.Deal(difficulty_, random);
}

bool M3QuickPlay::Tap(int id) {
    M3Item* tile = board_.Find(id);
    return tile && Tap(*tile);
}

bool M3QuickPlay::Tap(M3Item& tile) {
    if (board_.Tap(tile) < 0) return false;
    board_.TileLeft(tile);
    board_.TileLanded(tile);
    // Emptied as it is read, so that a triple is reported only once.
    if (const auto triple = std::exchange(vanishing_, std::nullopt)) board_.TripleVanished(*triple);
    return true;
}
