#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class BaseEvent;
class Room;

// The places of the cabin, in a list over the room: first those that can be put up, then those that are to be
// won, and last what stands already. A tap on one shows how it will look, and the way to its next level.
class ChristmasItemScrollView : public Component {
public:
    // How far the player is with a place: a bar below this object, with a bell for each of two or three
    // levels.
    static void ShowBar(const SceneObject& bars, int levels, float won);

    void Created() override;
    void Refresh();

private:
    void OnLayerChanged(const BaseEvent& told);
    void Add(const Room& room, int place);
    void PutUp(int place);
    void Choose(int place);
    void PutCard(bool isAlone) const;
    void EndPreview();
    void Play(const char* state);
    void PlayCard(const char* state);

    std::vector<Ref<SceneObject>> cards_;
    int chosen_ = 0;
};
