/*
 * Shows a long list with few objects. Setup sizes the content for all entries and makes the
 * clones; from then on, each move of the scroll view finds the first visible entry and deals out
 * the entries from there by index modulo the number of objects. An object's name records the entry
 * it holds, so only objects whose entry has changed are placed and filled again. Created has to
 * run before Setup, as it fetches the scroll view.
 */
#include "ui/widgets/spare/ReuseScrollView.h"

#include <algorithm>

#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(ReuseScrollView);
REGISTER_COMPONENT(ReuseItemBase);

}  // namespace

void ReuseScrollView::Created() {
    scrollRect_ = &Owner().GetOrAdd<ScrollView>();
    scrollRect_->moved.Add(Bound(this, [this](Vec2) { OnScrollChange(); }));
}

void ReuseScrollView::Setup(int numberItem, SceneObject& newTemplate) {
    itemTemplate = &newTemplate;
    totalNumberItem = std::max(numberItem, 0);
    Setup();
}

void ReuseScrollView::Setup() {
    if (!itemTemplate) return DebugUtil::LogError("{0} has no item template", Owner().name);
    itemTemplate->SetActive(false);
    SceneObject* content = scrollRect_->content.Get();
    const Vec2 start{horizontalType == HorizontalType::LeftToRight ? 0.0f : 1.0f,
                     verticalType == VerticalType::TopToBottom ? 1.0f : 0.0f};
    // The first setup starts at the list's beginning, a later one keeps the place reached. It is
    // read before the content's size changes.
    const Vec2 place = loopItemList_.empty() ? start : scrollRect_->Normalized();
    Vec2 size = content->Rectangle()->Size();
    (type == ScrollType::Vertical ? size.y : size.x) = itemSize * float(totalNumberItem);
    content->Rectangle()->SetSize(size);
    scrollRect_->SetNormalized(place);

    // With fewer entries than before, the surplus objects are kept but hidden, ready for a longer
    // list.
    const int needed = std::min(itemGenerate, totalNumberItem);
    while (int(loopItemList_.size()) < needed) loopItemList_.push_back(&itemTemplate->Clone(content));
    for (int i = 0; i < int(loopItemList_.size()); ++i) {
        loopItemList_[i]->SetActive(i < needed);
        loopItemList_[i]->name.clear();  // So that it is filled anew.
    }
    OnScrollChange();
}

// The first entry that can be seen.
int ReuseScrollView::GetCurrentIndex() const {
    const Rect view = scrollRect_->View(), whole = scrollRect_->Content();
    const float passed =
        type == ScrollType::Vertical
            ? (verticalType == VerticalType::TopToBottom ? whole.Top() - view.Top() : view.y - whole.y)
            : (horizontalType == HorizontalType::LeftToRight ? view.x - whole.x
                                                             : whole.Right() - view.Right());
    // With entries of 68, a way of 150 gives 2: the third entry is cut by the edge but can still
    // be seen.
    return int(passed / itemSize);
}

// Each entry has its object, by its number; so an object changes only when it leaves at one end.
void ReuseScrollView::OnScrollChange() {
    const int count = std::min(int(loopItemList_.size()), totalNumberItem);
    if (count == 0) return;
    // With 10 objects for 100 entries, first is at most 90, so the objects stay in use at the end;
    // pulling the list beyond its start gives 0.
    const int first = std::clamp(GetCurrentIndex(), 0, totalNumberItem - count);
    // When first goes from 3 to 4 with 10 objects, entry 13 takes the object of entry 3, and the
    // others keep theirs.
    for (int index = first; index < first + count; ++index)
        if (SceneObject* item = loopItemList_[index % count].Get()) Reload(*item, index);
}

void ReuseScrollView::Reload(SceneObject& item, int index) {
    const std::string name = "item_" + std::to_string(index);
    if (item.name == name) return;
    item.name = name;
    // The item's own edge is subtracted below so that this edge, not the item's origin, meets the
    // entry's start: 136 along for entry 2 of size 68.
    const Rect content = scrollRect_->content->Rectangle()->Area(), own = item.Rectangle()->Area();
    const float along = itemSize * float(index);
    Vec3 at = item.LocalPosition();
    if (type == ScrollType::Vertical)
        at.y = verticalType == VerticalType::TopToBottom ? content.Top() - along - own.Top()
                                                         : content.y + along - own.y;
    else
        at.x = horizontalType == HorizontalType::LeftToRight ? content.x + along - own.x
                                                             : content.Right() - along - own.Right();
    item.SetLocalPosition(at);
    if (auto* shown = item.Get<ReuseItemBase>()) shown->Reload(*this, index);
}
