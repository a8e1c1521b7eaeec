#pragma once

#include "storage/StorageBase.h"

// The player's wallet.
class StorageTovel : public StorageBase {
public:
    using StorageBase::StorageBase;
};
