#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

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
        std::string thing;        // Or a picture of the set, by code point,
        float size = 0;           // so many units wide,
        std::string over;         // on top of a drawing,
        std::optional<Vec2> at;   // with its centre here instead of in the middle.
        float scale = 1;          // Pixels a unit.
        std::vector<float> hue;   // From, to, turn: see Picture::TurnHues.
        std::vector<int> border;  // Left, top, right, bottom: what stretching leaves as it is.
        FIELDS(Source, svg, thing, size, over, at, scale, hue, border)
    };

    // Reads the source; its drawings lie in the folder content/drawings.
    Atlas(const std::filesystem::path& content, const std::filesystem::path& source);

    const std::string& Name() const { return name_; }
    std::set<std::string> Sprites() const;
    // Changes with everything that the finished atlas depends on.
    std::string Fingerprint() const;
    // Draws all sprites, arranges them on pages, and writes pages and index. Gives the files' names. With a
    // share of the pixels the sprites keep their size on the canvas.
    std::set<std::string> Write(const std::filesystem::path& folder, PictureSet& things, double share) const;

private:
    struct Sprite;
    Sprite Draw(const std::string& name, const Source& source, PictureSet& things) const;

    std::filesystem::path file_, drawings_;
    std::string name_;
    NamedList<Source> sources_;
};

}  // namespace packer
