#pragma once

#include <functional>

// Works on so many pieces, on all cores, and leaves the way free for whatever else the machine has to do.
void OnAllCores(int pieces, const std::function<void(int)>& work);
