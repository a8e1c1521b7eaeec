/*
 * Lays out cells along a scroll view and normally loads only those in view. Rebuild asks the data
 * source for the count and lengths and keeps one holder per index, with the position of its row;
 * ReloadCells compares these positions with the scrolled distance, unloads what has left and loads
 * what has come. Unloaded cells wait in queues under an inactive object until ReuseOrCreate hands
 * them out again. The data source must be set before a reload, and after that scrolling and
 * lookups go by holders_, not by the source's current count.
 */
#include "ui/widgets/UITableView.h"

#include <algorithm>
#include <typeinfo>

#include "engine/time/Clock.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(UITableView);
REGISTER_COMPONENT(UITableViewCell);

}  // namespace

void UITableView::Created() {
    scrollRect_ = &Owner().GetOrAdd<ScrollView>();
    cellsPool_ = &SceneObject::Make("ReusableCells", &Owner());
    // Parked cells and fresh clones are hidden by this inactive parent, whatever their own active
    // flags say.
    cellsPool_->SetActive(false);
    scrollRect_->moved.Add(Bound(this, [this](Vec2) { OnScrolled(); }));
}

// ---- When the data has changed ----

void UITableView::ReloadData() {
    // Read before Rebuild changes the content's length. With 100 of 400 hidden units scrolled the
    // share is 0.25, so the view stands at 200 if 800 are hidden afterwards.
    const float passed = ScrolledShare();
    Rebuild();
    scrollRect_->Stop();
    scrollRect_->SetNormalized(PlaceAfter(passed));
    ReloadCells(true);
    reached_ = CalculateReachableStatus();
}

void UITableView::ReloadData(int startIndex) {
    Rebuild();
    // The index must lie within the new count, so even 0 throws for an empty table, and by then
    // the old cells are already unloaded.
    ScrollToCellAtIndex(startIndex);
    reached_ = CalculateReachableStatus();
}

void UITableView::Rebuild() {
    EndAutoScroll();
    // The count and the grid's answers come before the unloading, so a missing data source or a
    // row size below 1 throws while the old cells are still loaded.
    const int count = CountCells();
    if (auto* grid = dynamic_cast<IUIGridViewDataSource*>(dataSource)) {
        alignment_ = grid->AlignmentOfCellsAtRowOrColumnInGrid(*this);
        numberOfCellsAtRowOrColumn_ = grid->NumberOfCellsAtRowOrColumnInGrid(*this);
        if (numberOfCellsAtRowOrColumn_ < 1)
            throw std::invalid_argument("Number of cells at row or column can not be less than 1!");
    }
    // Has to come before assign, which would drop the references to the loaded cells without
    // parking them or telling the delegate.
    UnloadAllCells();
    holders_.assign(count, {});
    ResizeContent();
}

void UITableView::UnloadData() {
    EndAutoScroll();
    UnloadAllCells();
    holders_.clear();
    ResizeContent();
}

int UITableView::CountCells() {
    if (!dataSource) throw std::logic_error("DataSource can not be null!");
    return dataSource->NumberOfCellsInTableView(*this);
}

void UITableView::RefreshAllLoadedCells() {
    for (int index = 0; index < int(holders_.size()); ++index)
        if (delegate && holders_[index].loadedCell) delegate->CellAtIndexInTableViewWillAppear(*this, index);
}

// ---- Rows ----

