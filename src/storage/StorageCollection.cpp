/*
 * Turns a collection's Sync into the two flags of CountChange: Later gives false and false, Save
 * true and false, SaveAndUpload true twice.
 */
#include "storage/StorageCollection.h"

#include "storage/StorageManager.h"
#include "util/DebugUtil.h"

void StorageCollection::OnStorageChanged() const {
    StorageManager::CountChange(sync_ != Sync::Later, sync_ == Sync::SaveAndUpload);
}

void StorageCollection::WarnOfDeletion() {
    DebugUtil::LogWarning(
        "You are deleting some of the contents of the storage, please double check if you really "
        "want to do this");
}
