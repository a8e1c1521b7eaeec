#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/ui/Touch.h"

// Where the content ends it gives way a little and comes back, stops, or can be pushed on.
enum class ScrollEdge { Soft, Hard, None };
NAMES(ScrollEdge, Soft, Hard, None)

// A window onto something larger that a finger pushes around: lists, long texts, maps. Lifted in full swing,
// it rolls on for a while. It takes drags only, so that its cells can be tapped, and only where there is
// something to scroll to.
class ScrollView : public PointerListener {
public:
    // Unless they are named: the child "Viewport" or else its own object, and the viewport's child "Content".
    Ref<SceneObject> viewport, content;
    bool horizontal = false, vertical = true;
    ScrollEdge edge = ScrollEdge::Soft;
    bool rolls = true;
    // Rectangles that show on their parents' length which part can be seen. They may be left out.
    Ref<SceneObject> horizontalBar, verticalBar;
    FIELDS(ScrollView, viewport, content, horizontal, vertical, edge, rolls, horizontalBar, verticalBar)

    // Where the view stands: from 0 at the content's left to 1 at its right, and from 0 at its foot to 1 at
    // its top.
    Vec2 Normalized() const;
    void SetNormalized(Vec2 position);
    // Told once a frame when that has changed, whoever changed it.
    Signal<Vec2> moved;
    // Moves the content aside, and a finger that drags it goes on from there: for lists that grow at their
    // start.
    void Shift(Vec2 by);
    // Ends its rolling.
    void Stop() { speed_ = {}; }
    // The part of the content that can be seen and the whole of it, in units of the viewport.
    Rect View() const;
    Rect Content() const;

    void Created() override;
    void Shown() override { isNew_ = true; }
    void LateFrame() override;
    void Hidden() override;
    bool Listens() const override { return false; }
    bool WantsDrag() const override;
    void DragMayBegin(const PointerEvent& event) override;
    void DragBegan(const PointerEvent& event) override;
    void Dragged(const PointerEvent& event) override;
    void DragEnded(const PointerEvent& event) override;
    void Wheeled(const PointerEvent& event) override;

private:
    Vec2 WayBack() const;
    void Push(Vec2 by);
    void Roll(float seconds);
    void ShowBars();

    Vec2 speed_;  // In units a second.
    Vec2 dragStart_, contentStart_;
    Vec2 lastPlace_;
    Vec2 told_{-1, -1};
    int finger_ = -1;  // The one that drags it.
    bool isNew_ = true;
};
