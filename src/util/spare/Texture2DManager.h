#pragma once

#include <map>
#include <memory>
#include <string>

#include "framework/Singleton.h"

class Texture;

// Pictures from files on the device, each decoded once for as long as somebody shows it.
class Texture2DManager : public Singleton<Texture2DManager> {
public:
    // A file decoded anew; none, with an error line, when it can't be read or is no picture.
    static std::shared_ptr<Texture> Decode(const std::string& path);
    // The same picture for everybody, while somebody has it.
    std::shared_ptr<Texture> Get(const std::string& path);
    // True when this replaces another one.
    bool Put(const std::string& path, const std::shared_ptr<Texture>& texture);
    // Forgets one that nobody shows any more; false when there is none such.
    bool Remove(const std::string& path);
    // Forgets all of them.
    void Clean();

private:
    friend class Singleton<Texture2DManager>;
    std::map<std::string, std::weak_ptr<Texture>> _weakReferences_;
};
