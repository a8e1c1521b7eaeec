#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace FileReader {

// The whole of a file. None when it is missing or can't be read: a damaged disk is no reason to stop.
std::optional<std::string> Read(const std::filesystem::path& file);

}  // namespace FileReader
