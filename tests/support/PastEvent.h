#pragma once

// Makes a room of the home one that has stayed the player's after an event, with a picture in his inventory.
void AddPastEvent(int room);
