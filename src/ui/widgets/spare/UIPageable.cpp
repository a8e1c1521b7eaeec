/*
 * Moves a horizontal scroll view to whole pages. Init and the end of a drag both go through
 * GotoPage, which picks the goal; Frame then approaches it and, on arrival, tells listeners. A new
 * drag stops the approach.
 */
#include "ui/widgets/spare/UIPageable.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "engine/ui/ScrollView.h"

namespace {

REGISTER_COMPONENT(UIPageable);

constexpr float enough = 0.3f;   // This share of a page leads to the next one.
constexpr float seconds = 0.1f;  // From one page to the next.

}  // namespace

void UIPageable::Init(ScrollView& scrollRect, int cellCount, int initIndex) {
    scrollRect_ = &scrollRect;
    pages_ = cellCount;
    GotoPage(initIndex, true);
}

void UIPageable::GotoPage(int index, bool atOnce) {
    current_ = std::clamp(index, 0, std::max(pages_ - 1, 0));
    // Set for a jump at once, too, so that the next Frame finds the goal reached and can tell
    // listeners.
    moving_ = true;
    speed_ = 0;
    if (atOnce && scrollRect_) scrollRect_->SetNormalized({PlaceOf(current_), scrollRect_->Normalized().y});
}

void UIPageable::Frame() {
    if (!moving_ || !scrollRect_) return;
    const Vec2 now = scrollRect_->Normalized();
    float next = Approach(now.x, PlaceOf(current_), speed_, seconds, Clock::RealFrameTime());
    const bool isThere = std::abs(next - PlaceOf(current_)) < 0.001f;
    if (isThere) next = PlaceOf(current_);
    scrollRect_->SetNormalized({next, now.y});
    if (!isThere) return;
    moving_ = false;
    // told_ starts at 0, so arriving at page 0 first, or returning after a short drag, tells
    // nobody.
    if (std::exchange(told_, current_) != current_) DelegatePageChanged(current_);
}

void UIPageable::DragBegan(const PointerEvent&) {
    moving_ = false;
    if (scrollRect_) dragStart_ = scrollRect_->Normalized().x;
    OnBeginDragDelegate();
}

void UIPageable::DragEnded(const PointerEvent&) {
    OnEndDragDelegate();
    if (!scrollRect_) return;
    scrollRect_->Stop();
    const float dragged = scrollRect_->Normalized().x - dragStart_;
    // With 5 pages, a drag of 0.08 of the way gives 0.4 and turns the page; 0.05 gives 0.25 and
    // goes back.
    const bool isEnough = std::abs(dragged) * float(pages_) >= enough;
    GotoPage(current_ + (!isEnough ? 0 : dragged >= 0 ? 1 : -1));
}
