/*
 * Shows a number from 0 to 1 through the anchors of a handle and a fill, and turns a finger's
 * place back into that number. Touches go through MoveTo to Set, which clamps, stores, shows and
 * then tells; Created shows without telling.
 */
#include "engine/ui/Slider.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(Slider);

// Changes the anchors along the slider's way alone; those across it stay as they were.
void SetAnchors(SceneObject* object, bool isUpright, float from, float to) {
    UIRect* rectangle = object ? object->Rectangle() : nullptr;
    if (!rectangle) return;
    Vec2 min = rectangle->AnchorMin(), max = rectangle->AnchorMax();
    (isUpright ? min.y : min.x) = from;
    (isUpright ? max.y : max.x) = to;
    rectangle->SetAnchors(min, max);
}

}  // namespace

void Slider::Created() { ShowValue(); }

void Slider::Set(float wanted) {
    wanted = std::clamp(wanted, 0.0f, 1.0f);
    if (wanted == value) return;
    value = wanted;
    ShowValue();
    changed(value);
}

void Slider::ShowValue() {
    SetAnchors(handle.Get(), isUpright, value, value);
    auto* image = fill ? fill->Get<Image>() : nullptr;
    if (image && image->kind == ImageKind::Filled)
        image->filled = value;
    else
        SetAnchors(fill.Get(), isUpright, 0, value);
}

void Slider::PointerDown(const PointerEvent& event) { MoveTo(event.at); }
void Slider::Dragged(const PointerEvent& event) { MoveTo(event.at); }

void Slider::MoveTo(Vec2 finger) {
    // The way that the handle can go is its parent's length.
    const SceneObject* way = handle ? handle->Parent() : &Owner();
    if (!way->Rectangle() || !IsUsable()) return;
    const Rect area = way->Rectangle()->Area();
    const Vec2 at = ScreenToLocal(*way, finger);
    // With an upright area from y 100 and 200 high, a finger at 150 gives 0.25. Beyond the ends,
    // Set clamps.
    Set(isUpright ? (at.y - area.y) / area.height : (at.x - area.x) / area.width);
}
