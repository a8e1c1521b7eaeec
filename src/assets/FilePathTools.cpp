/*
 * Joins the program's folders and the server's address with the target folder, and derives from
 * them where bundles lie. Keys go through PathOfBundle, which checks them; GetBundleWaitPath and
 * IsFileExists build on GetBundleLoadPath and so share that check. Callers have to expect an empty
 * path for a refused key.
 */
#include "assets/FilePathTools.h"

#include <algorithm>
#include <filesystem>

#include "config/ConfigurationController.h"
#include "engine/data/Resources.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"

std::string FilePathTools::downLoadPath() { return Program::Started().data.string() + "/DownLoad/"; }

std::string FilePathTools::persistentDataPath_Platform() { return downLoadPath() + targetName; }

std::string FilePathTools::streamingAssetsPath_Platform() {
    return Program::Started().content.string() + "/" + targetName;
}

std::string FilePathTools::AssetBundleDownloadPath() {
    return ConfigurationController::Instance().ResServerURL() + targetName;
}

static std::string PathOfBundle(const std::string& folder, std::string_view bundleKey) {
    if (Resources::IsSafePath(bundleKey)) return folder + "/" + std::string(bundleKey);
    DebugUtil::LogError("bundle \"{0}\": the path leaves its folder", bundleKey);
    return {};
}

std::string FilePathTools::GetBundleLoadPath(std::string_view bundleKey) {
    return PathOfBundle(persistentDataPath_Platform(), bundleKey);
}

std::string FilePathTools::GetBundlePackagedPath(std::string_view bundleKey) {
    return PathOfBundle(streamingAssetsPath_Platform(), bundleKey);
}

bool FilePathTools::HasRoomFor(std::uintmax_t bytes) {
    // This much stays free on top: 10 MiB of bundles need 14 MiB available.
    constexpr std::uintmax_t progress = 4 << 20;
    std::error_code error;
    const auto space = std::filesystem::space(Program::Started().data, error);
    // When the free space can't be read the answer is yes, so a failed query alone holds nothing
    // up.
    return error || space.available >= bytes + progress;
}

std::string FilePathTools::GetBundleWaitPath(const std::string& bundleKey, const std::string& md5) {
    // "a/b.ab" with the MD5 "d" waits as "a/b.ab.d", in the same folder as its final place.
    return GetBundleLoadPath(bundleKey + "." + md5);
}

bool FilePathTools::IsFileExists(std::string_view bundleKey) {
    std::error_code error;
    // With an error code given, a missing file yields false instead of an exception.
    return std::filesystem::is_regular_file(GetBundleLoadPath(bundleKey), error);
}

// ---- Paths as texts ----

std::string FilePathTools::NormalizePath(std::string_view path) {
    std::string normalized(path);
    std::ranges::replace(normalized, '\\', '/');
    return normalized;
}

std::string FilePathTools::GetFileName(std::string_view path) {
    // Without a "/", rfind gives npos, and adding 1 wraps to 0, so the whole text is returned.
    return std::string(path.substr(path.rfind('/') + 1));
}

std::string FilePathTools::GetFileExtension(std::string_view name) {
    const auto dot = name.rfind('.');
    return std::string(dot == name.npos ? "" : name.substr(dot));
}

// ---- Files ----

void FilePathTools::CreateFolderByFilePath(const std::string& file) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
}

void FilePathTools::CopyFile(const std::string& from, const std::string& to) {
    CreateFolderByFilePath(to);
    // Without an error code, a failed copy throws filesystem_error.
    std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing);
}
