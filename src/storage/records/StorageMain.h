#pragma once

#include "storage/Saved.h"

// The player's progress outside of the levels: home, story, shop, events.
class StorageMain : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::int64_t, Plain> LocalFirstRunTimeStamp{this, "local_first_run_timestamp"};
};
