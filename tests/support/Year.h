#pragma once

// Gives the running game the progress of a player after a year: 12,000 levels won, 60 rooms with 5,000 pieces
// of furniture, and something in every map and list of the save.
void PlayForAYear();
