#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(ScrollView);

constexpr float backTime = 0.1f;       // Seconds in which it comes back from beyond an edge.
constexpr float leftOfSpeed = 0.135f;  // After rolling for a second.
constexpr float slowest = 1;           // Units a second; slower is standing still.
constexpr float notchLength = 80;      // Units for each notch of the mouse wheel.

// How far beyond an edge the content gives way when it is pulled so far, in a view of this length.
float Stretched(float pulled, float length) {
    return (1 - 1 / (std::abs(pulled) * 0.55f / length + 1)) * length * (pulled < 0 ? -1.0f : 1.0f);
}

// How far content from `low` to `high` has to move until it fills the view again. When it is shorter, it
// belongs to the view's start: left, or at the top.
float WayBack(float low, float high, float viewLow, float viewHigh, bool startsHigh) {
    const bool isShort = high - low <= viewHigh - viewLow;
    if (isShort) return startsHigh ? viewHigh - high : viewLow - low;
    return low > viewLow ? viewLow - low : high < viewHigh ? viewHigh - high : 0;
}

float Share(float scrolled, float hidden, float atStart) {
    return hidden > 0.01f ? scrolled / hidden : atStart;
}

void ShowPart(SceneObject* bar, float from, float length, bool isUpright) {
    UIRect* rectangle = bar ? bar->Rectangle() : nullptr;
    if (!rectangle) return;
    bar->SetActive(length < 1);
    const float low = std::clamp(from, 0.0f, 1.0f), high = std::clamp(from + length, 0.0f, 1.0f);
    const Vec2 min = rectangle->AnchorMin(), max = rectangle->AnchorMax();
    if (isUpright)
        rectangle->SetAnchors({min.x, low}, {max.x, high});
    else
        rectangle->SetAnchors({low, min.y}, {high, max.y});
}

}  // namespace

void ScrollView::Created() {
    if (!viewport) viewport = Owner().Find("Viewport");
    if (!viewport) viewport = &Owner();
    if (!content) content = viewport->Find("Content");
    if (viewport->Rectangle()) viewport->GetOrAdd<RectMask>();
    // The gaps between the cells can be dragged as well.
    if (!Owner().Get<Graphic>()) Owner().Add<Image>().colour.a = 0;
}

Rect ScrollView::View() const {
    return viewport && viewport->Rectangle() ? viewport->Rectangle()->Area() : Rect();
}

Rect ScrollView::Content() const {
    if (!content || !content->Rectangle()) return {};
    const Rect area = content->Rectangle()->Area();
    const Vec3 at = content->LocalPosition(), scale = content->Scale();
    return {at.x + area.x * scale.x, at.y + area.y * scale.y, area.width * scale.x, area.height * scale.y};
}

Vec2 ScrollView::Normalized() const {
    const Rect view = View(), whole = Content();
    return {Share(view.x - whole.x, whole.width - view.width, 0),
            Share(view.y - whole.y, whole.height - view.height, 1)};
}

void ScrollView::SetNormalized(Vec2 position) {
    const Rect view = View(), whole = Content();
    // Shorter content has one place only: the start.
    const float hiddenWidth = std::max(whole.width - view.width, 0.0f),
                hiddenHeight = whole.height - view.height;
    const float y =
        hiddenHeight > 0 ? view.y - position.y * hiddenHeight - whole.y : view.Top() - whole.Top();
    Push({view.x - position.x * hiddenWidth - whole.x, y});
}

void ScrollView::Shift(Vec2 by) {
    content->SetLocalPosition(content->LocalPosition() + Vec3(by));
    contentStart_ += by;
    lastPlace_ += by;
}

bool ScrollView::WantsDrag() const {
    const Rect view = View(), whole = Content();
    return (horizontal && whole.width > view.width + 1) || (vertical && whole.height > view.height + 1);
}

