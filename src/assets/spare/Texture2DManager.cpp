/*
 * Hands out pictures decoded from files and keeps weak references to them by path, so the table
 * itself keeps no picture alive. An entry whose picture is gone stays until a new one replaces it
 * or Remove or Clean takes it out. Sprites are built on the static texture Decode, so their
 * textures don't appear in the texture table.
 */
#include "assets/spare/Texture2DManager.h"

#include "assets/ResourcesManager.h"
#include "engine/data/FileReader.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "util/DebugUtil.h"

std::shared_ptr<Texture> Texture2DManager::Decode(const std::string& path) {
    auto texture = Texture::Decode(FileReader::Read(path).value_or(""));
    if (!texture) DebugUtil::LogError("{0} can't be read as a picture", path);
    return texture;
}

std::shared_ptr<const Sprite> SpriteManager::Decode(const std::string& path) {
    auto texture = Texture2DManager::Decode(path);
    return texture ? std::make_shared<const Sprite>(Sprite::Whole(std::move(texture))) : nullptr;
}

template <class Self, class Picture>
std::shared_ptr<Picture> PictureFiles<Self, Picture>::Get(const std::string& path) {
    if (const auto known = _weakReferences_.find(path); known != _weakReferences_.end())
        if (auto picture = known->second.lock()) return picture;
    // A failure isn't entered, so the next Get reads the file again.
    auto picture = Self::Decode(path);
    if (picture) Put(path, picture);
    return picture;
}

template <class Self, class Picture>
bool PictureFiles<Self, Picture>::Remove(const std::string& path) {
    const auto known = _weakReferences_.find(path);
    if (known == _weakReferences_.end() || !known->second.expired()) return false;
    _weakReferences_.erase(known);
    return true;
}

template <class Self, class Picture>
void PictureFiles<Self, Picture>::Clean() {
    std::erase_if(_weakReferences_, [](const auto& known) { return known.second.expired(); });
    ResourcesManager::Instance().UnLoadAllCache();
}

// The templates are defined here, so each kind of picture needs its line.
template class PictureFiles<Texture2DManager, Texture>;
template class PictureFiles<SpriteManager, const Sprite>;
