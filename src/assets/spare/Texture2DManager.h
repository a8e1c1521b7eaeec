#pragma once

#include <map>
#include <memory>
#include <string>

#include "framework/Singleton.h"

class Texture;
struct Sprite;

// Pictures from files on the device, each decoded once for as long as somebody shows it.
template <class Self, class Picture>
class PictureFiles : public Singleton<Self> {
public:
    // The same one for everybody, while somebody has it; none, with an error line, when the file can't be
    // read or is no picture.
    std::shared_ptr<Picture> Get(const std::string& path);
    // True when this replaces another one.
    bool Put(const std::string& path, const std::shared_ptr<Picture>& picture) {
        return !_weakReferences_.insert_or_assign(path, picture).second;
    }
    // Forgets one that nobody shows any more; false when there is none such.
    bool Remove(const std::string& path);
    // Forgets all of them, and lets go of whatever else nobody uses.
    void Clean();

private:
    std::map<std::string, std::weak_ptr<Picture>> _weakReferences_;
};

class Texture2DManager : public PictureFiles<Texture2DManager, Texture> {
public:
    // A file decoded anew, for those who want one of their own.
    static std::shared_ptr<Texture> Decode(const std::string& path);
};

class SpriteManager : public PictureFiles<SpriteManager, const Sprite> {
public:
    static std::shared_ptr<const Sprite> Decode(const std::string& path);
};
