/*
 * Builds a level's board from its layout, works out which tile covers which, deals the faces and
 * keeps track of the tiles in play and the open ones. Build or BuildSecond comes first, then Deal,
 * then taps. The layers own the tiles; the other lists hold pointers or indices to them. A tap
 * goes through the banner to the stage, which reports back through TileLeft, TileLanded,
 * TileReturned and TripleVanished.
 */
#include "tilegame/board/rules/M3Board.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <tuple>

#include "engine/system/Log.h"
#include "tilegame/progression/formats/M3LevelLayout.h"
#include "util/formats/RandomSource.h"

// Layouts count in hundredths of a tile, cover goes by cells of a tenth: a tile lies on another when their
// cells are less than ten apart in both directions.
static constexpr int CellSize = 10, TileCells = 10;

// Open tiles that get their faces first: every board begins with three alike at hand.
static constexpr int FirstDealt = 5;

// A point beside the lower right corner of the boards. Of two neighbours in a layer, the nearer lies in
// front.
static constexpr float FrontX = 5, FrontY = -5;

void M3Board::Clear() {
    ClearTiles();
    // The row still points to blockers and treasures and looks at each of them here, so it is
    // emptied before they are destroyed.
    banner_.Clear();
    blockers_.clear();
    treasures_.clear();
    ResetCounts();
}

void M3Board::ResetCounts() {
    crashes_ = clicks_ = 0;
    for (M3BannerTreasure& treasure : treasures_) treasure.m_CurCrashCount = 0;
}

void M3Board::ClearTiles() {
    ++number_;
    // The row asks its items whether they are tiles, so this must happen while the layers still
    // hold them. The cover lists stay for a replay of the same layout.
    banner_.ClearTiles();
    layers_.clear();
    items_.clear();
    left_.clear();
    top_.clear();
    totalMatches_ = 0;
}

void M3Board::Build(std::shared_ptr<const M3LevelLayout> layout) {
    Clear();
    LayOut(std::move(layout));
}

void M3Board::BuildSecond(std::shared_ptr<const M3LevelLayout> layout) {
    ClearTiles();
    LayOut(std::move(layout));
}

M3BannerBlocker& M3Board::AddBannerBlock(LevelBannerBlockData data) {
    M3BannerBlocker& blocker = blockers_.emplace_back(std::move(data));
    // Blockers and treasures share one numbering in the order they are added: a blocker and then a
    // treasure get 0 and 1.
    blocker.index = int(blockers_.size() + treasures_.size()) - 1;
    banner_.AddBlock(blocker);
    return blocker;
}

M3BannerTreasure& M3Board::AddBannerTreasure(LevelBannerTreasureData data) {
    M3BannerTreasure& treasure = treasures_.emplace_back(std::move(data));
    treasure.index = int(blockers_.size() + treasures_.size()) - 1;
    banner_.AddBlock(treasure);
    return treasure;
}

void M3Board::LayOut(std::shared_ptr<const M3LevelLayout> layout) {
    const bool isNew = layout != layout_;
    layout_ = std::move(layout);
    PlaceTiles();
    if (isNew) FindCovers();
    for (int index : openFirst_) SetOpen(*items_[index], true);
}

