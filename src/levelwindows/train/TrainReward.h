#pragma once

#include <vector>

#include "storage/resources/ResData.h"

class SceneObject;

// What a train brings, on cells with an "Icon" and a "Text".
namespace TrainReward {

void Show(const SceneObject& cell, const ResData& reward);
// A cell for each of them, all like this one, which goes.
void ShowAll(SceneObject& pattern, const std::vector<ResData>& rewards);

}  // namespace TrainReward
