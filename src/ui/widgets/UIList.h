#pragma once

#include <any>
#include <map>
#include <memory>

#include "engine/ui/Layout.h"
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
    void Select(int index) {
        TellSelected(false);
        currentSelect_ = index;
        TellSelected(true);
    }
    const Data* GetSelectedData() const {
        return currentSelect_ >= 0 && currentSelect_ < int(datas_.size()) ? &datas_[currentSelect_] : nullptr;
    }
    // None while the entry can't be seen.
    Item* TryGetItem(int index) const {
        if (!table_ || index < 0 || index >= int(datas_.size())) return nullptr;
        const auto found = items_.find(table_->GetLoadedCell<UITableViewCell>(index));
        return found == items_.end() ? nullptr : found->second.get();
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
    void TellSelected(bool selected) {
        if (UIListItem<Data>* item = TryGetItem(currentSelect_)) item->OnSelected(selected);
    }

    std::any context_;
    Ref<UITableView> table_;
    Ref<UITableViewCell> itemTemplate_;
    std::vector<Data> datas_;
    std::map<const UITableViewCell*, std::unique_ptr<Item>> items_;
    float length_ = 0, padding_ = 0, spacing_ = 0;
    int groupCount_ = 1;
    int currentSelect_ = -1;
};
