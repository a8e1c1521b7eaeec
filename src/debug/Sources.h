#pragma once

#include <filesystem>

// A folder of the sources. Whoever has the panel has built the game among them, in build/PRESET.
inline std::filesystem::path SourceFolder(const char* folder) {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../.." / folder;
}
