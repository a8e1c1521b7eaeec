#pragma once

#include "engine/objects/Ref.h"

class SceneObject;

// A room on the stage: its background, and below the same root everything that stands in it. It takes all of
// that away at its end.
class RoomGraphic {
public:
    RoomGraphic(int roomId, int resId);
    ~RoomGraphic();
    SceneObject* transform() const { return root_.Get(); }

private:
    Ref<SceneObject> root_;
};
