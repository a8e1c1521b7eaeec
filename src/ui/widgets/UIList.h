#pragma once

#include <algorithm>
#include <any>
#include <cmath>
#include <map>
#include <memory>

#include "engine/time/Tween.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"
#include "ui/widgets/UITableView.h"
#include "util/UISceneObjectWrapper.h"

enum class UIListLayout { Vertical, Horizontal, Grid };

// What one entry of a UIList looks like. It is made once, and shows many entries one after the other.
template <class Data>
class UIListItem : public Object {
public:
    virtual void InitUI(UISceneObjectWrapper& go) = 0;  // Finds its parts.
    virtual void OnBindData(const Data& data) = 0;
    virtual void OnSelected(bool selected) {}
    virtual void OnDispose() {}  // Its entry has left the view.
    // The list has moved: 1 in the middle of the view, 0.5 at its edges.
    virtual void OnDistancePercentFromViewCenter(float percent) {}

    // ---- Spare: the game does without these ----

    int Index() const { return index_; }

protected:
    std::any context_;  // What the list's owner gives to all of them.

private:
    template <class Item, class D>
    friend class UIList;
    std::unique_ptr<UISceneObjectWrapper> go_;
    int index_ = 0;
};

// A list of data of one kind over a scroll view, whose content holds the look of an entry and a layout that
// says how they lie. Only the entries that can be seen have objects.
template <class Item, class Data>
class UIList : public UISceneObjectWrapper, IUIGridViewDataSource, IUITableViewDelegate, IUITableViewMargin {
public:
    UIList(SceneObject* scrollView, std::string_view itemUnderScrollView, UIListLayout layout,
           std::any context = {})
        : UISceneObjectWrapper(scrollView), context_(std::move(context)) {
        SceneObject* item = GetItem(itemUnderScrollView);
        if (!item || !item->Rectangle()) return;
        item->SetActive(false);
        itemTemplate_ = &item->GetOrAdd<UITableViewCell>();
        const bool isFlat = layout == UIListLayout::Horizontal;
        length_ = isFlat ? item->Rectangle()->Size().x : item->Rectangle()->Size().y;
        if (auto* lines = item->Parent()->Get<Layout>()) {
            padding_ = isFlat ? lines->padding.left : lines->padding.top;
            spacing_ = isFlat ? lines->spacing.x : lines->spacing.y;
            if (layout == UIListLayout::Grid) groupCount_ = lines->ColumnsNow(), length_ = lines->cell.y;
            item->Parent()->Remove(*lines);
        }
        table_ = &scrollView->GetOrAdd<UITableView>();
        table_->direction = isFlat ? UITableViewDirection::LeftToRight : UITableViewDirection::TopToBottom;
        table_->dataSource = this;
        table_->delegate = this;
        table_->marginDataSource = this;
        scroll_ = scrollView->Get<ScrollView>();
        Bind(Bound(this, [this](Vec2) { TellDistances(); }));
    }
    ~UIList() override {
        if (!table_) return;
        table_->UnloadData();
        table_->dataSource = nullptr;
        table_->delegate = nullptr;
        table_->marginDataSource = nullptr;
    }

    void SetDatas(std::vector<Data> datas) {
        datas_ = std::move(datas);
        if (table_) table_->ReloadData();
    }

    // How far the view stands from the start.
    float GetScrollPos() const { return GetContentSize() > 0 ? FromStart(scroll_->View()) : 0; }
    // The same distance for an entry.
    float GetItemPosition(int index) const {
        return padding_ + (length_ + spacing_) * float(index / groupCount_);
    }
    float GetViewportSize() const { return scroll_ ? Along(scroll_->View()) : 0; }
    float GetContentSize() const { return scroll_ ? Along(scroll_->Content()) : 0; }
    // Hears of each move, with where the scroll view stands then.
    void Bind(Callback<Vec2> onScrollPosChanged) {
        if (scroll_) scroll_->moved.Add(std::move(onScrollPosChanged));
    }
    // None while the entry can't be seen.
    Item* TryGetItem(int index) const {
        if (!table_ || index < 0 || index >= int(datas_.size())) return nullptr;
        const auto found = items_.find(table_->GetLoadedCell<UITableViewCell>(index));
        return found == items_.end() ? nullptr : found->second.get();
    }

    // ---- Spare: the game does without these ----

