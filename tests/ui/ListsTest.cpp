/*
 * Tests the scrolling widgets on one small list in the middle of an invisible window. Most of them
 * keep only a few objects and move these to whatever row is in view, so the tests compare which
 * entries are seen, at what distance from the top, and how many objects exist. TableTest is itself
 * the table's data source and delegate: a test changes its fields, then calls a method of the
 * table to have them read again. Layout and scrolling settle in a frame, which is why most checks
 * follow a call of Frame.
 */
#include <fmt/format.h>

#include <cmath>
#include <set>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"
#include "ui/widgets/UIList.h"
#include "ui/widgets/UITableView.h"
#include "ui/widgets/spare/ReuseScrollView.h"
#include "ui/widgets/spare/UIPageable.h"
#include "ui/widgets/spare/UIReuseable.h"
#include "util/CommonUtils.h"

namespace {

// The view of 300 by 200 holds three cells of 100 by 50 side by side, or four below each other.
// The numbers in the tests rest on this.
constexpr const char* list = R"({"size": [300, 200], "ScrollView": {"horizontal": true}, "children": [
    {"name": "Viewport", "anchor": "stretch", "children": [
        {"name": "Content", "anchor": "stretch", "children": [{"name": "Cell", "size": [100, 50]}]}]}]})";

// A list in the middle of a window, where a unit is a pixel.
class ListsTest : public WorldTest {
protected:
    ListsTest() {
        Renderer::Choose(Renderer::Target::Nothing, 1000, 700);
        // Half of the window's height of 700, so that one unit is one pixel. The canvas has the
        // window's size for the same reason and scales nothing.
        SceneObject::Make("Camera").Add<Camera>().size = 350;
        SceneObject& root = SceneObject::Make("Root");
        root.Add<Canvas>().reference = {1000, 700};
        root.Get<Canvas>()->Fit();
        files["List"] = list;
        scene = Templates::Create("List", &root);
        Frame(0.1);
    }
    ~ListsTest() override {
        // Pull leaves its finger down, and it must not reach into the next test.
        Touch::CancelAll();
        Frame();
    }
    // Pulls the list so far and holds it there.
    static void Pull(Vec2 way) {
        // The finger starts in the middle of the list. After a move by way, which only begins the
        // drag, a second one to twice that distance shifts the content by way.
        Touch::Press(0, {500, 350});
        Frame(0.02);
        // The first move only makes it a drag.
        for (const float ways : {1.0f, 2.0f}) {
            Touch::Move(0, Vec2{500, 350} + way * ways);
            Frame(0.02);
        }
    }
    ScrollView& Scroll() const { return *scene->Get<ScrollView>(); }
    SceneObject& Cell() const { return *scene->FindDeep("Cell"); }

    Ref<SceneObject> scene;
};

