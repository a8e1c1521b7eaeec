#include "assets/ResourcesManager.h"

#include "assets/FilePathTools.h"
#include "assets/formats/AtlasConfigController.h"
#include "assets/formats/BundleKey.h"
#include "engine/data/Resources.h"
#include "engine/draw/AtlasQuestions.h"

// Where the form of an atlas lies that is to be shown now. The other one stands in for one that isn't here:
// the first screens need pictures before any bundle is installed, and of those there is only the full form.
std::string ResourcesManager::GetExistingSpriteAtlasPath(const std::string& atlasName) {
    const AtlasPathNode* node = AtlasConfigController::Instance().GetAtlasPath(atlasName);
    if (!node) return "Atlases/" + atlasName;  // Built in, in one form.
    const std::string& wanted = useSdAtlas_ ? node->SdPath : node->HdPath;
    const auto loaded = loadedAtlasDict_.find(atlasName);
    const bool isHere = (loaded != loadedAtlasDict_.end() && loaded->second.contains(wanted)) ||
                        Resources::Exists(wanted, ResourceKind::Atlas);
    if (isHere) return wanted;
    return useSdAtlas_ ? node->HdPath : node->SdPath;
}

// Every tile on a board asks. A look into the bundle would open it again, and count as one more user of it.
bool ResourcesManager::IsAtlasHere(const std::string& atlasName) {
    if (loadedAtlasDict_.contains(atlasName)) return true;
    Load load(*this);
    return Resources::Exists(GetExistingSpriteAtlasPath(atlasName), ResourceKind::Atlas);
}

bool ResourcesManager::LoadSpriteAtlasVariant(const std::string& atlasName) {
    Load load(*this);
    const std::string name = FilePathTools::GetFileName(atlasName);
    return LoadAtlasForm(name, GetExistingSpriteAtlasPath(name));
}

bool ResourcesManager::LoadAtlasForm(const std::string& atlasName, const std::string& path) {
    Load load(*this);
    if (outdatedAtlases_.erase(atlasName) > 0) Atlases::Unload(atlasName);
    if (!Atlases::Load(atlasName, path)) return false;
    loadedAtlasDict_[atlasName].insert(path);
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

const Sprite* ResourcesManager::GetSpriteVariant(const std::string& atlasName, const std::string& spriteName,
                                                 bool ignoreErrorLog) {
    const std::string name = FilePathTools::GetFileName(atlasName);
    const SpriteName sprite(name + "/" + spriteName);
    if (!LoadSpriteAtlasVariant(name) || (ignoreErrorLog && !Atlases::Has(sprite))) return nullptr;
    return Atlases::Find(sprite);
}

std::string ResourcesManager::GetNormalSpriteAtlasPath(const std::string& atlasName) const {
    const AtlasPathNode* node = AtlasConfigController::Instance().GetAtlasPath(atlasName);
    return node ? BundleKey::OfAsset(useSdAtlas_ ? node->SdPath : node->HdPath) : "";
}
