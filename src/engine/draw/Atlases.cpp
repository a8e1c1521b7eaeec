/*
 * Reads packed atlases and their page pictures through Resources and keeps the unpacked sprites by
 * atlas name. Find hands out pointers into that store, and fetches an atlas that isn't there yet,
 * by itself or through the handler. Whatever adds, replaces or removes an atlas raises the
 * version, which tells SpriteFinder that its remembered pointer may be stale. Failures are
 * remembered in a set, which keeps the log short and also stops Find from reading a faulty atlas
 * again and again.
 */
#include <set>
#include <unordered_map>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/draw/AtlasQuestions.h"
#include "engine/draw/RendererState.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/system/Log.h"

namespace Atlases {

namespace {

// How the packer describes an atlas.
struct PackedSprite {
    // Index into the atlas's pages, from 0; Unpack refuses one past the end.
    std::size_t page = 0;
    std::vector<float> rect;    // In the page's pixels, from its upper left corner.
    std::vector<float> border;  // Left, top, right, bottom, in units.
    Vec2 size, trim;
    float scale = 1;  // Pixels a unit.
    FIELDS(PackedSprite, page, rect, border, size, trim, scale)
};
struct PackedAtlas {
    // File names beside the atlas's own file; Read puts its folder in front.
    std::vector<std::string> pages;
    NamedList<PackedSprite> sprites;
    FIELDS(PackedAtlas, pages, sprites)
};

using Sprites = std::unordered_map<std::string, Sprite>;

struct Loaded {
    // Kept so that Load can tell the same atlas from another one under the same name.
    std::string path;
    Sprites sprites;
};

// A pointer to a sprite in here survives the loading of other atlases, as unordered_map doesn't
// move its elements, but not the replacing or unloading of its own.
std::unordered_map<std::string, Loaded> loaded;
std::set<std::string> reported;  // What was looked for in vain: one error line each is enough.
std::function<bool(const std::string&)> missingHandler;
unsigned version = 1;

Sprite Unpack(const PackedSprite& packed, const std::vector<std::shared_ptr<Texture>>& pages) {
    const auto& r = packed.rect;
    const auto& b = packed.border;
    // A border may be left out but not be partial. The scale has to be above zero because the
    // trimmed size is divided by it.
    if (r.size() != 4 || packed.page >= pages.size() || packed.scale <= 0 || (!b.empty() && b.size() != 4))
        throw JsonError({"", "a sprite is incomplete"});
    Sprite sprite{pages[packed.page], {r[0], r[1], r[2], r[3]}, packed.size};
    if (!b.empty())
        std::tie(sprite.left, sprite.top, sprite.right, sprite.bottom) = std::tie(b[0], b[1], b[2], b[3]);
    sprite.trimStart = packed.trim;
    // From pixels to units: a rect 64 by 32 pixels at scale 2 covers 32 by 16 units.
    sprite.trimSize = Vec2{r[2], r[3]} / packed.scale;
    sprite.margin = 1;
    return sprite;
}

// Gives a complete atlas or throws: one missing page or one faulty sprite fails the whole.
Sprites Read(const std::string& path) {
    const auto text = Resources::Read(path, ResourceKind::Atlas);
    if (!text) throw JsonError({"", "there is no such atlas"});
    const auto packed = Json::Read<PackedAtlas>(*text);
    // Keeps the slash: "Atlases/Home" gives "Atlases/". A path without one gives an empty folder,
    // since npos + 1 is 0.
    const std::string folder = path.substr(0, path.rfind('/') + 1);
    std::vector<std::shared_ptr<Texture>> pages;
    for (const std::string& page : packed.pages) {
        auto file = Resources::Read(folder + page, ResourceKind::Picture);
        pages.push_back(file ? Texture::Decode(std::move(*file)) : nullptr);
        if (!pages.back()) throw JsonError({page, "this page is missing or no picture"});
    }
    Sprites sprites;
    for (const auto& [spriteName, sprite] : packed.sprites)
        sprites.emplace(spriteName, Unpack(sprite, pages));
    return sprites;
}

void ReportOnce(const std::string& what, const std::string& line) {
    if (reported.insert(what).second) Log::Error(line);
}

}  // namespace

// Takes whatever is loaded under this name, from whichever path; the overload below reads anew
// when the path differs.
bool Load(std::string_view name) { return IsLoaded(name) || Load(name, "Atlases/" + std::string(name)); }

bool Load(std::string_view name, std::string_view path) {
    const auto known = loaded.find(std::string(name));
    if (known != loaded.end() && known->second.path == path) return true;
    try {
        // Read to the end before the store is touched, so an atlas already loaded under this name
        // outlasts a failure.
        Sprites sprites = Read(std::string(path));
        loaded[std::string(name)] = {std::string(path), std::move(sprites)};
    } catch (const std::exception& error) {
        ReportOnce(std::string(name), "atlas \"" + std::string(name) + "\": " + error.what());
        return false;
    }
    // Forgets the complaints that begin with this name. A later failure gets its line again, and
    // after an Unload, Find may load the atlas by itself once more.
    std::erase_if(reported, [name](const std::string& what) { return what.starts_with(name); });
    ++version;
    return true;
}

void Unload(std::string_view name) {
    if (loaded.erase(std::string(name)) > 0) ++version;
}

void UnloadAll() {
    loaded.clear();
    ++version;
}

bool IsLoaded(std::string_view name) { return loaded.contains(std::string(name)); }

// Once set, the handler takes the place of Find's own loading. It returns true when the atlas has
// been loaded by the time it returns.
void SetMissingHandler(std::function<bool(const std::string& atlas)> handler) {
    missingHandler = std::move(handler);
}

const Sprite* Find(const SpriteName& name) {
    if (name.IsEmpty()) return nullptr;
    auto atlas = loaded.find(name.atlas);
    if (atlas == loaded.end()) {
        // A faulty atlas isn't read anew for each sprite and frame, only when somebody loads it.
        const bool isHere =
            missingHandler ? missingHandler(name.atlas) : !reported.contains(name.atlas) && Load(name.atlas);
        // Looked up again, because the loading has changed the store since the first search.
        atlas = isHere ? loaded.find(name.atlas) : loaded.end();
    }
    if (atlas == loaded.end()) {
        // The same key as in Load, so a failure that was explained there doesn't get this second
        // line.
        ReportOnce(name.atlas, "atlas \"" + name.atlas + "\" is missing");
        return nullptr;
    }
    const auto sprite = atlas->second.sprites.find(name.name);
    if (sprite != atlas->second.sprites.end()) return &sprite->second;
    ReportOnce(name.Text(), "there is no sprite \"" + name.Text() + "\"");
    return nullptr;
}

bool Has(const SpriteName& name) {
    const auto atlas = loaded.find(name.atlas);
    return atlas != loaded.end() && atlas->second.sprites.contains(name.name);
}

unsigned Version() { return version; }

}  // namespace Atlases

