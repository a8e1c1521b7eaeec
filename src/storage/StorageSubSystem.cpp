/*
 * Has StorageManager read the save; once its tree exists, another call only logs.
 */
#include "storage/StorageSubSystem.h"

#include "storage/StorageManager.h"
#include "util/CommonUtils.h"

void StorageSubSystem::Init() {
    CommonUtils::Log("Storage Init", ColorOfLog::magenta);
    StorageManager::Instance().Init();
}
