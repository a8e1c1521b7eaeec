#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/data/Fields.h"
#include "engine/objects/Geometry.h"

class Texture;

// A picture to draw: a part of an atlas page, or a whole picture of its own.
struct Sprite {
    std::shared_ptr<Texture> texture;
    Rect part;                                       // In the texture's pixels, from its upper left corner.
    Vec2 size;                                       // In canvas units: a hundredth of a world unit each.
    float left = 0, top = 0, right = 0, bottom = 0;  // What nine slices leave unstretched, in units.
    Vec2 trimStart, trimSize;  // Where the kept part lies within `size`, from the upper left corner; 0: all.
    float margin = 0;          // Empty pixels around it in the texture; drawn with it, they smooth its edges.

    // All of a picture that stands in no atlas, one unit a pixel.
    static Sprite Whole(std::shared_ptr<Texture> texture);
};

// How nodes name a sprite: "UICommonAtlas/ui_panel". It is looked up when it is shown, and found again after
// its atlas was unloaded and loaded anew.
struct SpriteName {
    std::string atlas, name;

    SpriteName() = default;
    SpriteName(std::string_view atlasAndName);
    SpriteName(const char* atlasAndName) : SpriteName(std::string_view(atlasAndName)) {}
    SpriteName(const std::string& atlasAndName) : SpriteName(std::string_view(atlasAndName)) {}
    bool IsEmpty() const { return name.empty(); }
    std::string Text() const { return IsEmpty() ? "" : atlas + "/" + name; }
    bool operator==(const SpriteName&) const = default;
};

template <>
struct Describe<SpriteName> {
    static ValueType Make() {
        return {.kind = ValueType::Kind::Named,
                .fromText =
                    [](void* value, std::string_view text) {
                        *static_cast<SpriteName*>(value) = SpriteName(text);
                        return text.empty() || text.find('/') != text.npos;
                    },
                .toText = [](const void* value) { return static_cast<const SpriteName*>(value)->Text(); },
                .form = "sprite"};
    }
};

// What a graphic keeps to find its sprite in every frame without searching for it.
class SpriteFinder {
public:
    const Sprite* Find(const SpriteName& name);
    // Called when the graphic is shown: its atlas is decoded while the window still opens.
    void Expect(const SpriteName& name);

private:
    SpriteName name_;
    unsigned version_ = 0;
    const Sprite* found_ = nullptr;
};

// The atlases: pages full of sprites. Their pictures are decoded on other threads.
namespace Atlases {

// Reads an atlas; its pages may still be on their way when this returns, and are waited for when drawn.
// False, with an error line, when it can't be read.
bool Load(std::string_view name);
// Reads the atlas from another place than "Atlases/NAME": it may have several forms. The one that was loaded
// last is the one that is shown.
bool Load(std::string_view name, std::string_view path);
void Unload(std::string_view name);
bool IsLoaded(std::string_view name);
// The handler is asked when somebody wants a sprite of an atlas that isn't loaded; true when it has loaded
// it. Without a handler the atlas is loaded from the resources.
void SetMissingHandler(std::function<bool(const std::string& atlas)> handler);
// The sprite, or none: then one error line was written, and its place stays empty.
const Sprite* Find(const SpriteName& name);
// Rises whenever an atlas comes or goes, so that kept sprites are looked up again.
unsigned Version();

}  // namespace Atlases
