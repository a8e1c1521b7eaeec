#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "util/Utils.h"

class Image;
class Texture;
struct RenderTexture;

// Pictures in plain files of the device: what the player has taken a photo of, and what is shown from there.
class ColorUtils {
public:
    // False when it can't be written; the folder is made when it is missing.
    static bool SaveTexture2DToPNG(const Texture& texture, const std::filesystem::path& file);
    // Writes what a camera has drawn as "NAME.png" into the folder.
    static bool SaveRenderTextureToPNG(const RenderTexture& rt, const std::filesystem::path& contents,
                                       const std::string& pngName);
    // The picture's PNG file.
    static std::string DuplicateTexture(const Texture& source);
    // Shows the picture of a file; false when it can't be read.
    static bool SetImageTexture2D(const std::filesystem::path& imagePath, Image& image);
    static bool SetRawImageTexture2D(const std::filesystem::path& imagePath, Image& image) {
        return SetImageTexture2D(imagePath, image);
    }

    // Deletes the files of a folder and its subfolders; false when there is no such folder.
    static bool DeleteAllFile(const std::filesystem::path& folder);
    static std::optional<std::string> ReadByte(const std::filesystem::path& path);
    // The same for a text that the game has come with, by its path there.
    static std::optional<std::string> ReadBytesFromExportFolder(const std::string& path);
    static std::int64_t GetTimeStamp() { return Utils::GetTimeStamp(); }
};
