/*
 * Reads a whole file into a string sized beforehand; a folder, an error or fewer bytes than the
 * size promised gives none.
 */
#include "engine/data/FileReader.h"

#include <fstream>

std::optional<std::string> FileReader::Read(const std::filesystem::path& file) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(file, error)) return {};
    const auto size = std::filesystem::file_size(file, error);
    std::ifstream stream(file, std::ios::binary);
    if (error || !stream) return {};
    std::string bytes(size, '\0');
    stream.read(bytes.data(), std::streamsize(size));
    if (stream.gcount() != std::streamsize(size)) return {};
    return bytes;
}
