/*
 * Keeps the row as one list of pointers in which the position is the seat. Add gives a tile its
 * seat while it still flies, Landed looks for three alike and lets them start to vanish, and
 * Remove takes them out once that is over. Tiles sent back leave the row at once but count as
 * flying until Returned. The counts by kind follow the row, so whatever adds or removes a tile
 * must change both.
 */
#include "tilegame/board/rules/M3GameCollectionBanner.h"

#include <algorithm>
#include <utility>

#include "tilegame/board/rules/M3SeatObjects.h"
#include "util/DebugSwitches.h"

void M3GameCollectionBanner::Clear() {
    ClearTiles();
    row_.clear();
}

void M3GameCollectionBanner::ClearTiles() {
    std::erase_if(row_, [](const M3Item* item) { return item->IsTile(); });
    flying_.clear();
    counts_.fill(0);
    lastLanded_ = nullptr;
    m_ReviveBackItemList_.clear();
    m_ReviveCallback_ = nullptr;
}

int M3GameCollectionBanner::AddBlock(M3Item& object) {
    row_.push_back(&object);
    return int(row_.size()) - 1;
}

int M3GameCollectionBanner::Add(M3Item& tile) {
    // Searches from the end, and base() points just behind the tile found: in a row of kinds 4, 4,
    // 7 another 4 gets seat 2 and the 7 moves to seat 3.
    const auto last = std::find_if(row_.rbegin(), row_.rend(), [&](const M3Item* other) {
        return other->IsTile() && other->kind == tile.kind;
    });
    const int seat = last == row_.rend() ? int(row_.size()) : int(last.base() - row_.begin());
    row_.insert(row_.begin() + seat, &tile);
    ++counts_[tile.kind];
    flying_.push_back(&tile);
    tile.state = M3ItemState::Dropping;

    for (int i = seat + 1; i < int(row_.size()); ++i) stage_.MoveToSeat(*row_[i], i);
    stage_.FlyToSeat(tile, seat);
    return seat;
}

void M3GameCollectionBanner::Landed(M3Item& tile) {
    tile.state = M3ItemState::InBanner;
    lastLanded_ = &tile;
    std::erase(flying_, &tile);

    // Only seated tiles vanish: a fourth one of the kind that is still in the air keeps its seat.
    M3Triple triple;
    std::size_t found = 0;
    for (M3Item* other : row_)
        if (other->state == M3ItemState::InBanner && other->kind == tile.kind && other->IsTile()) {
            triple[found++] = other;
            if (found == triple.size()) break;
        }
    // With a triple the question waits until M3Board::TripleVanished has taken it out of the row.
    if (found < triple.size()) return Judge();
    HitSeatAbove(triple);
    for (M3Item* item : triple) item->state = M3ItemState::TweeningHide;
    stage_.TripleVanishes(triple);
}

// Objects fill the first seats, so only the first kind in the row can hit one. What a revive completes by
// itself opens no treasure.
void M3GameCollectionBanner::HitSeatAbove(const M3Triple& triple) {
    const int seat = *SeatOf(*triple[0]) - 1;
    if (seat < 0) return;
    if (row_[seat]->type == TileItemType::BannerBlocker) {
        auto& blocker = static_cast<M3BannerBlocker&>(*row_[seat]);
        ++blocker.m_CurCrashCount;
        // Those behind move up in the list at once, but the stage is told their new seats only by
        // a later Align, such as the one in Remove.
        if (blocker.IsGone()) row_.erase(row_.begin() + seat);
        stage_.BlockerHit(blocker);
    } else if (row_[seat]->type == TileItemType::BannerTreasure) {
        const auto last =
            DebugSwitches::DebugMatchTriggerTreasure ? TileClickType::AutoMatch : TileClickType::UserHand;
        // Relies on the order of TileClickType: a single tile with a value beyond the limit keeps
        // the treasure shut.
        if (std::ranges::any_of(triple, [&](const M3Item* item) { return item->clickType > last; })) return;
        auto& treasure = static_cast<M3BannerTreasure&>(*row_[seat]);
        const TreasureGiveOnce& reward = treasure.NextReward();
        ++treasure.m_CurCrashCount;
        stage_.TreasureHit(treasure, reward);
    }
}

