#include "deco/story/StorySubSystem.h"

#include <utility>

#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

bool StorySubSystem::TriggerStory(StoryTriggerType type, int) {
    if (type == StoryTriggerType::RoomNode) ShowNextRoom();
    return Pending("StorySubSystem::TriggerStory", false);
}

// The player has finished a room, and hasn't been in the next one yet.
void StorySubSystem::ShowNextRoom() {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room || !room->IsAllMainNodesFinished()) return;
    const int next = HomeDataConfigManager::Instance().GetNextRoomID(room->Id());
    const auto& visits = StorageManager::Instance().GetStorage<StorageMain>()->Bi.RoomEnterCounts;
    if (!RoomManager::Instance().IsRoomUnlocked(next) || visits.Contains(next)) return;
    if (std::exchange(shownRoom_, next) != next)
        UIManager::Instance().OpenWindow(UINameConst::UIChoseRoom, {next});
}
