#pragma once

#include <filesystem>

namespace packer {

// Turns the sources in `content` into the starter pack that the game reads. Works anew only on what has
// changed since the last time; throws Refused with all that is wrong, and then leaves the rest done.
// `components` is the list that the tool of this name writes: templates are checked with it. With a folder of
// a web server, players can fetch the new content from there.
void Pack(const std::filesystem::path& content, const std::filesystem::path& pack,
          const std::filesystem::path& components, const std::filesystem::path& server = {});

}  // namespace packer