void UITableView::ResizeContent() {
    // All cells of a row get the same values. Margins of neighbouring rows add up: with length
    // 100, upper margin 10 and lower margin 5, two rows start at 10 and 125 and the content is 230
    // long.
    float end = 0, margin = 0;
    const int inRow = numberOfCellsAtRowOrColumn_;
    for (int first = 0, row = 0; first < int(holders_.size()); first += inRow, ++row) {
        UITableViewCellHolder holder;
        holder.scalar = dataSource->ScalarForCellInTableView(*this, row);
        if (marginDataSource) {
            holder.upperMargin = marginDataSource->ScalarForUpperMarginInTableView(*this, row);
            holder.lowerMargin = marginDataSource->ScalarForLowerMarginInTableView(*this, row);
        }
        holder.position = end + margin + holder.upperMargin;
        end = holder.position + holder.scalar;
        margin = holder.lowerMargin;
        for (int index = first; index < std::min(first + inRow, int(holders_.size())); ++index) {
            // The row's values overwrite the whole holder, so each index first gets its own loaded
            // cell back.
            holder.loadedCell = holders_[index].loadedCell;
            holders_[index] = holder;
        }
    }
    UIRect& content = *scrollRect_->content->Rectangle();
    const float length = end + margin;
    if (direction == UITableViewDirection::TopToBottom)
        content.SetSize({content.Size().x, length});
    else
        content.SetSize({length, content.Size().y});
}

float UITableView::Length(const Rect& area) const {
    return direction == UITableViewDirection::TopToBottom ? area.height : area.width;
}

// How much of the content has passed the start of the view.
float UITableView::Scrolled() const {
    const Rect view = scrollRect_->View(), whole = scrollRect_->Content();
    switch (direction) {
        case UITableViewDirection::TopToBottom:
            return whole.Top() - view.Top();
        case UITableViewDirection::RightToLeft:
            return whole.Right() - view.Right();
        case UITableViewDirection::LeftToRight:
            return view.x - whole.x;
    }
}

// Zero or less when the content fits into the view; whoever divides by it checks that first.
float UITableView::HiddenLength() const {
    return Length(scrollRect_->Content()) - Length(scrollRect_->View());
}

float UITableView::ScrolledShare() const { return HiddenLength() > 0 ? Scrolled() / HiddenLength() : 0; }

// Where the scroll view stands when this share of what it can scroll has passed.
Vec2 UITableView::PlaceAfter(float share) const {
    // Normalized places count from the left and from the bottom, so the other two directions are
    // turned round: a share of 0.25 becomes 0.75. The axis that doesn't scroll keeps its place.
    const float place = direction == UITableViewDirection::LeftToRight ? share : 1 - share;
    const Vec2 now = scrollRect_->Normalized();
    return direction == UITableViewDirection::TopToBottom ? Vec2{now.x, place} : Vec2{place, now.y};
}

// The first cell of the row that lies at this distance from the start of the content.
int UITableView::FindRow(float position) const {
    // Steps back from the first holder that begins beyond the position. In a grid of 3 with rows
    // at 0, 100 and 200, 150 finds index 6, goes back to 5 and rounds down to 3. A position before
    // the first row gives 0.
    const auto next = std::ranges::upper_bound(holders_, position, {}, &UITableViewCellHolder::position);
    const int index = std::max(int(next - holders_.begin()) - 1, 0);
    return index - index % numberOfCellsAtRowOrColumn_;
}

// ---- Cells ----

void UITableView::ReloadCells(bool alwaysRearrangeCell) {
    if (holders_.empty()) return;
    const float start = Scrolled();
    int from = FindRow(start);
    int to = FindRow(start + Length(scrollRect_->View())) + numberOfCellsAtRowOrColumn_ - 1;
    if (ignoreCellLifeCycle) from = 0, to = int(holders_.size()) - 1;
    to = std::min(to, int(holders_.size()) - 1);

    // Unloading goes first, so that cells that leave can be used again for those that come in the
    // same pass.
    for (int index = 0; index < int(holders_.size()); ++index) {
        const auto& cell = holders_[index].loadedCell;
        const bool stays = cell && cell->lifeCycle == UITableViewCellLifeCycle::RecycleWhenReloaded;
        if (cell && !stays && (index < from || index > to)) UnloadCell(index);
    }
    for (int index = 0; index < int(holders_.size()); ++index) {
        if (holders_[index].loadedCell) {
            // A plain scroll moves the cells along with the content; they need placing anew only
            // when lengths or positions may have changed.
            if (alwaysRearrangeCell) RearrangeCell(index);
        } else if (index >= from && index <= to) {
            LoadCell(index);
        }
    }
}

