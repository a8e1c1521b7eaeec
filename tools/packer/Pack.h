#pragma once

#include <filesystem>

// Turns the sources in `content` into the starter pack that the game reads. Works anew only on what has
// changed since the last time; throws Refused with all that is wrong, and then leaves the rest done.
void Pack(const std::filesystem::path& content, const std::filesystem::path& pack);
