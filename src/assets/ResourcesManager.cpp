#include "assets/ResourcesManager.h"

#include <algorithm>

#include "engine/objects/Template.h"

namespace {

REGISTER_COMPONENT(ResourcesManager);

}  // namespace

SceneObject* ResourcesManager::LoadTemplate(const std::string& path, SceneObject* parent) {
    return Templates::Create(path, parent);
}

bool ResourcesManager::LoadSpriteAtlasVariant(const std::string& atlasName) {
    if (!Atlases::Load(atlasName)) return false;
    if (std::ranges::find(atlases_, atlasName) == atlases_.end()) atlases_.push_back(atlasName);
    return true;
}

void ResourcesManager::UnloadSpriteAtlasImmediateVariant(const std::string& atlasName) {
    Atlases::Unload(atlasName);
    std::erase(atlases_, atlasName);
}

const Sprite* ResourcesManager::GetSpriteVariant(const std::string& atlasName,
                                                 const std::string& spriteName) {
    return Atlases::Find(SpriteName(atlasName + "/" + spriteName));
}

void ResourcesManager::UnLoadAllCache() { Templates::ClearCache(); }
