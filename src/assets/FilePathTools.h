#pragma once

#include <cstdint>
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
    // Where a new version of it waits until all that belongs to it is there, too.
    static std::string GetBundleWaitPath(const std::string& bundleKey, const std::string& md5);
    // Where it lies in the installed game, if it came with it.
    static std::string GetBundlePackagedPath(std::string_view bundleKey);
    // Whether the player's disk can take so many bytes of bundles, and then still has room for his progress.
    static bool HasRoomFor(std::uintmax_t bytes);
    // Whether a bundle has been installed.
    static bool IsFileExists(std::string_view bundleKey);

    // ---- Paths as texts ----

    static std::string NormalizePath(std::string_view path);  // "/" for every backslash.
    // What follows the last "/"; a path without one is all name.
    static std::string GetFileName(std::string_view path);
    static std::string GetFileExtension(std::string_view name);  // With the dot; empty when there is none.

    // ---- Files ----

    static void CreateFolderByFilePath(const std::string& file);
    // Replaces what is there.
    static void CopyFile(const std::string& from, const std::string& to);

    // ---- Spare: the game does without these ----

    // The folder that assets come from now: that of the bundles, or that of the plain files.
    static std::string AssetBundleLoadPath();
    static std::string PlainFilesPath();  // What the packer makes of the sources, before it packs them.

    static std::string NormalizeDirectory(std::string_view path);  // NormalizePath with "/" at its end.
    // What stands before the last "/".
    static std::string GetDirectoryName(std::string_view path);
    static std::string GetDirectoryPath(std::string_view path);  // With the "/".
    static std::string GetAssetEditorPath(const std::string& path) { return "Assets/Export/" + path; }
    // The same with "Assets" in the place of the installed game's folder.
    static std::string GetRelativePath(std::string_view fullPath);
    static std::string ReplaceFirst(std::string text, std::string_view old, std::string_view replacement);

    // Of these paths those whose last part fits a regular expression, whatever its case; or those that do so
    // as a whole.
    static std::vector<std::string> SelectEntries(const std::vector<std::string>& paths,
                                                  const std::string& pattern);
    static std::vector<std::string> SelectEntriesEx(const std::vector<std::string>& paths,
                                                    const std::string& pattern);
    // All files below a folder, those of its subfolders first.
    static std::vector<std::string> GetFiles(const std::string& folder);
    // Those that SelectEntries chooses; with a warning and none when it can't look.
    static std::vector<std::string> GetFiles(const std::string& folder, const std::string& pattern,
                                             bool isDeep);
    static std::vector<std::string> GetDirectories(const std::string& folder, const std::string& pattern,
                                                   bool isDeep);
    // The same with SelectEntriesEx.
    static std::vector<std::string> GetDirectoriesEx(const std::string& folder, const std::string& pattern,
                                                     bool isDeep);

    static void CreateFolder(const std::string& folder);
    // Replaces what is there.
    static void CopyDirectory(const std::string& source, const std::string& target);
    // False, with a warning, when it can't be deleted.
    static bool DeleteDirectory(const std::string& folder, bool recursive);
};
