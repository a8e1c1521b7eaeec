#pragma once

// A corner of the screen that says how many frames a second come, who plays, and how he stands with the
// servers.
namespace StatusLines {

bool AreShown();
void Show(bool shown);

}  // namespace StatusLines
