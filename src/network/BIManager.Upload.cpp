/*
 * Hands the names of two BIManager methods to Pending.
 */
#include "network/BIManager.h"
#include "engine/system/Pending.h"

void BIManager::Start() { Pending("BIManager::Start"); }
void BIManager::LocalBackupImmediately() { Pending("BIManager::LocalBackupImmediately"); }
