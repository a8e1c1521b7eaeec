/*
 * Lays out panels and compares where their children come to stand, then checks how a canvas scales
 * to the window. Panel makes a child of a given size, the tests set up a Layout and let it work
 * with UpdateAll or Refresh, and PlaceOf reads the result. Rectangles are counted from the
 * parent's lower left corner, so a larger y lies higher.
 */
#include "engine/ui/Layout.h"

#include "support/Interface.h"

namespace {

// What a layout of 400 x 200 units makes of its children, as rectangles from its lower left corner.
class LayoutTest : public InterfaceTest {
protected:
    static SceneObject& Panel(SceneObject& parent, Vec2 size) {
        SceneObject& panel = SceneObject::Make("Panel", &parent);
        panel.Add<UIRect>().SetSize(size);
        return panel;
    }
    static Rect PlaceOf(const SceneObject& child) {
        // Area is counted from an object's own pivot and LocalPosition from the parent's, so the
        // two offsets lead from corner to corner.
        const Rect own = child.Rectangle()->Area(), parent = child.Parent()->Rectangle()->Area();
        const Vec2 at = child.LocalPosition().XY();
        const auto round = [](float value) { return std::round(value * 100) / 100; };
        return {round(at.x + own.x - parent.x), round(at.y + own.y - parent.y), round(own.width),
                round(own.height)};
    }
};

TEST_F(LayoutTest, ChildrenAreLinedUp) {
    // The first row is 100 + 10 + 50 = 160 wide and starts at (400 - 160) / 2 = 120; its spacing
    // of 99 is for the other direction and must not show.
    struct {
        const char* what;
        std::function<void(Layout&)> set;
        std::vector<Vec2> sizes;
        std::vector<Rect> places;
        Vec2 own;
    } const cases[] = {
        {"a row in the middle",
         [](Layout& layout) {
             layout.spacing = {10, 99};
         },
         {{100, 50}, {50, 100}},
         {{120, 75, 100, 50}, {230, 50, 50, 100}},
         {400, 200}},
        {"a row at the upper left, within margins",
         [](Layout& layout) {
             layout.align = TextAlign::Left;
             layout.place = TextPlace::Top;
             // Left, top, right, bottom: the first child starts at x = 1, and its upper edge is at
             // 148 + 50 = 200 - 2.
             layout.padding = {1, 2, 3, 4};
         },
         {{100, 50}, {50, 100}},
         {{1, 148, 100, 50}, {101, 98, 50, 100}},
         {400, 200}},
        {"a column that fits",
         [](Layout& layout) {
             layout.kind = LayoutKind::Column;
             layout.spacing = {99, 10};
             layout.padding = {1, 2, 3, 4};
             // Margins count: 1 + 100 + 3 = 104 wide and 2 + 50 + 10 + 100 + 4 = 166 high.
             layout.fitsWidth = layout.fitsHeight = true;
             layout.align = TextAlign::Right;
         },
         {{100, 50}, {50, 100}},
         {{1, 114, 100, 50}, {51, 4, 50, 100}},
         {104, 166}},
        {"a grid of as many columns as fit",
         [](Layout& layout) {
             layout.kind = LayoutKind::Grid;
             // Three cells and two gaps fill 3 * 120 + 2 * 20 = 400 exactly, so the fourth starts
             // a second row. The cell replaces the children's own size of 1 x 1.
             layout.cell = {120, 50};
             layout.spacing = {20, 10};
             layout.fitsHeight = true;
             layout.align = TextAlign::Left;
         },
         {{1, 1}, {1, 1}, {1, 1}, {1, 1}},
         {{0, 60, 120, 50}, {140, 60, 120, 50}, {280, 60, 120, 50}, {0, 0, 120, 50}},
         {400, 110}},
        {"nothing", [](Layout& layout) { layout.fitsWidth = layout.fitsHeight = true; }, {}, {}, {0, 0}},
    };
    for (const auto& test : cases) {
        SceneObject& panel = Panel(root, {400, 200});
        test.set(panel.Add<Layout>());
        std::vector<SceneObject*> children;
        for (const Vec2 size : test.sizes) children.push_back(&Panel(panel, size));
        Layout::UpdateAll();
        for (std::size_t i = 0; i < children.size(); ++i)
            EXPECT_EQ(PlaceOf(*children[i]), test.places[i]) << test.what << ", child " << i;
        EXPECT_EQ(panel.Rectangle()->Size(), test.own) << test.what;
        panel.Destroy();
    }
}

TEST_F(LayoutTest, HiddenOnesAndBackgroundsTakeNoRoom) {
    SceneObject& panel = Panel(root, {400, 200});
    auto& layout = panel.Add<Layout>();
    layout.fitsWidth = true;
    SceneObject& background = Panel(panel, {0, 0});
    // Stretched both ways it counts as a background: the panel is 100 + 70 = 170 wide, and the
    // background 20 more.
    background.Rectangle()->SetAnchors({0, 0}, {1, 1});
    background.Rectangle()->SetSizeDelta({20, 20});
    SceneObject& first = Panel(panel, {100, 50});
    SceneObject& second = Panel(panel, {70, 0});
    second.Rectangle()->SetAnchors({0, 0}, {0, 1});
    second.Rectangle()->SetSizeDelta({70, -20});
    Layout::UpdateAll();
    EXPECT_EQ(PlaceOf(background), (Rect{-10, -10, 190, 220}));
    EXPECT_EQ(PlaceOf(second), (Rect{100, 10, 70, 180})) << "stretched across the row only";
    first.SetActive(false);
    Layout::UpdateAll();
    EXPECT_EQ(panel.Rectangle()->Size(), (Vec2{70, 200}));
}

TEST_F(LayoutTest, InnerOnesGiveOuterOnesTheirSize) {
    SceneObject& outer = Panel(root, {10, 10});
    auto& column = outer.Add<Layout>();
    column.kind = LayoutKind::Column;
    column.fitsWidth = column.fitsHeight = true;
    SceneObject& inner = Panel(outer, {10, 10});
    auto& row = inner.Add<Layout>();
    row.fitsWidth = row.fitsHeight = true;
    SceneObject& text = Panel(inner, {10, 40});
    text.Add<Label>().text = "Hello";
    // The inner row has to be measured first, since the outer column takes its size from it. The
    // label sets the width, and the height stays 40.
    Layout::Refresh(outer);
    const float shortLength = outer.Rectangle()->Size().x;
    EXPECT_GT(shortLength, 40);
    EXPECT_EQ(outer.Rectangle()->Size(), (Vec2{text.Rectangle()->Size().x, 40}));
    text.Get<Label>()->text = "Hello, hello, hello";
    Layout::Refresh(outer);
    EXPECT_GT(outer.Rectangle()->Size().x, shortLength * 2);

    text.SetParent(&outer);
    // In a column it is the other way round: the width is kept, and the height of 10 gives way to
    // that of the wrapped lines.
    text.Rectangle()->SetSize({shortLength * 1.5f, 10});
    Layout::Refresh(outer);
    EXPECT_GT(text.Rectangle()->Size().y, 60) << "in a column it wraps";
}

TEST_F(LayoutTest, TheCanvasFitsItsReferenceIntoAnyWindow) {
    SceneObject& corner = Panel(root, {100, 50});
    corner.Rectangle()->SetAnchors({1, 1}, {1, 1});
    corner.Rectangle()->SetPivot({1, 1});
    // The smaller of the two ratios to 1000 x 500 is taken. A window of 600 x 200 gives min(0.6,
    // 0.4) = 0.4, so the canvas is 1500 x 500 units and the corner starts at 600 - 100 * 0.4 =
    // 560.
    struct {
        int width, height;
        Vec2 canvas, cornerOnScreen;
    } const cases[] = {
        {1000, 500, {1000, 500}, {900, 450}},
        {1000, 1000, {1000, 1000}, {900, 950}},
        {600, 200, {1500, 500}, {560, 180}},
    };
    for (const auto& test : cases) {
        Resize(test.width, test.height);
        root.Get<Canvas>()->LateFrame();
        EXPECT_NEAR(root.Rectangle()->Size().x, test.canvas.x, 0.01f);
        EXPECT_NEAR(root.Rectangle()->Size().y, test.canvas.y, 0.01f);
        const Vec2 seen = LocalToScreen(corner, {-100, -50});
        EXPECT_NEAR(seen.x, test.cornerOnScreen.x, 0.01f);
        EXPECT_NEAR(seen.y, test.cornerOnScreen.y, 0.01f);
        EXPECT_NEAR(ScreenToLocal(corner, seen).x, -100, 0.01f);
    }
}

}  // namespace
