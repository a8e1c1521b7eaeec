/*
 * Makes a folder where it is missing and puts a marker file into it.
 */
#include "assets/spare/CommonResUtils.h"

#include <filesystem>
#include <fstream>

#include "assets/FilePathTools.h"
#include "util/DebugUtil.h"

void CommonResUtils::AddPlaceholderFile(const std::string& folder) {
    if (!std::filesystem::exists(folder)) {
        FilePathTools::CreateFolder(folder);
        DebugUtil::Log("成功创建{0}, this folder is new", folder);
    }
    const std::filesystem::path file = std::filesystem::path(folder) / "placeholder.txt";
    // A file of this name that is there already stays as it is, so calling again changes nothing.
    if (!std::filesystem::exists(file))
        std::ofstream(file) << "this is a placeholder_file for buildAssetBundles\n";
}
