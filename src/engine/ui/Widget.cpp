/*
 * Decides whether a widget can be used: its own switch comes first, then the enabled CanvasGroups
 * from its own object upwards, where one refusal is enough.
 */
#include "engine/ui/Widget.h"

#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"

bool Widget::IsUsable() const {
    if (!interactable) return false;
    for (const SceneObject* each = &Owner(); each; each = each->Parent())
        if (const auto* group = each->Get<CanvasGroup>(); group && group->IsEnabled() && !group->interactable)
            return false;
    return true;
}