// Numbers in rows of 50 units, the last ones first when they were put in front.
class TableTest : public ListsTest,
                  public IUIGridViewDataSource,
                  public IUITableViewDelegate,
                  public IUITableViewMargin,
                  public IUITableViewReachable {
protected:
    TableTest() {
        original = &Cell().Add<UITableViewCell>();
        // The cell is only a pattern for copies; left active, it would lie among the rows.
        Cell().SetActive(false);
        table = &scene->Add<UITableView>();
        table->dataSource = this;
        table->delegate = this;
        // The margins are not set here, so rows lie edge to edge until a test sets
        // marginDataSource.
        table->reachable = this;
    }

    // What can be seen, by number and distance from the top of the view.
    std::string Seen() const {
        std::string seen;
        for (const UITableViewCell* cell : table->GetAllLoadedCells()) {
            const Rect area = cell->Owner().Rectangle()->WorldArea();
            const Rect view = scene->Rectangle()->WorldArea();
            // Counted downwards from the upper edge. Cells that are loaded but wholly outside the
            // view, at -50 or less or at 200 or more, are left out.
            const int from = int(std::round(view.Top() - area.Top()));
            if (from > -50 && from < 200)
                seen += (seen.empty() ? "" : " ") + cell->Owner().name + ":" + std::to_string(from);
        }
        return seen;
    }

    UITableViewCell* CellAtIndexInTableView(UITableView&, int) override {
        return table->ReuseOrCreateCell(*original);
    }
    int NumberOfCellsInTableView(UITableView&) override { return count; }
    // Rows beyond the end of lengths are 50 high, so an empty vector makes all rows equal.
    float ScalarForCellInTableView(UITableView&, int row) override {
        return row < int(lengths.size()) ? lengths[row] : 50;
    }
    float ScalarForUpperMarginInTableView(UITableView&, int) override { return 10; }
    float ScalarForLowerMarginInTableView(UITableView&, int) override { return 5; }
    int NumberOfCellsAtRowOrColumnInGrid(UITableView&) override { return inRow; }
    UIGridViewAlignment AlignmentOfCellsAtRowOrColumnInGrid(UITableView&) override { return alignment; }
    void CellAtIndexInTableViewWillAppear(UITableView&, int index) override {
        // The name follows the entry, not the index: with seven rows put in front and first = -7,
        // the entry at index 7 is still called 0.
        table->GetLoadedCell<UITableViewCell>(index)->Owner().name = std::to_string(index + first);
    }
    void TableViewReachedBottommostOrLeftmost(UITableView&) override { Recorder::Say("end"); }
    void TableViewLeftBottommostOrLeftmost(UITableView&) override { Recorder::Say("away"); }

    int count = 100, first = 0, inRow = 1;
    std::vector<float> lengths;  // Of the first rows.
    UIGridViewAlignment alignment = UIGridViewAlignment::RightOrTop;
    Ref<UITableView> table;
    Ref<UITableViewCell> original;
};

TEST_F(TableTest, OnlyWhatCanBeSeenExists) {
    table->ReloadData();
    Frame(0.1);
    EXPECT_EQ(Seen(), "0:0 1:50 2:100 3:150");
    // 0 is the lower end of the content and 1 the upper one.
    Scroll().SetNormalized({0, 0});
    Frame(0.1);
    EXPECT_EQ(Seen(), "96:0 97:50 98:100 99:150");
    EXPECT_EQ(Recorder::Said(), "end");
    table->ScrollToCellAtIndex(50);
    Frame(0.1);
    EXPECT_EQ(Seen(), "50:0 51:50 52:100 53:150");
    EXPECT_EQ(Recorder::Said(), "away");
    // Three places with four rows each would need more than this if cells were not taken back from
    // the pool.
    EXPECT_LE(Scroll().content->ChildCount() + scene->Find("ReusableCells")->ChildCount(), 12)
        << "cells are made anew instead of being used again";
}

TEST_F(TableTest, GrowsWithoutAJump) {
    table->ReloadData(10);
    Frame(0.1);
    const std::string before = Seen();
    // Three more rows at the end, then seven in front: neither may move the rows in view.
    count = 103;
    table->AppendData();
    Frame(0.1);
    EXPECT_EQ(Seen(), before);
    count = 110;
    first = -7;
    table->PrependData();
    Frame(0.1);
    EXPECT_EQ(Seen(), before);
}

TEST_F(TableTest, GrowsUnderAFinger) {
    table->ReloadData(10);
    Pull({0, 50});
    EXPECT_EQ(Seen(), "11:0 12:50 13:100 14:150");
    count = 107;
    first = -7;
    table->PrependData();
    // The finger went from 350 to 450 before and now goes 50 further, so just one more row passes.
    // The seven new rows add 350 units above, which the running drag has to take into account.
    Touch::Move(0, {500, 500});
    Frame(0.02);
    EXPECT_EQ(Seen(), "12:0 13:50 14:100 15:150");
}

