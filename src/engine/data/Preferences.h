#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

// Small values that outlive the program. What one frame writes becomes durable together, at its end or with
// Flush: a killed game finds all of it or nothing.
namespace Preferences {

// Opens the store in this folder; throws, with a line for the player, when it can't be written.
void Open(const std::filesystem::path& folder);
void Close();

std::int64_t GetInt(std::string_view key, std::int64_t otherwise = 0);
double GetFloat(std::string_view key, double otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = {});
void SetInt(std::string_view key, std::int64_t value);
void SetFloat(std::string_view key, double value);
void SetText(std::string_view key, std::string_view value);
bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();

// Makes everything written so far durable. The frame loop calls it at the end of each frame.
void Flush();

}  // namespace Preferences