void M3Board::PlaceTiles() {
    int low[2] = {1 << 20, 1 << 20}, high[2] = {-low[0], -low[1]};
    for (const M3LevelLayer& layer : layout_->l)
        for (const auto& place : layer.t)
            for (int axis : {0, 1}) {
                low[axis] = std::min(low[axis], place[axis]);
                high[axis] = std::max(high[axis], place[axis]);
            }
    // One cell more than the farthest tile, so that the cell numbers below are positive and the
    // division rounds the same way everywhere. Places from -250 to 150 give 260, hence cells 1 and
    // 41.
    extentX_ = std::max(std::abs(low[0]), std::abs(high[0])) + CellSize;
    extentY_ = std::max(std::abs(low[1]), std::abs(high[1])) + CellSize;

    layers_.resize(layout_->l.size());
    for (int z = 0; z < int(layers_.size()); ++z) {
        layers_[z].order = z + 1;
        layers_[z].items.reserve(layout_->l[z].t.size());  // Tiles never move in memory.
        for (const auto& place : layout_->l[z].t) {
            M3Item& item = layers_[z].items.emplace_back();
            // The tile is already in the list, so counting starts at 1: the fifth tile of the
            // third layer is 3005. Numbers stay unique up to 1000 tiles in a layer.
            item.id = layers_[z].order * 1000 + int(layers_[z].items.size());
            item.index = int(items_.size());
            item.layer = z;
            item.cellX = (place[0] + extentX_) / CellSize;
            item.cellY = (place[1] + extentY_) / CellSize;
            item.x = (float(place[0]) - float(low[0] + high[0]) / 2) / 100;
            item.y = (float(place[1]) - float(low[1] + high[1]) / 2) / 100;
            item.z = std::hypot(float(place[0]) / 100 - FrontX, float(place[1]) / 100 - FrontY) / 100;
            items_.push_back(&item);
        }
    }
    left_ = items_;
}

static bool LiesOn(const M3Item& upper, const M3Item& lower) {
    return upper.layer > lower.layer && std::abs(upper.cellX - lower.cellX) < TileCells &&
           std::abs(upper.cellY - lower.cellY) < TileCells;
}

// Who covers whom follows from the layout alone, so a board that is played again keeps these lists. Their
// order, layer by layer and row by row, is the order in which tiles come free.
void M3Board::FindCovers() {
    covers_.assign(items_.size(), {});
    openFirst_.clear();

    std::vector<const M3Item*> tiles(items_.begin(), items_.end());
    std::sort(tiles.begin(), tiles.end(), [](const M3Item* a, const M3Item* b) {
        return std::tie(a->layer, a->cellY, a->cellX) < std::tie(b->layer, b->cellY, b->cellX);
    });
    // With the lower tile in the outer loop, each list of tiles below keeps the sorted order.
    // TileLeft opens tiles in that order, and later draws pick by position among the open ones.
    for (const M3Item* lower : tiles)
        for (const M3Item* upper : tiles)
            if (LiesOn(*upper, *lower)) {
                covers_[upper->index].below.push_back(lower->index);
                covers_[lower->index].above.push_back(upper->index);
            }

    // The first open tiles are listed across all layers, because the deal draws from that list.
    std::sort(tiles.begin(), tiles.end(), [](const M3Item* a, const M3Item* b) {
        return std::tie(a->cellY, a->cellX, a->layer) < std::tie(b->cellY, b->cellX, b->layer);
    });
    for (const M3Item* tile : tiles)
        if (covers_[tile->index].above.empty()) openFirst_.push_back(tile->index);
}

void M3Board::Deal(int difficulty, RandomSource& random) {
    // Zero would make the modulo below a division by zero.
    if (difficulty < 1) {
        Log::Error("A board can't be dealt with " + std::to_string(difficulty) + " kinds; it gets one");
        difficulty = 1;
    }

    // Kinds come in threes, one after the other and round again, until there is a face for each tile.
    std::vector<int> kinds;
    const int first = random.Draw(M3GameCollectionBanner::Kinds);
    // With first 18 and difficulty 3, the faces are three of kind 18, three of 19, three of 0, and
    // then 18 again.
    for (int i = 0; i < int(items_.size()); ++i)
        kinds.push_back((first + i / 3 % difficulty) % M3GameCollectionBanner::Kinds);

    std::vector<M3Item*> dealtFirst;
    auto next = kinds.begin();
    for (std::size_t i = 0; i < std::min<std::size_t>(top_.size(), FirstDealt); ++i) {
        M3Item* tile;
        // A negative kind means no face yet. Each round still has such a tile among the open ones,
        // so the loop ends; on a board already dealt it would not, hence one Deal after each
        // layout.
        do tile = top_[random.Draw(int(top_.size()))];
        while (tile->kind >= 0);
        tile->kind = *next++;
        dealtFirst.push_back(tile);
        std::erase(left_, tile);
    }
    kinds.erase(kinds.begin(), next);

    // There are now as many faces as tiles in this list, so each face is used once and the draw
    // never gets zero.
    for (M3Item* tile : left_) {
        const auto kind = kinds.begin() + random.Draw(int(kinds.size()));
        tile->kind = *kind;
        kinds.erase(kind);
    }
    left_.insert(left_.end(), dealtFirst.begin(), dealtFirst.end());
    totalMatches_ = int(left_.size()) / 3;
}

