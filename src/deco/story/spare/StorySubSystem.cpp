/*
 * Looks up a scene by its id and begins it; an unknown id does nothing.
 */
#include "deco/story/StorySubSystem.h"

#include "deco/story/StoryDataConfigManager.h"

void StorySubSystem::DEBUG_StartStory(int id) {
    if (const auto* scene = StoryDataConfigManager::Instance().GetStoryDataConfig(id)) Begin(*scene);
}
