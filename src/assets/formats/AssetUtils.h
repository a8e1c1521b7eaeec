#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// Digests and folders, as the version files and everything that checks or fetches bundles need them.
class AssetUtils {
public:
    // The MD5 of a file in small hexadecimal digits; empty when it is missing or, with an error line, can't
    // be read.
    static std::string BuildFileMd5(const std::filesystem::path& file);
    // Whether a file is there and has this MD5. An empty one fits none: what a list doesn't know isn't here.
    static bool HasMd5(const std::filesystem::path& file, std::string_view md5);
    static std::string CreateMD5(std::string_view bytes);
    // Deletes everything in a folder, which stays. What can't be deleted is an error line.
    static void Empty(const std::filesystem::path& folder);
};
