/*
 * Collects the graphics of the active objects on stage, sorts them from back to front and paints
 * those that a camera sees. The constructor walks the tree through Add, which hands order, alpha,
 * mask and canvas down to the children. Draw then goes through the sorted items, and Paint brings
 * the masks above a graphic into its own coordinates. The memory of the items passes from one list
 * to the next through `spare`.
 */
#include "engine/draw/DrawList.h"

#include <algorithm>
#include <typeinfo>
#include <unordered_map>
#include <utility>

#include "engine/draw/Camera.h"
#include "engine/draw/ClippedPainter.h"
#include "engine/draw/ScreenPainter.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"

namespace {

enum class Kind { Other, Graphic, Canvas, Group, Mask };

// Each class is examined once: a cast for every component on stage would cost more than the drawing.
Kind KindOf(Component& component) {
    static std::unordered_map<const std::type_info*, Kind> kinds;
    // A new class is entered as Other, and stays so if no cast fits. Where several fit, the last
    // one counts.
    const auto [entry, isNew] = kinds.try_emplace(&typeid(component), Kind::Other);
    if (!isNew) return entry->second;
    if (dynamic_cast<Graphic*>(&component)) entry->second = Kind::Graphic;
    if (dynamic_cast<Canvas*>(&component)) entry->second = Kind::Canvas;
    if (dynamic_cast<CanvasGroup*>(&component)) entry->second = Kind::Group;
    if (dynamic_cast<RectMask*>(&component)) entry->second = Kind::Mask;
    return entry->second;
}

bool IsBehind(const DrawList::Item& a, const DrawList::Item& b) {
    // A greater z lies further back and comes first. The place differs for each item, so equal
    // ones keep the order of the tree although the sort isn't stable.
    if (a.order != b.order) return a.order < b.order;
    return a.depth != b.depth ? a.depth > b.depth : a.place < b.place;
}

// One faulty graphic must not take the picture with it.
void PaintGuarded(Graphic& graphic, Painter& painter) {
    try {
        graphic.Paint(painter);
    } catch (...) {
        LogCaught("drawing");
    }
}

std::vector<Vec2> CornersOf(const SceneObject& object) {
    const Rect area = object.Rectangle() ? object.Rectangle()->Area() : Rect{};
    const Placement& place = object.ToWorld();
    std::vector<Vec2> corners;
    for (Vec2 corner : {Vec2{area.x, area.y}, Vec2{area.Right(), area.y}, Vec2{area.Right(), area.Top()},
                        Vec2{area.x, area.Top()}})
        corners.push_back(place.Apply(corner).XY());
    return corners;
}

// The memory of the last list. The next one needs as much, and to ask for it takes longer than to fill it.
std::vector<DrawList::Item> spare;

}  // namespace

DrawList::DrawList() : items_(std::move(spare)) {
    // The items of the last list are still in there, with pointers that may be stale. Clearing
    // them keeps the memory.
    items_.clear();
    for (const SceneObject* object : SceneObject::OnStage()) Add(*object, {});
    if (!std::ranges::is_sorted(items_, IsBehind)) std::ranges::sort(items_, IsBehind);
}

DrawList::~DrawList() { spare = std::move(items_); }

void DrawList::Add(const SceneObject& object, Branch branch) {
    // Leaves out the children too. The branch is a copy, so what is changed below reaches this
    // object's children but not its siblings.
    if (object.IsGone() || !object.IsActive()) return;
    const std::size_t first = items_.size();
    bool isMask = false;
    for (const auto& owned : object.Components()) {
        Component& component = *owned;
        if (component.IsGone() || !component.IsEnabled()) continue;
        switch (KindOf(component)) {
            case Kind::Graphic:
                items_.push_back({static_cast<Graphic*>(&component)});
                break;
            case Kind::Canvas: {
                const auto& canvas = static_cast<Canvas&>(component);
                // Must come before the canvas is set below, as the topmost one gives its order in
                // any case. Under a canvas of order 10, one of order 3 without `ownOrder` leaves
                // it at 10.
                if (canvas.ownOrder || !branch.canvas) branch.order = canvas.order;
                if (!branch.canvas) branch.canvas = &object;
                break;
            }
            case Kind::Group:
                branch.alpha *= static_cast<CanvasGroup&>(component).alpha;
                break;
            case Kind::Mask:
                isMask = true;
                break;
            case Kind::Other:
                break;
        }
    }
    // Filled in only now, because a canvas or group may come after the graphic among the
    // components and still counts for it. The children aren't added yet, so these items all belong
    // to this object.
    for (std::size_t i = first; i < items_.size(); ++i) {
        Item& item = items_[i];
        item = {item.graphic,
                object.layer,
                branch.order + item.graphic->order,
                object.ToWorld().at.z,
                branch.alpha,
                branch.mask,
                int(i),
                branch.canvas};
    }
    // Comes after the object's own items, so a mask cuts what lies below it in the tree but not
    // the graphics beside it. `outer` links it to the next mask above, and -1 ends the chain.
    if (isMask) {
        masks_.push_back({CornersOf(object), branch.mask});
        branch.mask = int(masks_.size()) - 1;
    }
    for (std::size_t i = 0; i < object.ChildCount(); ++i) Add(object.Child(i), branch);
}

void DrawList::Draw(const Camera& camera, Vec2 size, Drawing& drawing) const {
    ScreenPainter painter(drawing, camera.ToPicture(size), size);
    if (camera.background.a > 0) painter.Fill(camera.background);
    int layer = -1;
    bool isSeen = false;
    for (const Item& item : items_) {
        // The camera is asked again only when the layer changes from one item to the next.
        if (item.layer != layer) isSeen = camera.Sees(layer = item.layer);
        if (isSeen && item.alpha > 0) Paint(item, painter);
    }
}

void DrawList::Paint(const Item& item, ScreenPainter& painter) const {
    const Placement& place = item.graphic->Owner().ToWorld();
    painter.Enter(place, item.canvas ? &item.canvas->ToWorld() : nullptr, item.alpha);
    if (painter.PixelsPerUnit() <= 0) return;
    if (item.mask < 0) return PaintGuarded(*item.graphic, painter);

    std::vector<HalfPlane> kept;
    // Graphics paint in their own coordinates, so the corners go from the world into those. The
    // sides of all masks in the chain are joined, and only what lies within each of them remains:
    // two nested rectangles give eight half planes.
    for (int mask = item.mask; mask >= 0; mask = masks_[mask].outer) {
        std::vector<Vec2> corners;
        for (Vec2 corner : masks_[mask].corners) corners.push_back(place.ApplyInverse(corner).XY());
        for (const HalfPlane& side : ClippedPainter::Within(corners)) kept.push_back(side);
    }
    ClippedPainter clipped(painter, std::move(kept));
    PaintGuarded(*item.graphic, clipped);
}
