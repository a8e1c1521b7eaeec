/*
 * Shares decoded pictures by path. The map holds weak references, so it never keeps a picture
 * alive, and an entry outlasts its picture until it is replaced, removed or cleaned away.
 */
#include "util/spare/Texture2DManager.h"

#include <fstream>
#include <sstream>

#include "engine/draw/Texture.h"
#include "util/DebugUtil.h"

std::shared_ptr<Texture> Texture2DManager::Decode(const std::string& path) {
    std::ostringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    auto texture = Texture::Decode(bytes.str());
    if (!texture) DebugUtil::LogError("{0} can't be read as a picture", path);
    return texture;
}

std::shared_ptr<Texture> Texture2DManager::Get(const std::string& path) {
    // Locking takes a share at once, so the picture can't vanish between check and use.
    if (const auto known = _weakReferences_.find(path); known != _weakReferences_.end())
        if (auto texture = known->second.lock()) return texture;
    auto texture = Decode(path);
    // A failure is not remembered, so the next call reads the file again.
    if (texture) Put(path, texture);
    return texture;
}

bool Texture2DManager::Put(const std::string& path, const std::shared_ptr<Texture>& texture) {
    // The second value is true for a new path, hence the negation. An entry whose picture is gone
    // counts as replaced too.
    return !_weakReferences_.insert_or_assign(path, texture).second;
}

bool Texture2DManager::Remove(const std::string& path) {
    const auto known = _weakReferences_.find(path);
    if (known == _weakReferences_.end() || !known->second.expired()) return false;
    _weakReferences_.erase(known);
    return true;
}

void Texture2DManager::Clean() {
    std::erase_if(_weakReferences_, [](const auto& known) { return known.second.expired(); });
}
