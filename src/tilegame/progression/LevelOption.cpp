#include "tilegame/progression/LevelOption.h"

#include <fmt/format.h>

#include <charconv>
#include <string>

#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "tilegame/progression/M3ConfigManager.h"

namespace LevelOption {

namespace {

std::optional<int> asked;

void Read(const std::string& value) {
    int level = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), level);
    if (error != std::errc() || end != value.data() + value.size())
        throw UsageError(fmt::format("--level: \"{}\" is no number", value));
    asked = level;
    Program::Await(true);
}

const bool isRegistered = [] {
    Options::Register("--level", Read);
    return true;
}();

}  // namespace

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
