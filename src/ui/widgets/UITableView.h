#pragma once

#include <deque>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class ScrollView;
class UITableView;

enum class UITableViewDirection { TopToBottom, RightToLeft, LeftToRight };
NAMES(UITableViewDirection, TopToBottom, RightToLeft, LeftToRight)
// Where the cells of the last row go when they don't fill it.
enum class UIGridViewAlignment { RightOrTop, LeftOrBottom, Center };
enum class UITableViewCellLifeCycle { RecycleWhenDisappeared, RecycleWhenReloaded, DestroyWhenDisappeared };

// On the root of every cell's template.
class UITableViewCell : public Component {
public:
    std::string reuseIdentifier;
    bool isAutoResize = false;  // The cell becomes as large as its place.
    UITableViewCellLifeCycle lifeCycle = UITableViewCellLifeCycle::RecycleWhenDisappeared;
};

// What a table asks its owner: how many cells, how long each row is, and a cell for a place, which the owner
// gets from ReuseOrCreateCell. Lengths go along the way that it scrolls.
class IUITableViewDataSource {
public:
    virtual ~IUITableViewDataSource() = default;
    virtual UITableViewCell* CellAtIndexInTableView(UITableView& tableView, int index) = 0;
    virtual int NumberOfCellsInTableView(UITableView& tableView) = 0;
    virtual float ScalarForCellInTableView(UITableView& tableView, int index) = 0;
};

// What a table with several cells in a row asks; lengths are asked by row then.
class IUIGridViewDataSource : public IUITableViewDataSource {
public:
    virtual int NumberOfCellsAtRowOrColumnInGrid(UITableView& grid) = 0;
    virtual UIGridViewAlignment AlignmentOfCellsAtRowOrColumnInGrid(UITableView& grid) = 0;
};

// Fills the cells that come, and hears of those that go.
class IUITableViewDelegate {
public:
    virtual ~IUITableViewDelegate() = default;
    virtual void CellAtIndexInTableViewWillAppear(UITableView& tableView, int index) = 0;
    virtual void CellAtIndexInTableViewDidDisappear(UITableView& tableView, int index) {}
};

// Free space before and after a row.
class IUITableViewMargin {
public:
    virtual ~IUITableViewMargin() = default;
    virtual float ScalarForUpperMarginInTableView(UITableView& tableView, int rowIndex) { return 0; }
    virtual float ScalarForLowerMarginInTableView(UITableView& tableView, int rowIndex) { return 0; }
};

// Hears when the player comes to an end of the table, and when he leaves it: time to fetch more.
class IUITableViewReachable {
public:
    virtual ~IUITableViewReachable() = default;

    // ---- Spare: the game does without these ----

    virtual void TableViewReachedTopmostOrRightmost(UITableView& tableView) {}
    virtual void TableViewReachedBottommostOrLeftmost(UITableView& tableView) {}
    virtual void TableViewLeftTopmostOrRightmost(UITableView& tableView) {}
    virtual void TableViewLeftBottommostOrLeftmost(UITableView& tableView) {}
    virtual float TableViewReachableEdgeTolerance(UITableView& tableView) { return 0.1f; }
};

// A list or grid of any length, of which only the cells that can be seen exist: those that leave at one end
// come back at the other. It sits on the object of a scroll view. The window that owns it answers its
// questions, and outlives it. Whoever uses it wrongly gets an error thrown.
class UITableView : public Component {
public:
    IUITableViewDataSource* dataSource = nullptr;
    IUITableViewMargin* marginDataSource = nullptr;  // This and the following ones may be missing.
    IUITableViewDelegate* delegate = nullptr;
    IUITableViewReachable* reachable = nullptr;

    UITableViewDirection direction = UITableViewDirection::TopToBottom;
    bool ignoreCellLifeCycle = false;  // All cells exist, seen or not.
    FIELDS(UITableView, direction, ignoreCellLifeCycle)

    // ---- When the data has changed ----

    // Builds everything anew, where it stands or at a cell.
    void ReloadData();
    void ReloadData(int startIndex);
    void UnloadData();
    // Lets the delegate fill those that can be seen once more.
    void RefreshAllLoadedCells();

    // ---- Cells ----

    // One that has left, or a new one from the template. All templates of a class share what is recycled.
    template <class T>
    T* ReuseOrCreateCell(
        const T& cellTemplate,
        UITableViewCellLifeCycle lifeCycle = UITableViewCellLifeCycle::RecycleWhenDisappeared,
        bool isAutoResize = true) {
        return dynamic_cast<T*>(ReuseOrCreate(cellTemplate, lifeCycle, isAutoResize));
    }
    // None while it can't be seen.
    template <class T>
    T* GetLoadedCell(int index) const {
        UITableViewCell* cell = Holder(index).loadedCell.Get();
        T* found = dynamic_cast<T*>(cell);
        if (cell && !found) throw std::invalid_argument("the cell is of another type");
        return found;
    }

    // ---- Scrolling ----

    // Brings a cell to the start of the view, at once or within a time, and calls back when that is over: it
    // is there, or another scroll, other data or the closing of the window came between.
    void ScrollToCellAtIndex(int index, float time = 0, bool withUpperMargin = false,
                             Callback<> onScrollingFinished = {});
    Vec2 GetNormalizedPositionOfCellAtIndex(int index, bool withUpperMargin = false) const;

    void Created() override;
    void Hidden() override { EndAutoScroll(); }

    // ---- Spare: the game does without these ----

    // Only the lengths have changed.
    void RearrangeData();
    // There are more cells at the end, or at the beginning. What the player sees stays where it is.
    void AppendData();
    void PrependData();
    std::vector<UITableViewCell*> GetAllLoadedCells() const;
    void DestroyCachedReusableCells();

private:
    struct UITableViewCellHolder {
        Ref<UITableViewCell> loadedCell;
        float scalar = 0, upperMargin = 0, lowerMargin = 0;
        float position = 0;  // Of its row, from the start of the content.
    };
    struct Ends {
        bool first = false, last = false;
    };

    UITableViewCell* ReuseOrCreate(const UITableViewCell& cellTemplate, UITableViewCellLifeCycle lifeCycle,
                                   bool isAutoResize);
    const UITableViewCellHolder& Holder(int index) const;
    int CountCells();
    void Rebuild();
    void ResizeContent();
    void ReloadCells(bool alwaysRearrangeCell);
    void LoadCell(int index);
    void UnloadCell(int index);
    void UnloadAllCells();
    void RearrangeCell(int index);
    int FindRow(float position) const;
    float Scrolled() const;
    float HiddenLength() const;
    float ScrolledShare() const;
    Vec2 PlaceAfter(float share) const;
    float Length(const Rect& area) const;
    Ends CalculateReachableStatus();
    void OnScrolled();
    Routine AutoScroll(int index, float time, bool withUpperMargin);
    void EndAutoScroll();

    std::vector<UITableViewCellHolder> holders_;
    std::map<std::string, std::deque<Ref<UITableViewCell>>> reusableCellQueues_;
    Ref<SceneObject> cellsPool_;
    Ref<ScrollView> scrollRect_;
    int numberOfCellsAtRowOrColumn_ = 1;
    UIGridViewAlignment alignment_ = UIGridViewAlignment::RightOrTop;
    Ends reached_;
    RoutineHandle autoScroll_;
    Callback<> onScrollingFinished_;

    // ---- Spare: the game does without these ----

    void GrowAt(bool atFront);
};
