/*
 * Checks the asked-for level against the level table; an unknown number is logged and cleared
 * before the program is told to quit.
 */
#include "tilegame/progression/LevelOption.h"

#include <fmt/format.h>

#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "tilegame/progression/M3ConfigManager.h"

void LevelOption::Check() {
    Program::Await(false);
    const auto& levels = M3ConfigManager::Instance().Levels();
    if (!asked || levels.contains(*asked)) return;
    Log::Error(fmt::format("there is no level {}", *asked));
    asked.reset();
    Program::Quit(2);
}
