/*
 * Adds 50 points to the running pass; without one, nothing happens.
 */
#include "activity/pass/BattlePassSubSystem.h"

#include "storage/records/StorageBattlePass.h"

void BattlePassSubSystem::DebugAddExp() {
    if (HasRunningBattlePass()) GetBattlePassStorage(CurBattlePassID())->Exp += 50;
}