    void AddDataRange(const std::vector<Data>& datas) {
        datas_.insert(datas_.end(), datas.begin(), datas.end());
        if (table_) table_->AppendData();
    }
    void ClearDatas() { SetDatas({}); }
    // Shows once more what can be seen, when it depends on more than the data.
    void ApplyData() {
        if (table_) table_->RefreshAllLoadedCells();
    }
    // Brings an entry to the start of the view, at once or within a time.
    void ScrollTo(int index, float duration = -1) {
        if (table_) table_->ScrollToCellAtIndex(index, duration);
    }
    // Leads back to what GetScrollPos gave. The window that scrolls keeps that.
    void SetScrollPos(float position, float duration = 0) {
        const float hidden = GetContentSize() - GetViewportSize();
        if (hidden <= 0) return;
        const float share = std::clamp(position / hidden, 0.0f, 1.0f);
        const Vec2 from = scroll_->Normalized(),
                   to = IsFlat() ? Vec2{share, from.y} : Vec2{from.x, 1 - share};
        if (duration <= 0) return scroll_->SetNormalized(to);
        const auto move = [scroll = scroll_, from, to](float done) {
            scroll->SetNormalized(Mix(from, to, done));
        };
        Tween::Number(0, 1, duration, move, scroll_.Get());
    }
    void Select(int index) {
        TellSelected(false);
        currentSelect_ = index;
        TellSelected(true);
    }
    const Data* GetSelectedData() const {
        return currentSelect_ >= 0 && currentSelect_ < int(datas_.size()) ? &datas_[currentSelect_] : nullptr;
    }

private:
    int NumberOfCellsInTableView(UITableView&) override { return int(datas_.size()); }
    float ScalarForCellInTableView(UITableView&, int) override { return length_; }
    int NumberOfCellsAtRowOrColumnInGrid(UITableView&) override { return groupCount_; }
    UIGridViewAlignment AlignmentOfCellsAtRowOrColumnInGrid(UITableView&) override {
        return UIGridViewAlignment::LeftOrBottom;
    }
    float ScalarForUpperMarginInTableView(UITableView&, int row) override {
        return row == 0 ? padding_ : spacing_;
    }
    UITableViewCell* CellAtIndexInTableView(UITableView& table, int) override {
        return table.ReuseOrCreateCell(*itemTemplate_, UITableViewCellLifeCycle::RecycleWhenDisappeared,
                                       false);
    }
    void CellAtIndexInTableViewWillAppear(UITableView& table, int index) override {
        UITableViewCell* cell = table.GetLoadedCell<UITableViewCell>(index);
        auto& made = items_[cell];
        const bool isNew = !made;
        if (isNew) made = std::make_unique<Item>();
        UIListItem<Data>& item = *made;
        if (isNew) {
            item.context_ = context_;
            item.go_ = std::make_unique<UISceneObjectWrapper>(&cell->Owner());
            item.InitUI(*item.go_);
        }
        item.index_ = index;
        item.OnSelected(index == currentSelect_);
        item.OnBindData(datas_[index]);
    }
    void CellAtIndexInTableViewDidDisappear(UITableView& table, int index) override {
        UIListItem<Data>& item = *items_[table.GetLoadedCell<UITableViewCell>(index)];
        item.OnDispose();
    }
    bool IsFlat() const { return table_->direction == UITableViewDirection::LeftToRight; }
    float Along(const Rect& area) const { return IsFlat() ? area.width : area.height; }
    float FromStart(const Rect& area) const {
        return IsFlat() ? area.x - scroll_->Content().x : scroll_->Content().Top() - area.Top();
    }
    void TellDistances() {
        const float middle = GetScrollPos() + GetViewportSize() / 2;
        for (int i = 0; i < int(datas_.size()); ++i) {
            UIListItem<Data>* item = TryGetItem(i);
            const float distance = std::abs(GetItemPosition(i) + length_ / 2 - middle);
            if (item) item->OnDistancePercentFromViewCenter(1 - distance / GetViewportSize());
        }
    }

    std::any context_;
    Ref<UITableView> table_;
    Ref<ScrollView> scroll_;
    Ref<UITableViewCell> itemTemplate_;
    std::vector<Data> datas_;
    std::map<const UITableViewCell*, std::unique_ptr<Item>> items_;
    float length_ = 0, padding_ = 0, spacing_ = 0;
    int groupCount_ = 1;
    int currentSelect_ = -1;

    // ---- Spare: the game does without these ----

    void TellSelected(bool selected) {
        if (UIListItem<Data>* item = TryGetItem(currentSelect_)) item->OnSelected(selected);
    }
};
