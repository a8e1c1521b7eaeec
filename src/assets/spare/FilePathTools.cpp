/*
 * Works on paths as texts, and lists, makes, copies and deletes folders. Listings with a pattern
 * go through Select, which collects the paths, hands them to a selection and turns an exception
 * into a warning and an empty list. The selections share Fitting and differ in the part of a path
 * that the pattern is tried on. GetFiles without a pattern walks the folders itself and lets
 * exceptions out to its caller.
 */
#include "assets/FilePathTools.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <regex>

#include "assets/ResourcesManager.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"

std::string FilePathTools::AssetBundleLoadPath() {
    return ResourcesManager::Instance().UseAssetBundle() ? persistentDataPath_Platform() : PlainFilesPath();
}

// The ending is joined to the name, not put below it as a folder: "x/game" gives "x/game.assets".
std::string FilePathTools::PlainFilesPath() { return Program::Started().content.string() + ".assets"; }

// ---- Paths as texts ----

std::string FilePathTools::NormalizeDirectory(std::string_view path) {
    // An empty path stays empty, since a slash alone would mean the root of the file system.
    const std::string normalized = NormalizePath(path);
    return normalized.empty() || normalized.ends_with('/') ? normalized : normalized + "/";
}

// Cuts the last slash off too: "a/b/c" gives "a/b". Without a slash the result is empty.
std::string FilePathTools::GetDirectoryName(std::string_view path) {
    const auto slash = path.rfind('/');
    return std::string(path.substr(0, slash == path.npos ? 0 : slash));
}

// Keeps the last slash: "a/b/c" gives "a/b/". Without a slash rfind gives npos, and npos + 1 wraps
// round to 0, so the result is empty.
std::string FilePathTools::GetDirectoryPath(std::string_view path) {
    return std::string(path.substr(0, path.rfind('/') + 1));
}

// A path that doesn't contain the content folder comes back merely normalized.
std::string FilePathTools::GetRelativePath(std::string_view fullPath) {
    return ReplaceFirst(NormalizePath(fullPath), Program::Started().content.string(), "Assets");
}

std::string FilePathTools::ReplaceFirst(std::string text, std::string_view old,
                                        std::string_view replacement) {
    const auto at = text.find(old);
    return at == text.npos ? text : text.replace(at, old.size(), replacement);
}

// ---- Files ----

namespace {

using Iterator = std::filesystem::directory_iterator;
using DeepIterator = std::filesystem::recursive_directory_iterator;

// Links are followed, so a link to a folder counts as a folder. Whatever is no folder counts as a
// file.
template <class Entries>
std::vector<std::string> PathsOf(Entries entries, bool wantsFolders) {
    std::vector<std::string> paths;
    for (const auto& entry : entries)
        if (entry.is_directory() == wantsFolders) paths.push_back(entry.path());
    return paths;
}

// The paths that a pattern fits, or rather what `part` gives of them.
std::vector<std::string> Fitting(const std::vector<std::string>& paths, const std::string& pattern,
                                 std::string (*part)(const std::string& path)) {
    // Case is ignored, and a match anywhere is enough: "png" fits "MyPNGs", so a pattern needs ^
    // and $ to fit a whole text. A malformed pattern throws here; Select catches that, while a
    // direct call of SelectEntries lets it out.
    const std::regex wanted(pattern, std::regex::icase);
    std::vector<std::string> fitting;
    for (const std::string& path : paths) {
        const std::string normalized = FilePathTools::NormalizePath(path);
        if (std::regex_search(part(normalized), wanted)) fitting.push_back(normalized);
    }
    return fitting;
}

// Slashes at the end are cut off first, so "a/b/" is handed on as "a/b". For a text of nothing but
// slashes npos + 1 is 0, and an empty one is handed on.
std::string LastPart(const std::string& path) {
    return FilePathTools::GetFileName(path.substr(0, path.find_last_not_of('/') + 1));
}

using Selection = std::vector<std::string> (*)(const std::vector<std::string>& paths,
                                               const std::string& pattern);

std::vector<std::string> Select(const std::string& folder, const std::string& pattern, bool isDeep,
                                bool wantsFolders, Selection selection = &FilePathTools::SelectEntries) {
    try {
        // The iterators are made inside the try, because a missing folder throws in their
        // constructors. A failure midway gives up the whole list, not just the rest of it.
        return selection(
            isDeep ? PathsOf(DeepIterator(folder), wantsFolders) : PathsOf(Iterator(folder), wantsFolders),
            pattern);
    } catch (const std::exception& error) {
        DebugUtil::LogWarning("Get {0} failed from : {1}\n{2}", wantsFolders ? "directories" : "files",
                              folder, error.what());
        return {};
    }
}

}  // namespace

std::vector<std::string> FilePathTools::SelectEntries(const std::vector<std::string>& paths,
                                                      const std::string& pattern) {
    return Fitting(paths, pattern, &LastPart);
}

std::vector<std::string> FilePathTools::SelectEntriesEx(const std::vector<std::string>& paths,
                                                        const std::string& pattern) {
    // Here the folders above can make a path fit too, not just its last name.
    return Fitting(paths, pattern, [](const std::string& path) { return path; });
}

// Goes through all levels and puts the files of subfolders before the folder's own: "sub/x.txt"
// comes before "a.txt". The own files wait in a second list, as the iterator mixes both kinds.
// Files that end in ".meta" are left out.
std::vector<std::string> FilePathTools::GetFiles(const std::string& folder) {
    std::vector<std::string> files, own;
    for (const auto& entry : Iterator(folder)) {
        if (entry.is_directory())
            std::ranges::copy(GetFiles(entry.path()), std::back_inserter(files));
        else if (entry.path().extension() != ".meta")
            own.push_back(entry.path());
    }
    std::ranges::copy(own, std::back_inserter(files));
    return files;
}

std::vector<std::string> FilePathTools::GetFiles(const std::string& folder, const std::string& pattern,
                                                 bool isDeep) {
    return Select(folder, pattern, isDeep, false);
}

std::vector<std::string> FilePathTools::GetDirectories(const std::string& folder, const std::string& pattern,
                                                       bool isDeep) {
    return Select(folder, pattern, isDeep, true);
}

std::vector<std::string> FilePathTools::GetDirectoriesEx(const std::string& folder,
                                                         const std::string& pattern, bool isDeep) {
    return Select(folder, pattern, isDeep, true, &SelectEntriesEx);
}

// Makes missing parents as well; a folder that exists is no error.
void FilePathTools::CreateFolder(const std::string& folder) { std::filesystem::create_directories(folder); }

void FilePathTools::CopyDirectory(const std::string& source, const std::string& target) {
    using Options = std::filesystem::copy_options;
    // Files of the same name are replaced, while those that just the target has stay there.
    std::filesystem::copy(source, target, Options::recursive | Options::overwrite_existing);
}

// Without `recursive` a folder has to be empty to go. One that doesn't exist counts as deleted,
// since neither call reports an error for it.
bool FilePathTools::DeleteDirectory(const std::string& folder, bool recursive) {
    std::error_code error;
    if (recursive)
        std::filesystem::remove_all(folder, error);
    else
        std::filesystem::remove(folder, error);
    if (error) DebugUtil::LogWarning("Delete directory failed : {0}\n{1}", folder, error.message());
    return !error;
}
