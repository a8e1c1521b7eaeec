#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/ui/Touch.h"

// Something to drag onto a target. Let go, it returns to its place; whoever listens knows whether it was over
// the target.
class MBDrag : public PointerListener {
public:
    Ref<SceneObject> target;
    FIELDS(MBDrag, target)
    Signal<> onDragBegin;
    Signal<bool> onDragEnd, onEnterExitTarget;

    bool WantsDrag() const override { return true; }
    void DragBegan(const PointerEvent&) override { onDragBegin(); }
    void Dragged(const PointerEvent& event) override;
    void DragEnded(const PointerEvent& event) override;

private:
    bool IsInTarget() const;
    bool isInTarget_ = false;
};
