#pragma once

#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "framework/Manager.h"

// The one place where the game turns a path into something loaded: a template, a sprite, a sound.
class ResourcesManager : public Manager<ResourcesManager> {
public:
    // Puts a template on stage below the parent; none, with an error line, when there is no such template.
    SceneObject* LoadTemplate(const std::string& path, SceneObject* parent = nullptr);

    // Loads an atlas and remembers it; false when it can't be read.
    bool LoadSpriteAtlasVariant(const std::string& atlasName);
    void UnloadSpriteAtlasImmediateVariant(const std::string& atlasName);
    std::vector<std::string> GetAllCachedAtlasName() const { return atlases_; }
    const Sprite* GetSpriteVariant(const std::string& atlasName, const std::string& spriteName);

    // Gives back everything that nobody uses any more.
    void UnLoadAllCache();

private:
    std::vector<std::string> atlases_;
};
