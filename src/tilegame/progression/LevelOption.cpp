#include "tilegame/progression/LevelOption.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "engine/system/Program.h"
#include "tilegame/progression/M3ConfigManager.h"

namespace LevelOption {

namespace {

std::string asked;

const bool isRegistered = [] {
    Options::Register("--level", [](const std::string& value) { asked = value; });
    return true;
}();

}  // namespace

std::optional<int> Level() {
    const auto& levels = M3ConfigManager::Instance().Levels();
    const auto found =
        std::ranges::find(levels, asked, [](const auto& level) { return std::to_string(level.first); });
    return found == levels.end() ? std::nullopt : std::optional(found->first);
}

void Check() {
    if (asked.empty()) return;
    M3ConfigManager::Instance().InitConfigs();
    if (!Level()) throw UsageError(fmt::format("there is no level {}", asked));
}

}  // namespace LevelOption
