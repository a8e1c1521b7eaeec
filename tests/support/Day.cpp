#include <gtest/gtest.h>

#include "engine/time/Clock.h"
#include "util/DateTime.h"

namespace {

// What the home shows depends on the day, so all tests are played on the same one, until they name another.
class Day : public testing::Environment {
    void SetUp() override { Clock::SetWallTime(DateTime(2030, 4, 1, 12).ToUtc().Milliseconds()); }
};
const auto* const day = testing::AddGlobalTestEnvironment(new Day);

}  // namespace
