/*
 * Queues what happens to fingers and the wheel, and once a frame turns it into a list of fingers
 * and calls to the widgets below them. Update applies the queue first, then gives a finger that
 * has come down a Hold, which remembers whom it pressed and who may drag it until it is gone; the
 * wheel comes last. Hit tests go through the visible graphics from front to back, then climb from
 * the one that was hit to the nearest object that listens. The cover, the last press and the last
 * surprise are shared state that decides which touches count.
 */
#include "engine/ui/Touch.h"

#include <algorithm>
#include <ranges>

#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"

namespace {

// A finger is broad and never quite still: it may stray by so many pixels before that means anything.
float Slack() { return 10 * std::max(Screen::Size().y / 768, 1.0f); }

struct Happening {
    enum class Kind { Press, Move, Release, Cancel };
    Kind kind;
    int finger = 0;
    Vec2 at;
};

using Listeners = std::vector<Ref<PointerListener>>;
using Notice = void (PointerListener::*)(const PointerEvent&);

// What one finger does to the widgets, from coming down to being lifted.
struct Hold {
    int finger = 0;
    Vec2 pressedAt;
    Ref<SceneObject> pressed, over;  // The listening objects where it came down and where it is now.
    Listeners held;                  // Who was told that it came down.
    Listeners draggers;              // Who gets the drag that may come of it.
    bool isDragging = false;
    bool isLost = false;  // Cancelled, or come down in vain: the finger means nothing until it is lifted.
    bool isOnCanvas = false;
};

std::vector<Happening> happenings;
std::vector<std::pair<Vec2, Vec2>> wheelTurns;  // Where, and by how much.
std::vector<Finger> fingers;
std::vector<Hold> holds;
bool widgetsEnabled = true;
bool manyFingers = true;
Ref<SceneObject> cover;

// When something has changed before the player. To see it takes him a while, and a few frames, however long
// they are.
struct Change {
    // These starting values make a change that hasn't happened count as seen even at time 0 in
    // frame 0: 1 second and 10 frames have then passed, more than is asked for.
    double time = -1;
    long frame = -10;

