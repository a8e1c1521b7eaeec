#include <cmath>

#include "engine/objects/SceneObject.h"

namespace {

// Stays where another object is.
class PositionFollower : public Component {
public:
    Ref<SceneObject> reference;
    FIELDS(PositionFollower, reference)

    void Frame() override {
        if (reference) Owner().SetPosition(reference->Position());
    }
};
REGISTER_COMPONENT(PositionFollower);

// Makes room: it hides when another object comes close, or has gone.
class DistanceWatcher : public Component {
public:
    Ref<SceneObject> reference;
    FIELDS(DistanceWatcher, reference)

    void Frame() override {
        const float close = std::sqrt(2.0f);
        if (!reference || (reference->Position() - Owner().Position()).Length() < close)
            Owner().SetActive(false);
    }
};
REGISTER_COMPONENT(DistanceWatcher);

}  // namespace
