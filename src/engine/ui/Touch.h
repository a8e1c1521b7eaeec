#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

// A finger on the screen, or the pressed mouse.
struct Finger {
    enum class Phase { Down, Moved, Still, Up, Cancelled };

    int id = 0;
    Vec2 at;       // In pixels from the lower left corner.
    Vec2 movedBy;  // Since the last frame.
    Phase phase = Phase::Down;
};

// The fingers of this frame, without any knowledge of widgets. A finger that went down and up between two
// frames is down in one and up in the next.
namespace Touch {

const std::vector<Finger>& Fingers();
// The frontmost object at this point that catches touches: a graphic on a canvas, or a sprite on the stage
// that somebody listens to. It can be asked of some alone, as if the others weren't there.
SceneObject* ObjectAt(Vec2 screen, const std::function<bool(const SceneObject&)>& counts = {});
// Whether somebody there waits for a tap.
bool Answers(Vec2 screen);
// Whether a finger that comes down there now counts. The second half of a double click is meant for what the
// first one met: what has taken its place since, such as a price or the next tile, isn't touched by it.
bool Counts(Vec2 screen);
// Something has come up by itself. Whoever taps on means what lay there before: for half a second no finger
// that comes down counts, and no key that taps for him. What the player opens himself needs no such look.
void LetLook();
// Whether that half second is over.
bool HasLooked();
// The frontmost sprite with an outline on this layer at this point of the screen.
SceneObject* OutlineAt(Vec2 screen, int layer);
// A point where a finger reaches the object or what lies below it in the tree; none while it is covered,
// hidden or outside of the picture, or while a touch there wouldn't count.
std::optional<Vec2> PlaceOn(const SceneObject& object);
// What can be tapped now, the frontmost last: the objects that listen, each with a point where a finger
// reaches it.
struct Target {
    SceneObject* object;
    Vec2 at;
};
std::vector<Target> Targets();
// Whether a finger stands on an interface, so that the stage below should leave it alone.
bool IsOnCanvas(int finger);
// While false, no touch reaches any widget; fingers are still listed.
void SetWidgetsEnabled(bool enabled);
bool AreWidgetsEnabled();
// Something that isn't the game covers it. While that lives, fingers reach nothing else and aren't listed.
void GiveAllTo(SceneObject& cover);
// While false, only one finger counts at a time; others that come down meanwhile are overlooked.
void SetManyFingers(bool many);

// For the input system, steps files and tests: what happens to a finger, handled at the next frame's start.
void Press(int id, Vec2 screen);
void Move(int id, Vec2 screen);
void Release(int id);
void CancelAll();
// The mouse wheel was turned by so many notches, to the right and upwards, over this point.
void Wheel(Vec2 screen, Vec2 notches);
// Turns what has happened into this frame's fingers and tells the widgets. The frame loop calls it.
void Update();

}  // namespace Touch

// What a widget is told about one finger.
struct PointerEvent {
    int finger = 0;
    Vec2 at;  // In pixels from the lower left corner.
    Vec2 pressedAt;
    Vec2 movedBy;
    SceneObject* hit = nullptr;  // What the finger touches, or none; only for this call.
};

// A component that listens to fingers on its object and below. The nearest object upwards of what is touched
// that listens gets the event, so a window's root can listen for "tap anywhere", and its buttons still win.
// Several listeners on one object are all told.
class PointerListener : public Component {
public:
    virtual void PointerDown(const PointerEvent& event) {}
    // To the one who got the Down: where the finger is lifted, or when a drag takes it away.
    virtual void PointerUp(const PointerEvent& event) {}
    // Down and up on the same object, without a drag.
    virtual void PointerTapped(const PointerEvent& event) {}
    virtual void PointerEntered(const PointerEvent& event) {}  // Only pressed fingers enter anything.
    virtual void PointerLeft(const PointerEvent& event) {}
    // Drags go to the nearest listener upwards that wants them, after some ten pixels. Before, it is told
    // that a finger came down that may drag it, so that what still rolls can stop.
    virtual bool WantsDrag() const { return false; }
    virtual void DragMayBegin(const PointerEvent& event) {}
    virtual void DragBegan(const PointerEvent& event) {}
    virtual void Dragged(const PointerEvent& event) {}
    virtual void DragEnded(const PointerEvent& event) {}
    // The mouse wheel turns over those who want drags; `movedBy` counts its notches.
    virtual void Wheeled(const PointerEvent& event) {}
    // Whether it listens to anything but drags now; otherwise the next one upwards does.
    virtual bool Listens() const { return true; }
    // Whether a tap at this point of the screen would do anything.
    virtual bool Answers(Vec2 screen) const { return true; }
};
