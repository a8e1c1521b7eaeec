#pragma once

#include <string>
#include <string_view>
#include <vector>

// Where the game's files lie on the device and on the resource server. All paths have "/" between folders.
// The player's folder is known only once the program has read its options, so nothing here is worked out
// earlier.
class FilePathTools {
public:
    // The system that the bundles are built for: a folder on the device, in the pack and on the server.
    static constexpr const char* targetName = "android";

    static std::string downLoadPath();  // The player's folder of downloads, with "/" at its end.
    static std::string persistentDataPath_Platform();   // In it the bundles, and the record "Version.txt".
    static std::string streamingAssetsPath_Platform();  // The bundles that came with the game.
    static std::string AssetBundleDownloadPath();       // The address of the resource server's bundles.

    // Where a bundle lies, by its key. Empty, with an error line, when the key would lead out of the folder:
    // paths come from tables and servers.
    static std::string GetBundleLoadPath(std::string_view bundleKey);
    // Whether a bundle has been installed.
    static bool IsFileExists(std::string_view bundleKey);

    static std::string NormalizePath(std::string_view path);  // "/" for every backslash.
    // The parts before and behind the last "/"; a path without one is all name.
    static std::string GetDirectoryName(std::string_view path);
    static std::string GetFileName(std::string_view path);
    static void CreateFolderByFilePath(const std::string& file);
};
