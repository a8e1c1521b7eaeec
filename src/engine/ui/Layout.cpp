/*
 * Gives children their places and sizes and, if asked, a rectangle the size of what it holds.
 * UpdateAll takes the layouts that Shown and Hidden keep in one shared list, Refresh those of a
 * tree; both hand them to Arrange, which goes from the inside out. For each layout, Items picks
 * the children, PlaceLine or PlaceGrid measures their places from the upper left corner, and Put
 * turns these into positions.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(Layout);

std::vector<Ref<Layout>>& Running() {
    static std::vector<Ref<Layout>> running;
    return running;
}

// Sums of fractions differ by a hair each time; that is no reason to move anything.
bool Differs(float a, float b) { return std::abs(a - b) > 1e-3f; }
bool Differs(Vec2 a, Vec2 b) { return Differs(a.x, b.x) || Differs(a.y, b.y); }

// The share of the spare room that lies before the children: none, half or all.
float ShareOf(TextAlign align) { return align == TextAlign::Left ? 0 : align == TextAlign::Right ? 1 : 0.5f; }
float ShareOf(TextPlace place) { return place == TextPlace::Top ? 0 : place == TextPlace::Bottom ? 1 : 0.5f; }

int DepthOf(const SceneObject& object) { return object.Parent() ? DepthOf(*object.Parent()) + 1 : 0; }

}  // namespace

// A child and its place: the distance of its upper left corner from that of the room within the padding.
struct Layout::Item {
    UIRect* rectangle;
    Vec2 size;
    Vec2 at;
    bool stretchesX, stretchesY;

    // Lays it there, measured from the upper left corner of all. False when it lay there already.
    bool Put(Vec2 start) const;
};

void Layout::Shown() { Running().push_back(this); }

void Layout::Hidden() {
    std::erase_if(Running(), [this](const auto& other) { return !other || other == this; });
}

void Layout::Refresh(const SceneObject& tree) { Arrange(tree.GetAll<Layout>()); }

void Layout::UpdateAll() {
    std::vector<Layout*> layouts;
    for (const auto& layout : Running())
        if (layout) layouts.push_back(layout.Get());
    Arrange(std::move(layouts));
}

void Layout::Arrange(std::vector<Layout*> layouts) {
    // Inner ones first, since outer ones need their sizes. An outer one that gives an inner one another size
    // makes a second round necessary.
    const auto depth = [](const Layout* layout) { return -DepthOf(layout->Owner()); };
    std::ranges::sort(layouts, {}, depth);
    bool hasChanged = true;
    // Three rounds at most, so that layouts which disagree cannot keep each other going for ever.
    for (int round = 0; round < 3 && hasChanged; ++round) {
        hasChanged = false;
        // Arrange stands first, or the rest would be skipped as soon as one had changed.
        for (Layout* layout : layouts) hasChanged = layout->Arrange() || hasChanged;
    }
}

bool Layout::Arrange() {
    UIRect* own = Owner().Rectangle();
    if (!own || !IsEnabled()) return false;
    std::vector<Item> items = Items();
    const Vec2 needed = kind == LayoutKind::Grid ? PlaceGrid(items) : PlaceLine(items);

    const Vec2 before = own->Size();
    const Vec2 around{padding.left + padding.right, padding.top + padding.bottom};
    const Vec2 after{fitsWidth ? needed.x + around.x : before.x, fitsHeight ? needed.y + around.y : before.y};
    bool hasChanged = Differs(before, after);
    if (hasChanged) own->SetSize(after);

    const Rect area = own->Area();
    // In a width of 400 with 20 of padding on either side, children that need 320 leave 40, and
    // centred ones start 20 further in. Negative when they need too much; then centred ones stick
    // out on both sides alike.
    const Vec2 spare = area.Size() - around - needed;
    const Vec2 start{area.x + padding.left + spare.x * ShareOf(align),
                     area.Top() - padding.top - spare.y * ShareOf(place)};
    for (const Item& item : items) hasChanged = item.Put(start) || hasChanged;
    return hasChanged;
}

bool Layout::Item::Put(Vec2 start) const {
    SceneObject& object = rectangle->Owner();
    const Vec2 pivot = rectangle->Pivot();
    const bool isResized = Differs(rectangle->Size(), size);
    if (isResized) rectangle->SetSize(size);
    const Vec3 now = object.LocalPosition();
    // A position is that of the pivot, and y points up: a child of 100 by 40 with its pivot in the
    // middle goes 50 to the right of its corner and 20 below it.
    const Vec2 place{stretchesX ? now.x : start.x + at.x + pivot.x * size.x,
                     stretchesY ? now.y : start.y - at.y - (1 - pivot.y) * size.y};
    if (!Differs(now.XY(), place)) return isResized;
    object.SetLocalPosition({place, now.z});
    return true;
}

std::vector<Layout::Item> Layout::Items() const {
    std::vector<Item> items;
    for (const auto& child : Owner().Children()) {
        if (!child->IsActiveSelf()) continue;
        // A grid's children get their size from it, so they needn't state one.
        if (kind == LayoutKind::Grid) child->GetOrAdd<UIRect>();
        UIRect* rectangle = child->Rectangle();
        if (!rectangle) continue;
        const Vec2 stretch = rectangle->AnchorMax() - rectangle->AnchorMin();
        Item item{rectangle, rectangle->Size(), {}, stretch.x != 0, stretch.y != 0};
        if ((item.stretchesX && kind != LayoutKind::Column) || (item.stretchesY && kind != LayoutKind::Row))
            continue;
        const auto* label = fitsTexts ? child->Get<Label>() : nullptr;
        if (label && kind == LayoutKind::Row) item.size.x = label->PreferredSize().x;
        // The height of a wrapping text depends on its width, so it is measured at the present
        // one.
        if (label && kind == LayoutKind::Column)
            item.size.y = label->PreferredSize(label->wraps ? item.size.x : 0).y;
        if (kind == LayoutKind::Grid) item.size = cell;
        items.push_back(item);
    }
    return items;
}

Vec2 Layout::PlaceLine(std::vector<Item>& items) const {
    const bool isRow = kind == LayoutKind::Row;
    const auto along = isRow ? &Vec2::x : &Vec2::y, across = isRow ? &Vec2::y : &Vec2::x;
    Vec2 needed;
    for (Item& item : items) {
        if (&item != &items.front()) needed.*along += spacing.*along;
        item.at.*along = needed.*along;
        needed.*along += item.size.*along;
        const bool stretches = isRow ? item.stretchesY : item.stretchesX;
        // A stretched child takes its size from this rectangle; counted here, it would keep a
        // fitting one from shrinking.
        if (!stretches) needed.*across = std::max(needed.*across, item.size.*across);
    }
    const float share = isRow ? ShareOf(place) : ShareOf(align);
    // Needs the largest child, so it is a pass of its own: in a row, 40 beside 100 in the middle
    // lies 30 down.
    for (Item& item : items) item.at.*across = (needed.*across - item.size.*across) * share;
    return needed;
}

int Layout::ColumnsNow() const {
    if (columns > 0) return columns;
    const UIRect* own = Owner().Rectangle();
    const float room = own ? own->Size().x - padding.left - padding.right : 0;
    // The last column has no gap behind it, hence one spacing more: room for 320, cells of 100 and
    // gaps of 10 give 330 / 110 = 3. The hair keeps rounding from losing a column.
    return std::max(int((room + spacing.x + 1e-3f) / (cell.x + spacing.x)), 1);
}

Vec2 Layout::PlaceGrid(std::vector<Item>& items) const {
    // No children would make `wide` 0, and the next lines divide by it.
    if (items.empty()) return {};
    const int wide = std::min(ColumnsNow(), int(items.size()));
    // Rounded up: 7 children, 3 side by side, make 3 rows.
    const int high = (int(items.size()) + wide - 1) / wide;
    const Vec2 step = cell + spacing;
    for (int i = 0; i < int(items.size()); ++i)
        items[i].at = {float(i % wide) * step.x, float(i / wide) * step.y};
    return Vec2{float(wide) * step.x, float(high) * step.y} - spacing;
}
