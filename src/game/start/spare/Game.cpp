/*
 * Answers whether the scene machine stands in a level now.
 */
#include "game/start/Game.h"

#include "game/scenes/SceneFsm.h"

bool Game::IsInTileGame() const { return SceneFsm::Instance().GetCurrSceneType() == SceneType::TileGame; }
