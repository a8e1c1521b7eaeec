/*
 * Dresses one slot object of the row as a piece to tap. The constructor binds the tap, sets the
 * picture, clears both marks and shows the slot; the owner then sets the marks.
 */
#include "deco/decorating/UISelectableItem.h"

#include "core/audio/AudioManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "util/CommonUtils.h"

UISelectableItem::UISelectableItem(SceneObject& slot, const SpriteName& icon, bool isNew, Callback<> tapped)
    : UISceneObjectWrapper(&slot) {
    BindButton(std::move(tapped));
    if (auto* image = GetItem<Image>("UIIconMask/IconTesture")) image->sprite = icon;
    SetSelected(false);
    SetNew(false);
    SetActive(true);
    // The hop follows 0.3 seconds after the slot is shown and goes by isNew alone; SetNew turns
    // only the tag on and off.
    if (isNew) TimeScheduler::Schedule(0.3f, Bound(this, &UISelectableItem::Hop));
}

void UISelectableItem::Hop() {
    if (auto* animator = GetItem<Animator>()) animator->Play("FurnitureItem_unlock_animate");
    PlaySound("sfx_unlock_decorate");
}

void UISelectableItem::SetSelected(bool selected) {
    CommonUtils::SetVisible(GetItem("SelectedBase"), selected);
    CommonUtils::SetVisible(GetItem("NormalBase"), !selected);
    CommonUtils::SetVisible(GetItem("NoBadge/SelectedIndicator"), selected);
}

void UISelectableItem::SetNew(bool isNew) { CommonUtils::SetVisible(GetItem("UINewTag"), isNew); }
