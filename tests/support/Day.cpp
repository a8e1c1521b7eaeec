#include "support/Day.h"

#include <gtest/gtest.h>

#include "engine/time/Clock.h"

namespace {

// What the home shows depends on the day, so all tests are played on the same one, until they name another.
class Day : public testing::Environment {
    void SetUp() override { SetDate({2030, 4, 1, 12}); }
};
const auto* const day = testing::AddGlobalTestEnvironment(new Day);

}  // namespace

void SetDate(const DateTime& local) { Clock::SetWallTime(local.ToUtc().Milliseconds()); }
