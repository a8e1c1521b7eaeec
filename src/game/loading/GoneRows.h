#pragma once

// What the player has in use or in front of him may have gone from the tables since he played last. It gives
// way here to what they have now, each time when they have been read and when other progress has come. What
// he owns stays in his progress all the same: a later table may know it again. Levels and rooms do so by
// themselves.
void ReplaceGoneRows();
