#pragma once

// The last lines of the log, for the panel: many options answer there.
namespace LogLines {

// From now on lines are kept.
void Keep();
void Draw();

}  // namespace LogLines
