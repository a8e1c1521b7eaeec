#include "util/spare/SceneComponentBridge.h"

#include "engine/objects/SceneObject.h"

// The first of an object's placeholders replaces them all. Meanwhile the object is hidden, so that the real
// components are shown together.
void SceneComponentBridge::Created() {
    if (inited_) return;
    SceneObject& object = Owner();
    const bool wasActive = object.IsActiveSelf();
    object.SetActive(false);
    for (std::size_t i = 0, count = object.Components().size(); i < count; ++i) {
        auto* bridge = dynamic_cast<SceneComponentBridge*>(object.Components()[i].get());
        if (!bridge || bridge->IsGone()) continue;
        if (Component* real = bridge->AddTargetComponent()) real->SetEnabled(bridge->IsEnabled());
        bridge->inited_ = true;
        object.Remove(*bridge);
    }
    object.SetActive(wasActive);
}
