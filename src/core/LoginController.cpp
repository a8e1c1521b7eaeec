#include "core/LoginController.h"

#include "ads/AdSubSystem.h"
#include "deco/GuideSubSystem.h"
#include "deco/StorySubSystem.h"
#include "home/rooms/RoomManager.h"
#include "util/DebugUtil.h"

void LoginController::DoSomeInit() {
    AdSubSystem::RefreshUseOldHomeData();
    DebugUtil::Log("Cur Use UseOldHome {0}", AdSubSystem::UseOldHomeData());
    StorySubSystem::Instance().InitStoryTrigger();
    GuideSubSystem::Instance().Init();
    initRoomFirstTime();
}

// A room that was finished before there was a next one opens that now.
void LoginController::initRoomFirstTime() {
    auto& rooms = RoomManager::Instance();
    rooms.Release();
    rooms.InitStorage();
    if (const Room* furthest = rooms.MaxUnlockedRoom()) rooms.UnlockRoomAfter(*furthest);
}
