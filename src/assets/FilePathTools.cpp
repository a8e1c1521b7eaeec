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

std::string FilePathTools::GetBundleLoadPath(std::string_view bundleKey) {
    if (Resources::IsSafePath(bundleKey)) return persistentDataPath_Platform() + "/" + std::string(bundleKey);
    DebugUtil::LogError("bundle \"{0}\": the path leaves its folder", bundleKey);
    return {};
}

bool FilePathTools::IsFileExists(std::string_view bundleKey) {
    std::error_code error;
    return std::filesystem::is_regular_file(GetBundleLoadPath(bundleKey), error);
}

std::string FilePathTools::NormalizePath(std::string_view path) {
    std::string normalized(path);
    std::ranges::replace(normalized, '\\', '/');
    return normalized;
}

std::string FilePathTools::GetDirectoryName(std::string_view path) {
    const auto slash = path.rfind('/');
    return std::string(path.substr(0, slash == path.npos ? 0 : slash));
}

std::string FilePathTools::GetFileName(std::string_view path) {
    return std::string(path.substr(path.rfind('/') + 1));
}

void FilePathTools::CreateFolderByFilePath(const std::string& file) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
}