void UITableView::LoadCell(int index) {
    UITableViewCell* cell = dataSource->CellAtIndexInTableView(*this, index);
    // The place stays empty, and the data source is asked again at the next pass that has it in
    // range.
    if (!cell) return;
    // Set before the delegate is called, which may look the cell up by its index, as UIList does.
    holders_[index].loadedCell = cell;
    cell->Owner().SetParent(scrollRect_->content.Get(), false);
    cell->Owner().SetScale(1);
    cell->Owner().SetTurn(0);
    RearrangeCell(index);
    cell->Owner().SetActive(true);
    if (delegate) delegate->CellAtIndexInTableViewWillAppear(*this, index);
}

void UITableView::UnloadCell(int index) {
    // Told first, while the index still leads to the cell.
    if (delegate) delegate->CellAtIndexInTableViewDidDisappear(*this, index);
    const Ref<UITableViewCell> cell = std::exchange(holders_[index].loadedCell, {});
    if (!cell) return;
    if (cell->lifeCycle == UITableViewCellLifeCycle::DestroyWhenDisappeared) return cell->Owner().Destroy();
    reusableCellQueues_[cell->reuseIdentifier].push_back(cell);
    cell->Owner().SetParent(cellsPool_.Get(), false);
}

void UITableView::UnloadAllCells() {
    for (int index = 0; index < int(holders_.size()); ++index)
        if (holders_[index].loadedCell) UnloadCell(index);
}

void UITableView::RearrangeCell(int index) {
    const UITableViewCellHolder& holder = holders_[index];
    UIRect* cell = holder.loadedCell->Owner().Rectangle();
    if (!cell) return;
    const int inRow = numberOfCellsAtRowOrColumn_;
    // With 7 cells in rows of 3, 2 are missing and the last row begins at index 7 + 2 - 3 = 6. Its
    // column 0 becomes 2 for RightOrTop and 1 for Center. The outer remainder turns 3 into 0 when
    // the last row is full.
    const int missing = (inRow - int(holders_.size()) % inRow) % inRow;
    float column = float(index % inRow);
    if (index >= int(holders_.size()) + missing - inRow) {
        if (alignment_ == UIGridViewAlignment::RightOrTop) column += float(missing);
        if (alignment_ == UIGridViewAlignment::Center) column += float(missing) / 2;
    }

    const Rect content = scrollRect_->content->Rectangle()->Area();
    Rect place;
    if (direction == UITableViewDirection::TopToBottom) {
        const float width = content.width / float(inRow);
        // Heights grow upwards and a place is given by its lower left corner: below a top of 0,
        // position 125 and length 100 give -225.
        place = {content.x + column * width, content.Top() - holder.position - holder.scalar, width,
                 holder.scalar};
    } else {
        const float height = content.height / float(inRow);
        const float left = direction == UITableViewDirection::LeftToRight
                               ? content.x + holder.position
                               : content.Right() - holder.position - holder.scalar;
        place = {left, content.Top() - (column + 1) * height, holder.scalar, height};
    }
    if (holder.loadedCell->isAutoResize) cell->SetSize(place.Size());
    // An object is placed by its pivot: a place from -225 with height 100 and a pivot of 0.5 gives
    // -175.
    const Vec2 pivot = cell->Pivot();
    cell->Owner().SetLocalPosition({place.x + pivot.x * place.width, place.y + pivot.y * place.height});
}

