#pragma once

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// What can set off a scene: a place was furnished, a level was won, the room was seen grow from its
// beginnings, the player has come into a room.
enum class StoryTriggerType { RoomNode = 2, CompleteTileLevel = 4, CloseCompareNewNOld = 6, EnterRoom = 7 };

// Tells the story between the rooms: finds the scene that is due and plays it.
class StorySubSystem : public GlobalSystem<StorySubSystem> {
public:
    // Looks anew which scenes wait for what, after the tables have changed.
    void InitStoryTrigger() { Pending("StorySubSystem::InitStoryTrigger"); }
    // Whether a scene begins now. Until there are some, a room that has just opened is at least shown.
    bool TriggerStory(StoryTriggerType type, int parameter);
    // What follows the scene that has just begun.
    void SetEndHandler(Callback<> handler) { Pending("StorySubSystem::SetEndHandler"); }

private:
    void ShowNextRoom();

    int shownRoom_ = 0;  // Each is shown once.
};
