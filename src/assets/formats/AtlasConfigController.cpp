/*
 * Finds the paths of an atlas by its name, in a list read from the settings at first use.
 * AddRoom() extends that list in memory, and Forget() drops the additions along with it.
 */
#include "assets/formats/AtlasConfigController.h"

#include <algorithm>
#include <optional>

#include "engine/data/Settings.h"

namespace {

std::optional<AtlasConfigController> instance;

}  // namespace

const AtlasConfigController& AtlasConfigController::Instance() {
    if (!instance) instance = Settings::Read<AtlasConfigController>(AssetConfigPath);
    return *instance;
}

void AtlasConfigController::Forget() { instance.reset(); }

void AtlasConfigController::AddRoom(int resId) {
    for (const char* kind : {"", "Icon", "UI"}) {
        const std::string name = kind + std::to_string(resId);
        // Skipping known names makes repeated calls harmless, and Instance() fills the variable
        // that the push below uses. Room 12 gets "12", "Icon12" and "UI12".
        if (Instance().GetAtlasPath(name)) continue;
        const std::string folder = "SpriteAtlas/Remote/Room/" + name;
        instance->AtlasPathNodeList.push_back({name, folder + "/Hd/" + name, folder + "/Sd/" + name});
    }
}

const AtlasPathNode* AtlasConfigController::GetAtlasPath(std::string_view atlasName) const {
    // Without a slash, rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    const std::string_view name = atlasName.substr(atlasName.rfind('/') + 1);
    const auto node = std::ranges::find(AtlasPathNodeList, name, &AtlasPathNode::AtlasName);
    return node == AtlasPathNodeList.end() ? nullptr : &*node;
}
