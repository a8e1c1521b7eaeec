/*
 * Keeps the level asked for and tells Program::Await whether there is one; an empty value
 * withdraws the request.
 */
#include "tilegame/progression/LevelOption.h"

#include "engine/system/Program.h"

void LevelOption::Ask(std::optional<int> level) {
    asked = level;
    Program::Await(level.has_value());
}
