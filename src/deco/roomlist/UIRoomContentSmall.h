#pragma once

#include "util/UISceneObjectWrapper.h"

struct RoomDataJson;

// A room in the list of rooms: a small picture with its name, or with a padlock as long as it is closed.
class UIRoomContentSmall : public UISceneObjectWrapper {
public:
    enum class State { Unlock, Locked, ComingSoon };

    UIRoomContentSmall(SceneObject& object, const RoomDataJson& room, bool isNew, Callback<> clickHandler);

    const RoomDataJson& RoomData() const { return roomData_; }
    State RoomState() const { return roomState_; }
    void Select(bool selected);

private:
    const RoomDataJson& roomData_;
    State roomState_;
};