    static Change Now() { return {Clock::RealTime(), long(Clock::FrameCount())}; }
    bool IsSeen(double after) const {
        // At 60 frames a second, 0.3 seconds are 18 frames and the time decides; at 10 frames a
        // second they are only 3, and the fourth frame is waited for.
        return Clock::RealTime() - time >= after && long(Clock::FrameCount()) - frame >= 4;
    }
};

// The last press that counted, and who listened there. Whoever clicks twice hasn't seen yet what the first
// one has done.
constexpr double doubleClick = 0.3;
struct {
    Change change;
    Vec2 at;
    Ref<SceneObject> met;
} lastPress;

// The last thing that came up by itself.
constexpr double firstLook = 0.5;
Change surprise;

bool IsDown(const Finger& finger) {
    return finger.phase != Finger::Phase::Up && finger.phase != Finger::Phase::Cancelled;
}

// ---- The plain list of fingers ----

// False when this has to wait for the next frame: nobody should miss that a finger was down.
bool Apply(const Happening& what) {
    const auto finger = std::ranges::find(fingers, what.finger, &Finger::id);
    const bool isKnown = finger != fingers.end();
    switch (what.kind) {
        case Happening::Kind::Press:
            // A second press of a finger that is down is dropped. One that was lifted in this same
            // frame has to be listed as Up first, so its new press waits.
            if (isKnown) return IsDown(*finger);
            // A press that is turned down here isn't listed, so the moves and the release that
            // follow find no finger and do nothing.
            if (Touch::Counts(what.at) && (manyFingers || std::ranges::none_of(fingers, IsDown)))
                fingers.push_back({.id = what.finger, .at = what.at});
            return true;
        case Happening::Kind::Move:
            if (!isKnown || !IsDown(*finger) || finger->at == what.at) return true;
            // Several moves in one frame add up here, while the phase stays Down for a finger that
            // has just come down.
            finger->movedBy += what.at - finger->at;
            finger->at = what.at;
            if (finger->phase == Finger::Phase::Still) finger->phase = Finger::Phase::Moved;
            return true;
        case Happening::Kind::Release:
            if (isKnown && finger->phase == Finger::Phase::Down) return false;
            if (isKnown) finger->phase = Finger::Phase::Up;
            return true;
        case Happening::Kind::Cancel:
            // Nobody has heard yet of those that have just come down.
            std::erase_if(fingers, [](const Finger& each) { return each.phase == Finger::Phase::Down; });
            // The others stay listed for this frame, so that TellWidgets can end their holds.
            for (Finger& each : fingers) each.phase = Finger::Phase::Cancelled;
            return true;
    }
    return true;
}

void UpdateFingers() {
    // Fingers that ended in the last frame go before the queue is read, which frees their ids for
    // new presses.
    std::erase_if(fingers, [](const Finger& finger) { return !IsDown(finger); });
    for (Finger& finger : fingers) finger.phase = Finger::Phase::Still, finger.movedBy = {};
    std::vector<Happening> later;
    for (const Happening& what : std::exchange(happenings, {})) {
        // Once something of a finger waits, what follows for it waits too, or the order would be
        // lost. Press, release and press in one frame become Down in the first, Up in the second
        // and, if it counts, Down again in the third.
        const bool waits = std::ranges::find(later, what.finger, &Happening::finger) != later.end();
        if (what.kind == Happening::Kind::Cancel) later.clear();
        if (waits || !Apply(what)) later.push_back(what);
    }
    happenings.insert(happenings.begin(), later.begin(), later.end());
}

// ---- What lies under a finger ----

// Whether masks and groups above it let a finger through to this object.
bool IsReachable(const SceneObject& object, Vec3 world) {
    // The climb starts at the object itself, so its own group and mask have a say as well.
    for (const SceneObject* each = &object; each; each = each->Parent()) {
        const auto* group = each->Get<CanvasGroup>();
        if (group && group->IsEnabled() && !group->catchesTouch) return false;
        const auto* mask = each->Get<RectMask>();
        if (!mask || !mask->IsEnabled() || !each->Rectangle()) continue;
        // The point is brought into the mask's own coordinates, so this also holds for a mask that
        // is turned or scaled.
        if (!each->Rectangle()->Area().Contains(each->ToWorld().ApplyInverse(world).XY())) return false;
    }
    return true;
}

bool Covers(const Graphic& graphic, const Camera& camera, Vec2 screen) {
    const SceneObject& object = graphic.Owner();
    // A point on the screen has no depth of its own, so it is taken at the object's. The masks are
    // then asked about the same point in the world.
    const Vec3 world = camera.ToWorld(screen, object.Position().z);
    return graphic.Covers(object.ToWorld().ApplyInverse(world).XY()) && IsReachable(object, world);
}

// Everything that can be touched, from the front to the back. Whoever asks about many points looks once.
using Seen = Camera::Seen;
std::vector<Seen> Look() {
    std::vector<Seen> seen = Camera::Visible();
    // While the cover lives, whatever isn't below it is left out here, and so out of all hit tests
    // that use this list.
    if (cover) std::erase_if(seen, [](const Seen& what) { return !what.graphic->Owner().IsBelow(*cover); });
    std::ranges::reverse(seen);
    return seen;
}

// The frontmost graphic at this point that passes the test.
template <class Test>
SceneObject* Frontmost(const std::vector<Seen>& seen, Vec2 screen, Test test) {
    for (const auto& [camera, graphic] : seen)
        if (test(*graphic) && Covers(*graphic, *camera, screen)) return &graphic->Owner();
    return nullptr;
}

Listeners ListenersOn(const SceneObject& object,
                      bool (PointerListener::*wants)() const = &PointerListener::Listens) {
    Listeners found;
    for (const auto& component : object.Components()) {
        auto* listener = dynamic_cast<PointerListener*>(component.get());
        // They are kept as references that can be checked later, since a listener may vanish while
        // others are being told.
        if (listener && listener->IsRunning() && (listener->*wants)()) found.push_back(listener);
    }
    return found;
}

SceneObject* ListeningFrom(SceneObject* object) {
    while (object && ListenersOn(*object).empty()) object = object->Parent();
    return object;
}

// The object that listens where a finger is. A button that sinks below a finger on its upper edge keeps it.
SceneObject* ListeningAt(const Hold& hold, SceneObject* hit, Vec2 at) {
    SceneObject* listening = ListeningFrom(hit);
    // Only a finger that is still over what it pressed gets the second look; once it has left, it
    // has to hit the object properly to come back.
    if (!hold.over || hold.over != hold.pressed || hold.over == listening) return listening;
    // Heights count from the bottom, so less is lower. On a screen 1536 pixels high the slack is
    // 20: a finger at 500 is tried again at 480.
    SceneObject* lower = ListeningFrom(Touch::ObjectAt({at.x, at.y - Slack()}));
    return hold.over == lower ? lower : listening;
}

// The listeners on the nearest object upwards that wants to be dragged.
Listeners DraggersFrom(const SceneObject* object) {
    // This climb is apart from the one for taps, so a button can take the tap while a list above
    // it takes the drag.
    for (; object; object = object->Parent()) {
        Listeners found = ListenersOn(*object, &PointerListener::WantsDrag);
        if (!found.empty()) return found;
    }
    return {};
}

SceneObject* ObjectAmong(const std::vector<Seen>& seen, Vec2 screen,
                         const std::function<bool(const SceneObject&)>& counts = {}) {
    return Frontmost(seen, screen, [&](const Graphic& graphic) {
        SceneObject& object = graphic.Owner();
        // A graphic on a canvas stops the finger even if nobody listens. One elsewhere lets it
        // through to what lies behind, unless somebody at or above it listens or wants drags.
        return graphic.catchesTouch && (!counts || counts(object)) &&
               (Canvas::TopOf(object) || ListeningFrom(&object) || !DraggersFrom(&object).empty());
    });
}

// The middle of the graphic, or else a point near one of its corners, where what a finger would touch passes
// the test.
template <class Test>
std::optional<Vec2> PlaceOn(const Seen& what, const std::vector<Seen>& seen, Test isMeant) {
    const Rect area = what.graphic->Bounds();
    const Vec2 size = Screen::Size();
    // These are shares of the size, counted from the middle: on a graphic of 100 by 50 the corner
    // points lie 40 and 20 away from it, which is 10 and 5 inside the edges.
    for (const Vec2 part : {Vec2{0, 0}, {-0.4f, -0.4f}, {0.4f, -0.4f}, {-0.4f, 0.4f}, {0.4f, 0.4f}}) {
        const Vec2 point = area.Center() + Vec2{part.x * area.Size().x, part.y * area.Size().y};
        const Vec2 at = what.camera->ToScreen(what.graphic->Owner().ToWorld().Apply(point));
        if (!Rect{0, 0, size.x, size.y}.Contains(at)) continue;
        SceneObject* touched = ObjectAmong(seen, at);
        if (touched && isMeant(*touched) && Touch::Counts(at)) return at;
    }
    return {};
}

// ---- Telling the widgets ----

void Tell(const Ref<PointerListener>& listener, Notice notice, const PointerEvent& event) {
    // Checked right before the call, because those told earlier may have destroyed or stopped this
    // one.
    if (!listener || !listener->IsRunning()) return;
    // What one listener throws is logged here, so that the rest are still told and the frame goes
    // on.
    try {
        (listener.Get()->*notice)(event);
    } catch (...) {
        LogCaught("a touch");
    }
}

void Tell(const Listeners& listeners, Notice notice, const PointerEvent& event) {
    for (const auto& listener : listeners) Tell(listener, notice, event);
}

void TellWheel() {
    // The list is emptied first, so turns that are added by a listener wait for the next frame.
    // Where widgets are off there is no hit and nobody to tell, and the turn is lost.
    for (const auto& [at, notches] : std::exchange(wheelTurns, {})) {
        SceneObject* hit = Touch::AreWidgetsEnabled() ? Touch::ObjectAt(at) : nullptr;
        Tell(DraggersFrom(hit), &PointerListener::Wheeled, {.at = at, .movedBy = notches, .hit = hit});
    }
}

void MoveOver(Hold& hold, SceneObject* listening, const PointerEvent& event) {
    if (hold.over == listening) return;
    if (hold.over) Tell(ListenersOn(*hold.over), &PointerListener::PointerLeft, event);
    hold.over = listening;
    if (listening) Tell(ListenersOn(*listening), &PointerListener::PointerEntered, event);
}

void Release(Hold& hold, const PointerEvent& event) {
    // Emptying the list while telling it makes sure that a drag and the later lifting don't both
    // send an Up for the same Down.
    Tell(std::exchange(hold.held, {}), &PointerListener::PointerUp, event);
}

void Drag(Hold& hold, const PointerEvent& event) {
    if (!hold.isDragging) {
        // The way is measured from where the finger came down, not from the last frame, so a slow
        // drag gets there too: with a slack of 10, steps of 4 pixels begin it at the third.
        if (hold.draggers.empty() || (event.at - event.pressedAt).Length() < Slack()) return;
        hold.isDragging = true;
        // Whoever was pressed gets its Up before the drag begins, and no tap will follow.
        Release(hold, event);
        Tell(hold.draggers, &PointerListener::DragBegan, event);
    }
    // This also runs in the frame in which the drag begins, but with that frame's movement alone;
    // what the finger strayed before isn't in it.
    if (event.movedBy != Vec2()) Tell(hold.draggers, &PointerListener::Dragged, event);
}

void ComeDown(Hold& hold, SceneObject* listening, const PointerEvent& event) {
    // Noted before anyone is told, and also when nobody listens there, since Counts compares the
    // next press with it.
    lastPress = {Change::Now(), event.at, listening};
    hold.pressed = listening;
    // Looked up from what was hit rather than from the listener, as the two may be different
    // objects.
    hold.draggers = DraggersFrom(event.hit);
    if (listening) hold.held = ListenersOn(*listening);
    MoveOver(hold, listening, event);
    Tell(hold.draggers, &PointerListener::DragMayBegin, event);
    Tell(Listeners(hold.held), &PointerListener::PointerDown, event);
}

void Lift(Hold& hold, bool isTap, const PointerEvent& event) {
    // Release empties the hold's list, but the tap that comes after the Up still needs it.
    const Listeners held = hold.held;
    Release(hold, event);
    if (isTap) Tell(held, &PointerListener::PointerTapped, event);
    if (std::exchange(hold.isDragging, false)) Tell(hold.draggers, &PointerListener::DragEnded, event);
    MoveOver(hold, nullptr, event);
    hold.pressed = nullptr;
    // Nothing is left in the hold now, so for a lost finger that stays down, Lift can run again in
    // each frame without telling anybody anything twice.
    hold.draggers.clear();
}

void TellWidgets(Hold& hold, const Finger& finger) {
    SceneObject* hit = Touch::ObjectAt(finger.at);
    const PointerEvent event{finger.id, finger.at, hold.pressedAt, finger.movedBy, hit};
    hold.isOnCanvas = hit && Canvas::TopOf(*hit);
    // Once lost, it stays lost: widgets that are enabled again under a resting finger don't get it
    // back.
    hold.isLost = hold.isLost || finger.phase == Finger::Phase::Cancelled || !Touch::AreWidgetsEnabled();
    if (hold.isLost) return Lift(hold, false, event);

    // Held as a reference, because the calls below may destroy the object before it is compared
    // for the tap.
    const Ref<SceneObject> listening = ListeningAt(hold, hit, finger.at);
    if (finger.phase == Finger::Phase::Down) return ComeDown(hold, listening.Get(), event);
    MoveOver(hold, listening.Get(), event);
    Drag(hold, event);
    // Drag has run already, so a finger that jumps beyond the slack in its last frame ends a drag
    // instead of tapping. Where nobody wants drags, it may stray any distance and still tap, if it
    // is lifted over the object that it pressed.
    if (finger.phase == Finger::Phase::Up)
        Lift(hold, !hold.isDragging && listening && hold.pressed == listening, event);
}

}  // namespace

