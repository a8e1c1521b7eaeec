#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Resources.h"

// More places for resources that are plain files, for those who make them.
namespace Resources {

// Looked into before the folder that the game was given. An empty one ends that.
void SetFolderBefore(std::filesystem::path folder);
// Endings that the files of a kind may have beside its own; only the first ones that it gets count.
void AddEndings(ResourceKind kind, std::vector<std::string> endings);

}  // namespace Resources
