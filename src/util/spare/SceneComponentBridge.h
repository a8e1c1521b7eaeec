#pragma once

#include "engine/objects/Component.h"

// Stands in a template for a component that can only be chosen when the game runs, and makes way for it as
// soon as it comes on stage.
class SceneComponentBridge : public Component {
public:
    // Adds the real component to the object; none if there is nothing to add.
    virtual Component* AddTargetComponent() { return nullptr; }

    void Created() override;

private:
    bool inited_ = false;
};
