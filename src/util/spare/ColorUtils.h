#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

class Image;
class Texture;

// Pictures in plain files of the device: what the player has taken a photo of, and what is shown from there.
class ColorUtils {
public:
    // False when it can't be written; the folder is made when it is missing.
    static bool SaveTexture2DToPNG(const Texture& texture, const std::filesystem::path& file);
    // The picture's PNG file.
    static std::string DuplicateTexture(const Texture& source);
    // Shows the picture of a file; false when it can't be read.
    static bool SetImageTexture2D(const std::filesystem::path& imagePath, Image& image);

    // Deletes the files of a folder and its subfolders; false when there is no such folder.
    static bool DeleteAllFile(const std::filesystem::path& folder);
    static std::optional<std::string> ReadByte(const std::filesystem::path& path);
};
