#include "ui/widgets/spare/UIReuseable.h"

#include <algorithm>
#include <vector>

#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(UIReuseable);

// Objects that are free. They stay where they were, and may go with that place.
std::vector<Ref<SceneObject>> pool;

}  // namespace

void UIReuseable::Init(const SceneObject& childTemplate, const Rect& availableRect,
                       Callback<SceneObject&> initChildCallback) {
    childTemplate_ = &childTemplate;
    availableRect_ = availableRect;
    initChildCallback_ = std::move(initChildCallback);
}

void UIReuseable::ClearPool() { pool.clear(); }

void UIReuseable::FixedStep() {
    const bool isInside = availableRect_.Contains(Owner().Position().XY());
    if (isInside && !child_) Fill();
    if (!isInside && child_) GiveBack();
}

void UIReuseable::Fill() {
    // The one that it had, unless somebody has taken it meanwhile: another would lie beside it.
    const auto own = std::ranges::find_if(
        pool, [this](const auto& object) { return object && object->Parent() == &Owner(); });
    if (own != pool.end()) std::swap(*own, pool.back());
    while (!pool.empty() && !child_) {
        child_ = pool.back();
        pool.pop_back();
    }
    if (child_)
        child_->SetParent(&Owner(), false);
    else if (childTemplate_)
        child_ = &childTemplate_->Clone(&Owner());
    if (!child_) return;
    child_->SetActive(true);
    if (UIRect* rect = child_->Rectangle(); rect && Owner().Rectangle())
        rect->SetShape({.sizeDelta = Owner().Rectangle()->Size()});
    child_->SetLocalPosition({});
    initChildCallback_(*child_);
}

void UIReuseable::GiveBack() {
    if (child_) pool.push_back(std::exchange(child_, {}));
}
