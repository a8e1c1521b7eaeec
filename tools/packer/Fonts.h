#pragma once

#include <filesystem>
#include <map>
#include <string>

struct TextStyle;

namespace packer {

// Lays out letters as the game asks for them, by path: for each language its font, each text style, and how
// far apart the letters stand. All of that is written once, in content/fonts.json and content/styles.json.
std::map<std::string, std::string> MakeFontFiles(const std::filesystem::path& fonts,
                                                 const std::map<std::string, TextStyle>& styles);

}  // namespace packer
