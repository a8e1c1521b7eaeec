/*
 * Turns asset paths and folders into bundle keys; OfAsset() cuts off what follows the folder and
 * leaves the ending to OfFolder().
 */
#include "assets/formats/BundleKey.h"

#include <algorithm>
#include <stdexcept>

namespace BundleKey {

std::string NormalizePath(std::string_view assetPath) {
    std::string path(assetPath);
    std::ranges::transform(path, path.begin(), [](char letter) {
        if (letter == '\\') return '/';
        // Changes just the letters A to Z, so other bytes, such as those of UTF-8 text, stay as
        // they are in any locale.
        return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
    });
    return path;
}

std::string OfAsset(std::string_view assetPath, std::string_view deepPath) {
    std::string path = NormalizePath(assetPath);
    if (!deepPath.empty()) {
        // The slash in front makes the deep path match whole folder names: "a/bc/d" doesn't end
        // with "/c/d" and throws.
        const std::string end = "/" + NormalizePath(deepPath);
        if (!path.ends_with(end))
            throw std::invalid_argument(path + " does not end with the deep path " + end.substr(1));
        return OfFolder(path.substr(0, path.size() - end.size()));
    }
    const auto slash = path.rfind('/');
    return OfFolder(slash == path.npos ? "" : path.substr(0, slash));
}

std::string OfFolder(std::string_view folder) { return NormalizePath(folder) + ".ab"; }

}  // namespace BundleKey
