#pragma once

#include "storage/StorageBase.h"

// The player's progress outside of the levels: home, story, shop, events.
class StorageMain : public StorageBase {
public:
    using StorageBase::StorageBase;
};
