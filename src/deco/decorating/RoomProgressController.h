#pragma once

#include <vector>

#include "util/UISceneObjectWrapper.h"

class Room;

// How far a room is furnished: a bar with a mark and a present for each letter that the room sends on the
// way. Presents that the player has had are ticked. A finished room has no bar, but a word of praise.
class RoomProgressController : public UISceneObjectWrapper {
public:
    using UISceneObjectWrapper::UISceneObjectWrapper;

    void Show(bool shown) { SetActive(shown); }
    void SetData(const Room& room);

private:
    SceneObject* Add(const char* original, Vec2 place);
    void ReleaseGOs();

    std::vector<Ref<SceneObject>> m_Gens_;  // Marks and presents of the room that is shown.
};
