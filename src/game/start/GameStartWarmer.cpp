#include "game/start/GameStartWarmer.h"

#include "engine/time/Clock.h"
#include "network/MirelBI.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"

void GameStartWarmer::Start() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    auto& firstRun = saved->LocalFirstRunTimeStamp;
    // One that is still to come was written while the clock was wrong.
    if (firstRun == 0 || firstRun > Clock::WallTime()) firstRun = Clock::WallTime();
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_LAUNCH_APP);
    SceneFsm::Instance().InitState();
}