UITableViewCell* UITableView::ReuseOrCreate(const UITableViewCell& cellTemplate,
                                            UITableViewCellLifeCycle lifeCycle, bool isAutoResize) {
    const std::string identifier = typeid(cellTemplate).name();
    auto& parked = reusableCellQueues_[identifier];
    // Parked cells may have been destroyed meanwhile, so empty references are dropped until a
    // living one turns up. It keeps the life cycle and resizing it was cloned with.
    while (lifeCycle != UITableViewCellLifeCycle::DestroyWhenDisappeared && !parked.empty()) {
        const Ref<UITableViewCell> oldest = parked.front();
        parked.pop_front();
        if (oldest) return oldest.Get();
    }
    auto* cell = cellTemplate.Owner().Clone(cellsPool_.Get()).Get<UITableViewCell>();
    cell->reuseIdentifier = identifier;
    cell->isAutoResize = isAutoResize;
    cell->lifeCycle = lifeCycle;
    return cell;
}

const UITableView::UITableViewCellHolder& UITableView::Holder(int index) const {
    if (index < 0 || index >= int(holders_.size()))
        throw std::out_of_range("Index is less than 0 or more than count of cells.");
    return holders_[index];
}

// ---- Scrolling ----

Vec2 UITableView::GetNormalizedPositionOfCellAtIndex(int index, bool withUpperMargin) const {
    const auto& holder = Holder(index);
    const float start = holder.position - (withUpperMargin ? holder.upperMargin : 0);
    // Cells near the end can't reach the start of the view: with 300 hidden, a start of 450 is
    // held at 1.
    return PlaceAfter(HiddenLength() > 0 ? std::clamp(start / HiddenLength(), 0.0f, 1.0f) : 0);
}

void UITableView::ScrollToCellAtIndex(int index, float time, bool withUpperMargin,
                                      Callback<> onScrollingFinished) {
    // Worked out first, so that a wrong index throws before the scroll under way is touched.
    const Vec2 goal = GetNormalizedPositionOfCellAtIndex(index, withUpperMargin);
    autoScroll_.Stop();
    scrollRect_->Stop();
    // The earlier callback is called last, since it may scroll on.
    const Callback<> replaced = std::exchange(onScrollingFinished_, {});
    if (time > 0 && IsRunning()) {
        onScrollingFinished_ = std::move(onScrollingFinished);
        autoScroll_ = Start(AutoScroll(index, time, withUpperMargin));
        return replaced();
    }
    scrollRect_->SetNormalized(goal);
    ReloadCells(true);
    replaced();
    onScrollingFinished();
}

Routine UITableView::AutoScroll(int index, float time, bool withUpperMargin) {
    const Vec2 from = scrollRect_->Normalized();
    for (float past = 0; past < time;) {
        co_await NextFrame();
        past += Clock::FrameTime();
        // Asked anew each frame, since the goal shifts when the view or the content changes its
        // size.
        const Vec2 to = GetNormalizedPositionOfCellAtIndex(index, withUpperMargin);
        scrollRect_->SetNormalized(Mix(from, to, std::min(past / time, 1.0f)));
    }
    EndAutoScroll();
}

void UITableView::EndAutoScroll() {
    autoScroll_.Stop();
    // The member is emptied before the call, so a callback that starts another scroll can store
    // its own there, and none is called twice.
    std::exchange(onScrollingFinished_, {})();
}

void UITableView::OnScrolled() {
    if (holders_.empty()) return;
    ReloadCells(false);
    // Only a change against the last state is reported, not every move near an end.
    const Ends before = std::exchange(reached_, CalculateReachableStatus());
    if (!reachable) return;
    if (reached_.first && !before.first) reachable->TableViewReachedTopmostOrRightmost(*this);
    if (!reached_.first && before.first) reachable->TableViewLeftTopmostOrRightmost(*this);
    if (reached_.last && !before.last) reachable->TableViewReachedBottommostOrLeftmost(*this);
    if (!reached_.last && before.last) reachable->TableViewLeftBottommostOrLeftmost(*this);
}

UITableView::Ends UITableView::CalculateReachableStatus() {
    if (!reachable) return {};
    const float tolerance = reachable->TableViewReachableEdgeTolerance(*this);
    // Both hold at once when the content just fits: 0 is below a tolerance of 0.1 and above -0.1.
    return {Scrolled() < tolerance, Scrolled() > HiddenLength() - tolerance};
}
