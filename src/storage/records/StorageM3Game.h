#pragma once

#include "storage/StorageBase.h"

// How far the player is in the levels.
class StorageM3Game : public StorageBase {
public:
    using StorageBase::StorageBase;
};
