/*
 * Holds two extras for texts: filling numbered places with values, and setting the flag
 * isForceShowKey.
 */
#include "config/localization/LocalizationManager.h"

#include <fmt/args.h>
#include <fmt/format.h>

#include "config/localization/GameTextUtils.h"
#include "util/DebugUtil.h"

// A slip in a text costs its values, not the window that shows it.
std::string LocalizationManager::FormatIndexed(const std::string& text,
                                               const std::vector<std::string>& values) {
    fmt::dynamic_format_arg_store<fmt::format_context> arguments;
    for (const std::string& value : values) arguments.push_back(value);
    try {
        // The text is known only at run time, so a mistake in it throws here: "{2}" with two
        // values ends in the catch, which returns the text unfilled.
        return fmt::vformat(text, arguments);
    } catch (const fmt::format_error& error) {
        DebugUtil::LogError("{0}: {1}", text, error.what());
        return text;
    }
}

void LocalizationManager::ForceShowKey() {
    isForceShowKey = true;
    GameTextUtils::PickupLocale();
}