TEST_F(TableTest, ShortOrEmptyItStandsAtItsStart) {
    // Four rows of 50 fill the view exactly, so there is nothing to scroll.
    for (const auto& [cells, seen] : std::map<int, std::string>{{0, ""}, {4, "0:0 1:50 2:100 3:150"}}) {
        count = cells;
        table->ReloadData();
        Frame(0.1);
        EXPECT_EQ(Seen(), seen);
    }
    EXPECT_EQ(table->GetNormalizedPositionOfCellAtIndex(3).y, 1);
    // With a count of 4 the last index is 3.
    EXPECT_THROW(table->ReloadData(4), std::out_of_range);
}

TEST_F(TableTest, TheLastRowLiesWhereItShould) {
    const std::map<UIGridViewAlignment, float> cases = {
        {UIGridViewAlignment::LeftOrBottom, 0.5f},
        {UIGridViewAlignment::Center, 1.5f},
        {UIGridViewAlignment::RightOrTop, 2.5f},
    };
    count = 7;
    inRow = 3;
    for (const auto& [where, place] : cases) {
        alignment = where;
        table->ReloadData();
        Frame(0.1);
        // Seven cells in rows of three leave number 6 alone in its row, with its middle at 50, 150
        // or 250 units from the left.
        const Rect last = table->GetLoadedCell<UITableViewCell>(6)->Owner().Rectangle()->WorldArea();
        EXPECT_NEAR(last.Center().x - scene->Rectangle()->WorldArea().x, place * 100, 0.1f);
    }
}

TEST_F(TableTest, RowsMayGrowAndHaveRoomAroundThem) {
    count = 3;
    table->ReloadData();
    Frame(0.1);
    EXPECT_EQ(Seen(), "0:0 1:50 2:100");
    lengths = {100, 50, 80};
    table->marginDataSource = this;
    table->RearrangeData();
    // Each row has 10 units above it and 5 below. Row 0 goes from 10 to 110, row 1 begins at 110 +
    // 5 + 10 = 125 and row 2 at 175 + 15 = 190; it ends at 270, and its lower margin makes 275.
    EXPECT_EQ(Seen(), "0:10 1:125 2:190");
    EXPECT_EQ(Scroll().Content().height, 275);
    count = 4;
    // RearrangeData measures the rows it knows; another number of rows needs ReloadData.
    EXPECT_THROW(table->RearrangeData(), std::logic_error);

    table->UnloadData();
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(Scroll().Content().height, 0);
    table->DestroyCachedReusableCells();
    Frame(0.1);
    EXPECT_EQ(scene->Find("ReusableCells")->ChildCount(), 0);
    // The fourth row would begin at 285, below the view, so three are seen as before.
    table->ReloadData();
    EXPECT_EQ(Seen(), "0:10 1:125 2:190") << "it makes new ones";
}

TEST_F(TableTest, EachScrollCallsBackOnce) {
    table->ReloadData();
    table->ScrollToCellAtIndex(90, 1, false, [] { Recorder::Say("first"); });
    for (int i = 0; i < 3; ++i) Frame(0.1);
    // Comes 0.3 seconds into a scroll of one second. The first one's callback has to be called at
    // once, as that scroll will never arrive.
    table->ScrollToCellAtIndex(20, 0.5f, false, [] { Recorder::Say("second"); });
    EXPECT_EQ(Recorder::Said(), "first");
    for (int i = 0; i < 10; ++i) Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "second");
    EXPECT_EQ(Seen(), "20:0 21:50 22:100 23:150");

    table->ScrollToCellAtIndex(90, 1, false, [] { Recorder::Say("third"); });
    // Row 90 disappears during the scroll, and whoever waits for it must still be told.
    count = 10;
    table->ReloadData();
    Frame(0.1);
    EXPECT_EQ(Recorder::Said(), "third") << "the cell that it was on its way to is no more";
}

