#include "util/DebugUtil.h"

#include <fmt/format.h>

#include "util/DateTime.h"

std::string DebugUtil::Fill(std::string_view format, fmt::format_args arguments) {
    try {
        return fmt::vformat(format, arguments);
    } catch (const fmt::format_error&) {
        return std::string(format);
    }
}

std::string DebugUtil::TimeOfDay() {
    const DateTime now = DateTime::Now();
    return fmt::format("{:02}:{:02}:{:02}.{:03}", now.Hour(), now.Minute(), now.Second(), now.Millisecond());
}
