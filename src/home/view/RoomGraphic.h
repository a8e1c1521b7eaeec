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
    // Whether the player has the files of a room, by its resource.
    static bool IsHere(int resId);

private:
    Ref<SceneObject> root_;
};
