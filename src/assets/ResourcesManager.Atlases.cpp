#include "assets/ResourcesManager.h"
#include "assets/FilePathTools.h"
#include "assets/formats/AtlasConfigController.h"
#include "assets/formats/BundleKey.h"
#include "engine/data/Resources.h"

// Where the form of an atlas lies that is to be shown now.
std::string ResourcesManager::GetExistingSpriteAtlasPath(const std::string& atlasName) {
    const AtlasPathNode* node = AtlasConfigController::Instance().GetAtlasPath(atlasName);
    if (!node) return "Atlases/" + atlasName;  // Built in, in one form.
    if (useSdAtlas_) return node->SdPath;
    const auto loaded = loadedAtlasDict_.find(atlasName);
    const bool isFullHere = (loaded != loadedAtlasDict_.end() && loaded->second.contains(node->HdPath)) ||
                            Resources::Exists(node->HdPath, ResourceKind::Atlas);
    return isFullHere ? node->HdPath : node->SdPath;
}

bool ResourcesManager::LoadSpriteAtlasVariant(const std::string& atlasName) {
    Load load(*this);
    const std::string name = FilePathTools::GetFileName(atlasName), path = GetExistingSpriteAtlasPath(name);
    if (!Atlases::Load(name, path)) return false;
    loadedAtlasDict_[name].insert(path);
    return true;
}

// Both forms may have been loaded, one after the other.
void ResourcesManager::UnloadSpriteAtlasImmediateVariant(const std::string& atlasName) {
    const std::string name = FilePathTools::GetFileName(atlasName);
    Atlases::Unload(name);
    if (const auto forms = loadedAtlasDict_.extract(name))
        for (const std::string& path : forms.mapped()) AssetBundleCache.Unload(BundleKey::OfAsset(path));
}

std::vector<std::string> ResourcesManager::GetAllCachedAtlasName() const {
    std::vector<std::string> names;
    for (const auto& [name, paths] : loadedAtlasDict_) names.push_back(name);
    return names;
}

const Sprite* ResourcesManager::GetSpriteVariant(const std::string& atlasName,
                                                 const std::string& spriteName) {
    const std::string name = FilePathTools::GetFileName(atlasName);
    return LoadSpriteAtlasVariant(name) ? Atlases::Find(SpriteName(name + "/" + spriteName)) : nullptr;
}
