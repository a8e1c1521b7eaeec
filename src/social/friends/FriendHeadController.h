#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

// A friend's face in its frame. The picture comes from the web, and until then, or without one, the frame
// shows whatever its template holds.
class FriendHeadController : public Component {
public:
    FIELDS(FriendHeadController)

    // Shows the picture at this address; the one before goes.
    void Show(const std::string& avatarUrl);

private:
    std::string shown_;
};