namespace Touch {

const std::vector<Finger>& Fingers() {
    static const std::vector<Finger> none;
    return cover ? none : fingers;
}

SceneObject* ObjectAt(Vec2 screen, const std::function<bool(const SceneObject&)>& counts) {
    return ObjectAmong(Look(), screen, counts);
}

bool Answers(Vec2 screen) {
    SceneObject* listening = AreWidgetsEnabled() ? ListeningFrom(ObjectAt(screen)) : nullptr;
    return listening && std::ranges::any_of(ListenersOn(*listening),
                                            [&](const auto& listener) { return listener->Answers(screen); });
}

bool Counts(Vec2 screen) {
    if (!HasLooked()) return false;
    // From here on only a quick second press at nearly the same place is in question. If a window
    // has opened there 0.2 seconds after the first, the listener is another one and the press is
    // dropped.
    if (lastPress.change.IsSeen(doubleClick)) return true;
    if ((screen - lastPress.at).Length() >= Slack()) return true;
    return lastPress.met == ListeningFrom(ObjectAt(screen));
}

void LetLook() { surprise = Change::Now(); }
bool HasLooked() { return surprise.IsSeen(firstLook); }

std::optional<Vec2> PlaceOn(const SceneObject& object) {
    if (!AreWidgetsEnabled()) return {};
    const std::vector<Seen> seen = Look();
    // The list runs from front to back, so this goes from the back, and the first graphic with a
    // free point wins.
    for (const Seen& what : seen | std::views::reverse) {
        if (!what.graphic->Owner().IsBelow(object)) continue;
        if (const auto at =
                ::PlaceOn(what, seen, [&](const SceneObject& touched) { return touched.IsBelow(object); }))
            return at;
    }
    return {};
}

std::vector<Target> Targets() {
    std::vector<Target> targets;
    if (!AreWidgetsEnabled()) return targets;
    const std::vector<Seen> seen = Look();
    for (const Seen& what : seen | std::views::reverse) {
        SceneObject* listening = what.graphic->catchesTouch ? ListeningFrom(&what.graphic->Owner()) : nullptr;
        // An object with several graphics is listed once. If no point was found on one of them,
        // the next one gets its try.
        if (!listening || std::ranges::find(targets, listening, &Target::object) != targets.end()) continue;
        if (const auto at = ::PlaceOn(
                what, seen, [&](SceneObject& touched) { return ListeningFrom(&touched) == listening; }))
            targets.push_back({listening, *at});
    }
    return targets;
}

SceneObject* OutlineAt(Vec2 screen, int layer) {
    // Whether the sprite catches touches isn't asked here, but masks and groups above it still
    // count.
    return Frontmost(Look(), screen, [layer](const Graphic& graphic) {
        const auto* sprite = dynamic_cast<const SpriteRenderer*>(&graphic);
        return sprite && !sprite->outline.empty() && sprite->Owner().layer == layer;
    });
}

bool IsOnCanvas(int finger) {
    const auto hold = std::ranges::find(holds, finger, &Hold::finger);
    return hold != holds.end() && hold->isOnCanvas;
}

void SetWidgetsEnabled(bool enabled) { widgetsEnabled = enabled; }
// A living cover has the last word, so that its own widgets work even while those of the game are
// switched off.
bool AreWidgetsEnabled() { return widgetsEnabled || cover; }
void GiveAllTo(SceneObject& object) { cover = &object; }
void SetManyFingers(bool many) { manyFingers = many; }

// These calls only queue, in the order in which they come; fingers and widgets change in Update.
void Press(int id, Vec2 screen) { happenings.push_back({Happening::Kind::Press, id, screen}); }
void Move(int id, Vec2 screen) { happenings.push_back({Happening::Kind::Move, id, screen}); }
void Release(int id) { happenings.push_back({Happening::Kind::Release, id}); }
void Wheel(Vec2 screen, Vec2 notches) { wheelTurns.emplace_back(screen, notches); }
void CancelAll() { happenings.push_back({Happening::Kind::Cancel}); }

void Update() {
    UpdateFingers();
    std::erase_if(holds, [](const Hold& hold) {
        const auto finger = std::ranges::find(fingers, hold.finger, &Finger::id);
        // An id can be used again in the very frame in which its old finger leaves the list. The
        // old hold has to go then, or the search below would find it instead of the new one.
        return finger == fingers.end() || finger->phase == Finger::Phase::Down;
    });
    for (const Finger& finger : std::vector(fingers)) {
        if (finger.phase == Finger::Phase::Down)
            holds.push_back({.finger = finger.id, .pressedAt = finger.at});
        // This finds one for every finger: each is listed as Down at first, gets its hold in that
        // frame and keeps it while it is listed.
        TellWidgets(*std::ranges::find(holds, finger.id, &Hold::finger), finger);
    }
    TellWheel();
}

}  // namespace Touch