Sprite Sprite::Whole(std::shared_ptr<Texture> texture) {
    // Measured before the texture is moved away below. One pixel counts as one unit here, and the
    // texture must not be null.
    const Vec2 size{float(texture->Width()), float(texture->Height())};
    return {std::move(texture), {0, 0, size.x, size.y}, size};
}

SpriteName::SpriteName(std::string_view atlasAndName) {
    // The last slash divides, so an atlas name may hold slashes itself: "Home/Icons/Star" is
    // "Star" in "Home/Icons". Without a slash the atlas stays empty.
    const auto slash = atlasAndName.rfind('/');
    if (slash == atlasAndName.npos) {
        name = atlasAndName;
        return;
    }
    atlas = atlasAndName.substr(0, slash);
    name = atlasAndName.substr(slash + 1);
}

const Sprite* SpriteFinder::Find(const SpriteName& name) {
    // A missing one is looked for again in every frame: a handler may have fetched its atlas meanwhile.
    if (found_ && version_ == Atlases::Version() && name_ == name) return found_;
    found_ = Atlases::Find(name);
    name_ = name;
    // Taken after the search, which may itself load an atlas. If that raises the version from 3 to
    // 4, noting 3 would make the next call search again for nothing.
    version_ = Atlases::Version();
    return found_;
}

void SpriteFinder::Expect(const SpriteName& name) {
    // Brings the search, and any loading it causes, forward from the first drawing.
    if (RendererState::Instance().willDraw) Find(name);
}
