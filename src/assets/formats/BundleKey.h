#pragma once

#include <string>
#include <string_view>

// How assets find their bundles: each folder of assets is one bundle, named after it in small letters. The
// same key names the bundle in the version file, in memory, and below the folder of downloads.
namespace BundleKey {

// The form in which asset paths are compared: small letters, and "/" between folders.
std::string NormalizePath(std::string_view assetPath);
// "Configs/Home/globaldata" lies in "configs/home.ab". For assets deeper in a bundle, the deep path is what
// follows its folder: "a/b/c/d" with "c/d" lies in "a/b.ab". Throws std::invalid_argument when the path
// doesn't end with it.
std::string OfAsset(std::string_view assetPath, std::string_view deepPath = {});
// "Configs/Home" is "configs/home.ab".
std::string OfFolder(std::string_view folder);

}  // namespace BundleKey
