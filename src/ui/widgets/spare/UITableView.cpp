/*
 * Updates the table after its data has changed, while keeping the reader's place. RearrangeData
 * needs an unchanged count and restores the share scrolled; AppendData and PrependData add holders
 * at one end and shift the content to make up for its growth. Both ways end in reloading the
 * cells.
 */
#include "ui/widgets/UITableView.h"

#include "engine/ui/ScrollView.h"

void UITableView::RearrangeData() {
    if (CountCells() != int(holders_.size()))
        throw std::logic_error("Rearrange can not be called if count is changed");
    const float passed = ScrolledShare();
    ResizeContent();
    scrollRect_->SetNormalized(PlaceAfter(passed));
    ReloadCells(true);
}

void UITableView::AppendData() { GrowAt(false); }
void UITableView::PrependData() { GrowAt(true); }

// The content keeps the end that has not grown in its place.
void UITableView::GrowAt(bool atFront) {
    EndAutoScroll();
    const int added = CountCells() - int(holders_.size());
    if (added < 0) throw std::logic_error("the number of cells has decreased");
    // Holders added at the front renumber the old ones: after 2 new cells, holder 0 is holder 2.
    holders_.insert(atFront ? holders_.begin() : holders_.end(), added, {});
    const Rect before = scrollRect_->Content();
    ResizeContent();
    const Rect after = scrollRect_->Content();
    const bool keepsHigh = atFront == (direction == UITableViewDirection::LeftToRight);
    // Prepending from left to right holds the right edge: if it went from 500 to 620, the shift is
    // -120.
    scrollRect_->Shift(keepsHigh ? Vec2{before.Right() - after.Right(), before.Top() - after.Top()}
                                 : Vec2{before.x - after.x, before.y - after.y});
    ReloadCells(true);
}

std::vector<UITableViewCell*> UITableView::GetAllLoadedCells() const {
    std::vector<UITableViewCell*> cells;
    for (const auto& holder : holders_)
        if (holder.loadedCell) cells.push_back(holder.loadedCell.Get());
    return cells;
}

void UITableView::DestroyCachedReusableCells() {
    reusableCellQueues_.clear();
    cellsPool_->DestroyChildren();
}
