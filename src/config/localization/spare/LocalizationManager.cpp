#include "config/localization/LocalizationManager.h"

#include <fmt/args.h>
#include <fmt/format.h>

#include "config/localization/GameTextUtils.h"

std::string LocalizationManager::FormatIndexed(const std::string& text,
                                               const std::vector<std::string>& values) {
    fmt::dynamic_format_arg_store<fmt::format_context> arguments;
    for (const std::string& value : values) arguments.push_back(value);
    return fmt::vformat(text, arguments);
}

void LocalizationManager::ForceShowKey() {
    isForceShowKey = true;
    GameTextUtils::PickupLocale();
}
