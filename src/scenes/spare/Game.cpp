/*
 * Leaves the answer to SceneFsm, which says no while it has no instance.
 */
#include "scenes/Game.h"

#include "scenes/SceneFsm.h"

bool Game::IsInTileGame() const { return SceneFsm::IsInLevel(); }