void M3GameCollectionBanner::Remove(const M3Triple& triple) {
    for (M3Item* item : triple) {
        std::erase(row_, item);
        --counts_[item->kind];
    }
    Align();
}

void M3GameCollectionBanner::Judge() {
    // Blockers and treasures fill seats too. While a tile flies in or vanishes nothing is decided,
    // since a triple may still make room; the next landing or removal asks again.
    if (IsSettled() && int(row_.size()) >= Seats) stage_.RowFull();
}

bool M3GameCollectionBanner::IsSettled() const {
    return std::all_of(row_.begin(), row_.end(), [](const M3Item* item) {
        return !item->IsTile() || item->state == M3ItemState::InBanner;
    });
}

bool M3GameCollectionBanner::CanBackLast() const {
    // The state rules out a tile that has been sent back or is vanishing. No earlier tile takes
    // its place, so a second BackLast does nothing until another one lands.
    return lastLanded_ && lastLanded_->state == M3ItemState::InBanner;
}

void M3GameCollectionBanner::BackLast() {
    if (!CanBackLast()) return;
    SendBack(*lastLanded_, false);
    Align();
}

std::vector<M3Item*> M3GameCollectionBanner::Back(int count) { return SendLastBack(count, false); }

std::vector<M3Item*> M3GameCollectionBanner::ReviveBack(int step, std::function<void()> landed) {
    const std::vector<M3Item*> sent = SendLastBack(step, true);
    if (sent.empty()) return sent;
    // The list is filled after the flights have begun, so the stage must report a return later,
    // not from within FlyToBoard.
    m_ReviveBackItemList_ = sent;
    m_ReviveCallback_ = std::move(landed);
    return sent;
}

std::vector<M3Item*> M3GameCollectionBanner::SendLastBack(int count, bool slowly) {
    std::vector<M3Item*> tiles = SeatedTiles();
    // Keeps the last seats, whatever the order of landing: of five tiles, a count of 3 drops the
    // first two, and a count of 9 sends all five.
    tiles.erase(tiles.begin(), tiles.end() - std::clamp(count, 0, int(tiles.size())));
    for (M3Item* tile : tiles) SendBack(*tile, slowly);
    Align();
    return tiles;
}

void M3GameCollectionBanner::SendBack(M3Item& tile, bool slowly) {
    std::erase(row_, &tile);
    --counts_[tile.kind];
    flying_.push_back(&tile);
    tile.state = M3ItemState::Dropping;
    stage_.FlyToBoard(tile, slowly);
}

void M3GameCollectionBanner::Returned(M3Item& tile) {
    tile.state = M3ItemState::Normal;
    std::erase(flying_, &tile);
    // A tile that no revive has sent isn't in the list and must not set off the callback; of a
    // revive's tiles only the last one does.
    if (std::erase(m_ReviveBackItemList_, &tile) == 0 || !m_ReviveBackItemList_.empty()) return;
    // The callback is taken out before it runs, so it can start another revive without losing the
    // new one.
    if (const auto landed = std::exchange(m_ReviveCallback_, nullptr)) landed();
}

void M3GameCollectionBanner::Align() {
    for (int i = 0; i < int(row_.size()); ++i) stage_.MoveToSeat(*row_[i], i);
}

bool M3GameCollectionBanner::WillOverflow() const {
    if (int(row_.size()) < Seats) return false;
    // Seven in the row with three alike, even if one still flies, let another tile in, up to the
    // last place; seven without a triple refuse it.
    return !HasPlace() || *std::max_element(counts_.begin(), counts_.end()) < 3;
}

std::vector<M3Item*> M3GameCollectionBanner::SeatedTiles() const {
    std::vector<M3Item*> seated;
    for (M3Item* item : row_)
        if (item->IsTile() && item->state == M3ItemState::InBanner) seated.push_back(item);
    return seated;
}

std::optional<int> M3GameCollectionBanner::SeatOf(const M3Item& item) const {
    const auto found = std::find(row_.begin(), row_.end(), &item);
    if (found == row_.end()) return std::nullopt;
    return int(found - row_.begin());
}

bool M3GameCollectionBanner::HasTiles() const {
    return std::any_of(row_.begin(), row_.end(), [](const M3Item* item) { return item->IsTile(); });
}
