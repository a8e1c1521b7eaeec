/*
 * Fills placeholders at run time; when they don't match, the text comes back unfilled.
 */
#include "util/DebugUtil.h"

#include <fmt/format.h>

std::string DebugUtil::Fill(std::string_view format, fmt::format_args arguments) {
    try {
        return fmt::vformat(format, arguments);
    } catch (const fmt::format_error&) {
        return std::string(format);
    }
}
