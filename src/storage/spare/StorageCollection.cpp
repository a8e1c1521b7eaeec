/*
 * Logs a warning about changed structures of the storage, and changes nothing itself.
 */
#include "storage/StorageCollection.h"

#include "util/DebugUtil.h"

void StorageCollection::WarnOfNewOrder() {
    DebugUtil::LogWarning(
        "You are changing some structures of the storage, please double check if you really want "
        "to do this");
}
