#pragma once

#include <map>
#include <optional>
#include <vector>

#include "deco/story/formats/StoryTable.h"
#include "engine/objects/Callback.h"
#include "engine/time/Routine.h"
#include "framework/SubSystem.h"

// Tells the story of the house in short scenes: finds the one that is due, plays it, and leads on to what
// follows. Each comes once, and counts as told when the player has heard or skipped it, and has seen what it
// leads to. Whoever leaves before that hears it again.
class StorySubSystem : public GlobalSystem<StorySubSystem> {
public:
    // Whether a scene is being told: from its beginning until its window has gone.
    bool IsShowing() const;
    // Looks anew which scenes wait for what, after the player or the tables have changed.
    void InitStoryTrigger();
    // Whether a scene begins now. What `parameter` is follows from the type: the place that was furnished,
    // the level, the room's resource, or the scene itself.
    bool TriggerStory(StoryTriggerType type, int parameter);
    // Whether somebody has asked for the player's name and still has to greet him by it.
    bool IsGreetingDue() const;
    // The room that the player comes home to: the furthest, unless he has never been there and an earlier one
    // still has something to tell him.
    int RoomToComeTo();
    // What follows the scene that has just begun, unless that leads on by itself.
    void SetEndHandler(Callback<> handler);

    // The window has gone, and this was the last line.
    void StoryEnd(const StoryDataConfig& last);

    // ---- Spare: the game does without these ----

    // Plays this scene, told or not, and leaves no trace of it.
    void DEBUG_StartStory(int id);

private:
    bool IsStoryTriggered(const StoryDataConfig& scene, int parameter) const;
    void Begin(const StoryDataConfig& scene);
    void NoteTold();
    void LeadOn(const StoryDataConfig& last);

    // Scenes that wait, by their first lines.
    std::map<StoryTriggerType, std::vector<StoryDataConfig>> m_StoryTriggers_;
    int m_TriggerStory_ = 0;                  // The scene that was begun last.
    std::optional<StoryDataConfig> telling_;  // The same, until its window has gone;
    std::optional<StoryDataConfig> heard_;    // then the player sees what it leads to.
    Callback<> m_StoryEndHandler_;
    RoutineHandle unshown_;
};
