/*
 * Plays a board through the game's own rules with no waiting. The constructor gathers the seats'
 * contents and the random state, and Restart builds and deals from them. Tap then runs the steps
 * of a move back to back, while the board's callbacks set the flags for won and lost.
 */
#include "M3QuickPlay.h"

#include <stdexcept>
#include <utility>

#include "tilegame/progression/formats/LevelTable.h"

static const LevelItemsJson& Find(const std::vector<LevelItemsJson>& items, LevelItemType type, int key) {
    for (const LevelItemsJson& item : items)
        if (LevelItemType(item.type) == type && item.param == key) return item;
    throw std::invalid_argument("there is no item " + std::to_string(key) + " for the seats");
}

M3QuickPlay::M3QuickPlay(const HomeTileLevelConfig& level, std::shared_ptr<const M3LevelLayout> layout,
                         const std::vector<LevelItemsJson>& items)
    : layout_(std::move(layout)), difficulty_(level.difficulty) {
    if (!level.randomState.empty()) random_.SetState(level.randomState);
    for (const int hits : level.BannerBlocks())
        blockers_.emplace_back(Find(items, LevelItemType::BannerBlock, hits));
    if (level.bannerTreasure > 0)
        treasure_.emplace(Find(items, LevelItemType::BannerTreasure, level.bannerTreasure));
    Restart();
}

void M3QuickPlay::Restart() {
    won_ = lost_ = false;
    // Dealing draws from a copy, so random_ keeps its starting state and each restart deals the
    // same board.
    RandomSource random = random_;
    board_.Build(layout_);
    for (const LevelBannerBlockData& blocker : blockers_) board_.AddBannerBlock(blocker);
    if (treasure_) board_.AddBannerTreasure(*treasure_);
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
    // TripleVanishes has left the triple here. It is taken out before the board hears of it, so
    // that it is reported only once.
    if (const auto triple = std::exchange(vanishing_, std::nullopt)) board_.TripleVanished(*triple);
    return true;
}
