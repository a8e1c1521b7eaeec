#pragma once

#include "deco/decorating/BubbleFDG.h"
#include "engine/ui/UIRect.h"
#include "util/UISceneObjectWrapper.h"

// Something round that stays where it is, while the bubbles make room for it.
class UIBubbleIcon : public UISceneObjectWrapper, public IFDGNode {
public:
    UIBubbleIcon(int id, SceneObject& object) : UISceneObjectWrapper(&object), id_(id) {}

    float Size() const override { return _sceneObject_ ? _sceneObject_->Rectangle()->Size().y : 0; }
    int Id() const override { return id_; }
    bool IsPin() const override { return true; }
    Vec3 GetPosition(Space space) const override { return SceneObjectWrapper::GetPosition(space); }

private:
    const int id_;
};