class Name : public UIListItem<std::string> {
public:
    float closeness = 0;  // To the middle of the view.

private:
    void InitUI(UISceneObjectWrapper& go) override { object_ = go.GetSceneObject(); }
    void OnBindData(const std::string& data) override { object_->name = data; }
    void OnDistancePercentFromViewCenter(float percent) override { closeness = percent; }
    // The list doesn't own the object, which may be destroyed before the list is.
    Ref<SceneObject> object_;
};

TEST_F(ListsTest, AHorizontalListGoesToItsEntries) {
    UIList<Name, std::string> names(scene.Get(), "Viewport/Content/Cell", UIListLayout::Horizontal);
    names.SetDatas({"a", "b", "c", "d", "e", "f", "g", "h"});
    names.ScrollTo(3);
    Frame(0.1);
    const Rect found = scene->FindDeep("d")->Rectangle()->WorldArea();
    EXPECT_NEAR(found.x, scene->Rectangle()->WorldArea().x, 1e-3f);
    const float place = names.GetScrollPos();
    EXPECT_NEAR(place, names.GetItemPosition(3), 1e-3f);
    // The list shows d, e and f, so entry 4, the e, lies in the middle and gets the full value of
    // 1.
    EXPECT_NEAR(names.TryGetItem(4)->closeness, 1, 1e-3f) << "it is in the middle of three";
    names.SetScrollPos(0);
    Frame(0.1);
    EXPECT_EQ(names.GetScrollPos(), 0);
    // Without a frame in between: a position that was read can be set and read again at once.
    names.SetScrollPos(place);
    EXPECT_NEAR(names.GetScrollPos(), place, 1e-3f);
    names.Select(4);
    EXPECT_EQ(*names.GetSelectedData(), "e");
    // The list outlives its objects here, so selecting must do no harm and an entry is answered
    // with null.
    scene->Destroy();
    Frame();
    names.Select(3);
    EXPECT_EQ(names.TryGetItem(3), nullptr) << "the window may go first";
}

TEST_F(ListsTest, ALongGridOpensAtTheCellInUse) {
    SceneObject& content = *Scroll().content;
    // Stretched sideways but fixed to the upper edge, so that fitsHeight can set the height from
    // the rows.
    content.Rectangle()->SetAnchors({0, 1}, {1, 1});
    auto& grid = content.Add<Layout>();
    grid.kind = LayoutKind::Grid;
    grid.cell = {100, 50};
    grid.columns = 2;
    grid.fitsHeight = true;
    std::vector<SceneObject*> cells = {&Cell()};
    while (cells.size() < 15) cells.push_back(&Cell().Clone(&content));  // Eight rows, of which four fit.
    const auto seenAt = [&](int cell) {
        return scene->Rectangle()->WorldArea().Top() - cells[cell]->Rectangle()->WorldArea().Top();
    };
    // Cell 5 is in the third row, 100 units down, and can be brought to the very top.
    CommonUtils::ScrollVertically2Cell(Scroll(), *cells[5]);
    EXPECT_NEAR(seenAt(5), 0, 0.1f);
    // With a speed the list moves over several frames. Cell 14 is in the last row at 350, but 400
    // units of content in a view of 200 scroll by 200 at most, so it stays 150 below the top.
    CommonUtils::ScrollVertically2Cell(Scroll(), *cells[14], 30);
    for (int frame = 0; frame < 10; ++frame) Frame(0.02);
    EXPECT_GT(seenAt(14), 160);
    for (int frame = 0; frame < 20; ++frame) Frame(0.02);
    EXPECT_NEAR(seenAt(14), 150, 0.1f) << "the last row lies at the end";
}

