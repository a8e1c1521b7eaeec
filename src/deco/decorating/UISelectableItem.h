#pragma once

#include "engine/draw/Sprite.h"
#include "util/UISceneObjectWrapper.h"

// One piece of furniture in the row to choose from.
class UISelectableItem : public UISceneObjectWrapper {
public:
    // A new piece shows itself with a little hop.
    UISelectableItem(SceneObject& slot, const SpriteName& icon, bool isNew, Callback<> tapped);

    void SetSelected(bool selected);
    // The sign of what the player hasn't looked at yet.
    void SetNew(bool isNew);

private:
    void Hop();
};
