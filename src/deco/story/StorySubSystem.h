#pragma once

#include "deco/story/formats/StoryTable.h"
#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Tells the story of the house in short scenes: finds the one that is due, plays it, and leads on to what
// follows. Each comes once, and counts as told when it begins.
class StorySubSystem : public GlobalSystem<StorySubSystem> {
public:
    // Whether a scene is being told: from its beginning until its window has gone.
    bool IsShowing() const { return Pending("StorySubSystem::IsShowing", false); }
    // Looks anew which scenes wait for what, after the player or the tables have changed.
    void InitStoryTrigger() { Pending("StorySubSystem::InitStoryTrigger"); }
    // Whether a scene begins now. What `parameter` is follows from the type: the place that was furnished,
    // the level, the room's resource, or the scene itself.
    bool TriggerStory(StoryTriggerType type, int parameter);
    // What follows the scene that has just begun, unless that leads on by itself.
    void SetEndHandler(Callback<> handler) { Pending("StorySubSystem::SetEndHandler"); }

private:
    void ShowNextRoom();

    int shownRoom_ = 0;  // Each is shown once.
};