int M3Board::Tap(M3Item& tile) {
    if (!tile.CanSelect() || banner_.WillOverflow()) return -1;
    ++clicks_;
    tile.clickType = TileClickType::UserHand;
    return banner_.Add(tile);
}

bool M3Board::HasTilesLeft() const { return std::ranges::any_of(left_, &M3Item::IsOnBoard); }

void M3Board::TileLeft(const M3Item& tile) {
    for (int index : covers_[tile.index].below) {
        M3Item& lower = *items_[index];
        // AutoMatch can fetch a tile from under others; one that has already left must not be set
        // back to Normal.
        if (lower.state != M3ItemState::Overlap || IsCovered(lower)) continue;
        SetOpen(lower, true);
        stage_.Refresh(lower);
    }
}

void M3Board::TileReturned(M3Item& tile) {
    banner_.Returned(tile);
    for (int index : covers_[tile.index].below) {
        M3Item& lower = *items_[index];
        if (lower.state != M3ItemState::Normal) continue;
        SetOpen(lower, false);
        stage_.Refresh(lower);
    }
    // The tile may have been fetched from under another that still lies there, so being back
    // doesn't make it open.
    SetOpen(tile, !IsCovered(tile));
    stage_.Refresh(tile);
}

void M3Board::TripleVanished(const M3Triple& triple) {
    // Row and lists are updated before the stage is told, because IsCleared looks at both. Judge
    // comes last: ten in the row less three still fill all seven seats.
    banner_.Remove(triple);
    for (M3Item* tile : triple) {
        std::erase(left_, tile);
        std::erase(top_, tile);
    }
    ++crashes_;
    stage_.TripleGone(triple, IsCleared());
    banner_.Judge();
}

M3Item* M3Board::Find(int id) const {
    const auto found =
        std::find_if(left_.begin(), left_.end(), [&](const M3Item* tile) { return tile->id == id; });
    return found == left_.end() ? nullptr : *found;
}

int M3Board::FreedBy(const M3Item& tile) const {
    const auto isLastCover = [&](int index) {
        const std::vector<int>& above = covers_[index].above;
        return items_[index]->IsOnBoard() && std::none_of(above.begin(), above.end(), [&](int other) {
                   return other != tile.index && items_[other]->IsOnBoard();
               });
    };
    const std::vector<int>& below = covers_[tile.index].below;
    return int(std::count_if(below.begin(), below.end(), isLastCover));
}

bool M3Board::IsCovered(const M3Item& tile) const {
    const std::vector<int>& above = covers_[tile.index].above;
    return std::any_of(above.begin(), above.end(), [&](int index) { return items_[index]->IsOnBoard(); });
}

// State and open list change together. A tile that comes back open is still listed and keeps its
// old place; a newly opened one goes to the end.
void M3Board::SetOpen(M3Item& tile, bool open) {
    tile.state = open ? M3ItemState::Normal : M3ItemState::Overlap;
    const auto listed = std::find(top_.begin(), top_.end(), &tile);
    if (open && listed == top_.end()) top_.push_back(&tile);
    if (!open && listed != top_.end()) top_.erase(listed);
}
