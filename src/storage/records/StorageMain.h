#pragma once

#include <cstdint>

// The player's way through the game outside of levels.
struct StorageMain {
    std::int64_t local_first_run_timestamp = 0;  // Unix milliseconds; 0 before the first run.
};
