#include <stdexcept>

#include "debug/Shortcuts.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "tilegame/progression/LevelOption.h"
#include "util/StringUtils.h"

namespace {

int ReadLevel(const std::string& text) {
    try {
        return StringUtils::Parse<int>(text);
    } catch (const std::invalid_argument&) {
        throw UsageError("--level: \"" + text + "\" is no number");
    }
}

Routine GoTo(std::int64_t moment) {
    Clock::SetWallTime(moment);
    co_return;
}

// "--level 10005" begins with this level. "--date 2027-7-1" shows the game on that day, and the step "date
// 2027-7-1" jumps there while it runs. Energy and gifts go by this clock as well.
const bool areRegistered = [] {
    Options::Register("--level", [](const std::string& level) { LevelOption::Ask(ReadLevel(level)); });
    Options::Register("--date",
                      [](const std::string& date) { Clock::SetWallTime(Shortcuts::ReadMoment(date)); });
    Steps::Register("date", [](const std::string& date) -> Steps::Step {
        return [moment = Shortcuts::ReadMoment(date)] { return GoTo(moment); };
    });
    return true;
}();

}  // namespace
