#include "tilegame/progression/LevelOption.h"

#include <fmt/format.h>

#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "tilegame/progression/M3ConfigManager.h"

namespace LevelOption {

namespace {

std::optional<int> asked;

}  // namespace

void Ask(std::optional<int> level) {
    asked = level;
    Program::Await(level.has_value());
}

std::optional<int> Level() { return asked; }

void Check() {
    Program::Await(false);
    const auto& levels = M3ConfigManager::Instance().Levels();
    if (!asked || levels.contains(*asked)) return;
    Log::Error(fmt::format("there is no level {}", *asked));
    asked.reset();
    Program::Quit(2);
}

}  // namespace LevelOption
