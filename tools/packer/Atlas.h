#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Picture.h"
#include "engine/data/Fields.h"
#include "engine/objects/Geometry.h"

namespace packer {

class PictureSet;

// An atlas of content/atlases: which sprites it has, and how each comes about. Drawing them takes seconds,
// so the packer first asks for the fingerprint and draws only when that has changed.
//
//     {"scale": 1.5, "sprites": {
//         "ui_panel": {"svg": "parts.svg#ui_panel", "border": [60, 60, 60, 60]},
//         "100001": {"thing": "1f353", "size": 62, "over": "tile.svg#body", "at": [42, 42]},
//         "100002": {"like": "100001", "thing": "1f34b"}
//     }}
//
// "like" takes over what another sprite says; "scale" holds for all that don't say their own.
class Atlas {
public:
    // How a sprite comes about, as the source tells it.
    struct Source {
        std::string svg;          // A drawing, "panel.svg", or a part of a sheet, "parts.svg#ui_panel".
        std::string thing;        // Or a picture of the set, by code point, or a square drawing in its place,
        float size = 0;           // so many units wide,
        std::string over;         // on top of a drawing,
        std::optional<Vec2> at;   // with its centre here instead of in the middle.
        float scale = 1;          // Pixels a unit.
        std::vector<float> hue;   // From, to, turn: see Picture::TurnHues.
        float shadow = 0;         // How far down its soft shadow lies on the wall behind it.
        std::vector<int> border;  // Left, top, right, bottom: what stretching leaves as it is.
        float fit = 0;            // As an icon: made as large as a square of so many units holds,
        bool swatch = false;      // or the middle of it, which fills the square.
        // When it is neither: what puts it together, with so many pixels a unit.
        std::function<Picture(float scale)> draw;
        Vec2 drawnSize;
        FIELDS(Source, svg, thing, size, over, at, scale, hue, shadow, border, fit, swatch)
    };

    // Reads the source; its drawings lie in the folder content/drawings.
    Atlas(const std::filesystem::path& content, const std::filesystem::path& source);
    // An atlas that another source asks for, in the same form; the source's file is named for what is wrong.
    Atlas(const std::filesystem::path& content, const std::filesystem::path& source, std::string name,
          std::string text);

    // What a sprite says, on top of what the one says that it is like.
    static nlohmann::ordered_json Complete(const nlohmann::ordered_json& sprites, const std::string& name);

    // Adds a sprite that somebody else puts together, from what this text says.
    void Add(const std::string& name, Vec2 size, const std::string& from,
             std::function<Picture(float scale)> draw);

    const std::string& Name() const { return name_; }
    std::set<std::string> Sprites() const;
    // Changes with everything that the finished atlas depends on.
    std::string Fingerprint() const;
    // Draws all sprites, arranges them on pages, and writes pages and index. Gives the files' names. With a
    // share of the pixels the sprites keep their size on the canvas.
    std::set<std::string> Write(const std::filesystem::path& folder, PictureSet& things, double share) const;
    // Writes both forms that bundles have, for strong devices and for weak ones, each in a folder below.
    std::set<std::string> WriteForms(const std::filesystem::path& assets, const std::filesystem::path& folder,
                                     PictureSet& things) const;
    // One sprite alone, with its empty edge and so many pixels a unit.
    Picture Draw(const std::string& name, PictureSet& things, float scale) const;

private:
    struct Sprite;
    Picture FindThing(const std::string& thing, PictureSet& things, float side) const;
    Picture DrawWhole(const std::string& name, const Source& source, PictureSet& things, Vec2& size) const;
    Sprite Draw(const std::string& name, const Source& source, PictureSet& things) const;

    std::filesystem::path file_, drawings_;
    std::string name_, text_;
    float scale_ = 1;  // Of all sprites that don't say their own.
    NamedList<Source> sources_;
};

}  // namespace packer
