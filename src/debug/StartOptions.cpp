/*
 * Adds two options and a step to the program's lists. The initialiser of a constant does it, so
 * nothing has to call it. Both ways to set a date read it with Shortcuts::ReadMoment and end in
 * Clock::SetWallTime: the option at once, the step when its routine runs.
 */
#include <stdexcept>

#include "debug/Shortcuts.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "tilegame/progression/LevelOption.h"
#include "util/StringUtils.h"

namespace {

// An invalid_argument from the parser becomes a UsageError that names the option and quotes the
// text.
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

// Energy and gifts go by this clock as well.
const bool areRegistered = [] {
    Options::Register("--level ID", "goes straight to a level",
                      [](const std::string& level) { LevelOption::Ask(ReadLevel(level)); });
    Options::Register("--date 2027-7-1", "begins on that day, or at \"2027-7-1 12:00\"",
                      [](const std::string& date) { Clock::SetWallTime(Shortcuts::ReadMoment(date)); });
    Steps::Register(
        "date 2027-7-1",
        [](const std::string& date) -> Steps::Step {
            // The date is read when the step is made, not when it runs, so an unreadable one is
            // noticed before GoTo begins.
            return [moment = Shortcuts::ReadMoment(date)] { return GoTo(moment); };
        },
        "jumps to a day");
    return true;
}();

}  // namespace