// Moves the content, along the axes only that it scrolls.
void ScrollView::Push(Vec2 by) {
    if (!content || by == Vec2()) return;
    content->SetLocalPosition(content->LocalPosition() + Vec3(horizontal ? by.x : 0, vertical ? by.y : 0));
}

Vec2 ScrollView::WayBack() const {
    const Rect view = View(), whole = Content();
    return {::WayBack(whole.x, whole.Right(), view.x, view.Right(), false),
            ::WayBack(whole.y, whole.Top(), view.y, view.Top(), true)};
}

void ScrollView::DragMayBegin(const PointerEvent&) { Stop(); }

void ScrollView::DragBegan(const PointerEvent& event) {
    if (finger_ >= 0 || !content) return;
    finger_ = event.finger;
    dragStart_ = ScreenToLocal(*viewport, event.at);
    contentStart_ = content->LocalPosition().XY();
}

void ScrollView::Dragged(const PointerEvent& event) {
    if (event.finger != finger_ || !content) return;
    Push(contentStart_ + ScreenToLocal(*viewport, event.at) - dragStart_ - content->LocalPosition().XY());
    if (edge == ScrollEdge::None) return;
    Vec2 back = WayBack();
    if (edge == ScrollEdge::Soft) {
        const Rect view = View();
        back += {Stretched(-back.x, view.width), Stretched(-back.y, view.height)};
    }
    Push(back);
}

void ScrollView::DragEnded(const PointerEvent& event) {
    if (event.finger == finger_) finger_ = -1;
}

void ScrollView::Wheeled(const PointerEvent& event) {
    Stop();
    Vec2 notches = event.movedBy;
    // The usual wheel turns one way only; a list that lies on its side takes that too.
    if (!vertical && notches.x == 0) notches.x = -notches.y;
    Push(notches * -notchLength);
    if (edge != ScrollEdge::None) Push(WayBack());
}

void ScrollView::Hidden() {
    finger_ = -1;
    Stop();
    if (edge != ScrollEdge::None) Push(WayBack());
}

void ScrollView::LateFrame() {
    if (!content) return;
    const float seconds = Clock::AnimationTime(true);
    if (std::exchange(isNew_, false)) {
        // The first picture already shows the content in its place.
        Layout::Refresh(*content);
        if (edge != ScrollEdge::None) Push(WayBack());
    } else if (finger_ < 0) {
        Roll(seconds);
    } else if (seconds > 0) {
        const Vec2 now = (content->LocalPosition().XY() - lastPlace_) / seconds;
        speed_ = Mix(speed_, now, std::min(10 * seconds, 1.0f));
    }
    lastPlace_ = content->LocalPosition().XY();
    ShowBars();
    const Vec2 now = Normalized();
    if ((now - told_).Length() < 1e-5f) return;
    told_ = now;
    moved(now);
}

void ScrollView::Roll(float seconds) {
    const Vec2 back = edge == ScrollEdge::None ? Vec2() : WayBack();
    Vec2 by;
    for (float Vec2::*axis : {&Vec2::x, &Vec2::y}) {
        float& speed = speed_.*axis;
        if (std::abs(back.*axis) > 0.01f) {
            by.*axis =
                edge == ScrollEdge::Soft ? Approach(0, back.*axis, speed, backTime, seconds) : back.*axis;
            if (edge == ScrollEdge::Hard) speed = 0;
            continue;
        }
        speed *= rolls ? std::pow(leftOfSpeed, seconds) : 0;
        if (std::abs(speed) < slowest) speed = 0;
        by.*axis = speed * seconds;
    }
    Push(by);
}

void ScrollView::ShowBars() {
    const Rect view = View(), whole = Content();
    if (whole.width <= 0 || whole.height <= 0) return;
    ShowPart(horizontalBar.Get(), (view.x - whole.x) / whole.width, view.width / whole.width, false);
    ShowPart(verticalBar.Get(), (view.y - whole.y) / whole.height, view.height / whole.height, true);
}
