#include "deco/inventory/PageSlide.h"

#include <algorithm>
#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"
#include "engine/ui/UIRect.h"

// How far apart the pages lie, and where the one that is seen has its place.
static constexpr float IntervalLen = 1600, CenterPos = -1600;
static constexpr float SlideTime = 0.2f;

// On a very wide screen the others would still be seen beside it.
static float Distance(const SceneObject& page) {
    const UIRect* room = page.Parent() ? page.Parent()->Rectangle() : nullptr;
    return std::max(IntervalLen, room ? room->Size().x : 0);
}

void PageSlide::Show(int page) {
    const int last = std::exchange(seen_, page);
    for (int i = 0; i < int(pages_.size()); ++i) {
        SceneObject* item = pages_[i].Get();
        auto* place = item ? item->Get<UIRect>() : nullptr;
        if (!place) continue;
        const float way = page > last ? Distance(*item) : -Distance(*item);
        Tween::KillTarget(*item, true);
        if (i == last) {
            Tween::AnchoredX(*item, CenterPos - way, SlideTime);
        } else if (i != page) {
            place->SetAnchored({CenterPos - way, 0});
        } else if (last < 0) {
            place->SetAnchored({CenterPos, 0});
        } else {
            place->SetAnchored({CenterPos + way, 0});
            Tween::AnchoredX(*item, CenterPos, SlideTime);
        }
    }
}
