#pragma once

#include <filesystem>

namespace packer {

// Plays a notes file with the instruments of the soundfont and writes it as Ogg Vorbis: all pieces equally
// loud, none clipped, sounds without a silence in front, loops without a seam. The same notes always give the
// same bytes. Throws a NotesError that names file and line.
void RenderNotes(const std::filesystem::path& source, const std::filesystem::path& target);

}  // namespace packer