TEST_F(ListsTest, APageIsToldOnceItIsThere) {
    Scroll().content->Rectangle()->SetSize({900, 200});
    auto& pages = scene->Add<UIPageable>();
    pages.DelegatePageChanged.Add([](int page) { Recorder::Say("page " + std::to_string(page)); });
    pages.Init(Scroll(), 3, 0);
    // The second pull catches the list while it still moves to the next page. It must neither add
    // another page nor tell one too early.
    for (const Vec2 way : {Vec2{-100, 0}, Vec2{-20, 0}}) {
        Pull(way);
        Touch::Release(0);
        Frame(0.02);
    }
    EXPECT_EQ(Recorder::Said(), "");
    EXPECT_TRUE(pages.Moving());
    // 1.2 seconds for the page to settle.
    for (int i = 0; i < 60; ++i) Frame(0.02);
    EXPECT_FALSE(pages.Moving());
    EXPECT_EQ(Recorder::Said(), "page 1");
    // Three pages of 300 in a view of 300 can scroll by 600, and page 1 lies at 300 of these.
    EXPECT_NEAR(Scroll().Normalized().x, 0.5f, 1e-3f);
}

TEST_F(ListsTest, AFewObjectsTakeTurns) {
    auto& turns = scene->Add<ReuseScrollView>();
    Cell().Add<ReuseItemBase>();
    turns.itemSize = 50;
    // First and last index and how many different ones there are; two objects with the same index
    // would lower the last number.
    const auto seen = [&] {
        std::set<int> indexes;
        for (const auto& item : Scroll().content->Children())
            if (item->IsActive()) indexes.insert(item->Get<ReuseItemBase>()->Index());
        return indexes.empty() ? ""
                               : fmt::format("{}-{} {}", *indexes.begin(), *indexes.rbegin(), indexes.size());
    };
    turns.Setup(100, Cell());
    EXPECT_EQ(seen(), "0-9 10");
    // 100 rows of 50 in a view of 200 scroll by 4800. Half of that is 2400, row 48, so rows 48 to
    // 57 are shown; at the end the ten objects stop at 90 to 99 and don't run past the last row.
    for (const auto& [place, shown] :
         std::map<float, std::string>{{0, "90-99 10"}, {0.5f, "48-57 10"}, {1, "0-9 10"}}) {
        Scroll().SetNormalized({0, place});
        Frame(0.1);
        EXPECT_EQ(seen(), shown);
    }
    // A second Setup has to put away the objects it no longer needs; a negative count works like
    // none.
    turns.Setup(3, Cell());
    EXPECT_EQ(seen(), "0-2 3");
    turns.Setup(-1, Cell());
    EXPECT_EQ(seen(), "");
}

TEST_F(ListsTest, WhatIsOutOfSightLendsItsThingToTheOthers) {
    // The pool is shared by all objects of this kind, so things from elsewhere would spoil the
    // counts.
    UIReuseable::ClearPool();
    constexpr Vec3 inside, outside{900, 0, 0};
    std::vector<SceneObject*> places;
    for (int i = 0; i < 3; ++i) {
        places.push_back(&SceneObject::Make("Place", scene.Get()));
        places.back()->SetPosition(i < 2 ? inside : outside);
        // An area of 200 by 200 around the place decides whether it is in sight; 900 units to the
        // side is well outside the view.
        places.back()->Add<UIReuseable>().Init(Cell(), {-100, -100, 200, 200}, {});
    }
    // How many things lie at each place.
    const auto things = [&] {
        Frame(0.1);
        return fmt::format("{} {} {}", places[0]->ChildCount(), places[1]->ChildCount(),
                           places[2]->ChildCount());
    };
    EXPECT_EQ(things(), "1 1 0");
    for (const int leaves : {0, 1}) places[leaves]->SetPosition(outside);
    // Called for its frame, in which the two places notice that they are out of sight. They keep
    // their things until another place needs one.
    things();
    places[0]->SetPosition(inside);
    EXPECT_EQ(things(), "1 1 0") << "one that comes back finds its own";
    // Takes the thing of place 1, which is still outside; place 0 is in sight and keeps its own.
    places[2]->SetPosition(inside);
    EXPECT_EQ(things(), "1 0 1");
    // Nothing is left to borrow, as the other two are in sight, so a third thing is made.
    places[1]->SetPosition(inside);
    EXPECT_EQ(things(), "1 1 1");
}

}  // namespace
