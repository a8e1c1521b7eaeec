/*
 * Moves the object with the finger and tells listeners when its position enters or leaves the
 * target's area. On release it goes back to its parent's origin.
 */
#include "ui/widgets/spare/MBDrag.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(MBDrag);

}  // namespace

void MBDrag::Dragged(const PointerEvent& event) {
    const Vec2 finger = ScreenToLocal(*Owner().Parent(), event.at);
    Owner().SetLocalPosition({finger, Owner().LocalPosition().z});
    if (IsInTarget() == isInTarget_) return;
    isInTarget_ = !isInTarget_;
    onEnterExitTarget(isInTarget_);
}

void MBDrag::DragEnded(const PointerEvent&) {
    // Asked before the object goes back, since the test uses its present position.
    const bool wasInTarget = IsInTarget();
    isInTarget_ = false;
    Owner().SetLocalPosition({});
    if (target) onDragEnd(wasInTarget);
}

bool MBDrag::IsInTarget() const {
    if (!target || !target->Rectangle()) return false;
    return target->Rectangle()->WorldArea().Contains(Owner().Position().XY());
}
