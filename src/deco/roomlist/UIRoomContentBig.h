#pragma once

#include "deco/roomlist/UIRoomContentSmall.h"

// A room on its card: how it looks once it is furnished, two sentences that invite, and the way there.
class UIRoomContentBig : public UISceneObjectWrapper {
public:
    UIRoomContentBig(SceneObject* object, Callback<int> goToRoom, Callback<> goBack);

    void SetData(const UIRoomContentSmall& room);
    // As long as the room's files are on their way, their progress stands in the place of the button.
    void UpdateDownloadState();

private:
    void ShowPerson(std::string_view place, int person, const std::string& pose,
                    const std::string& light) const;
    void Write(std::string_view label, const std::string& key) const;

    int room_ = 0;
};
