/*
 * Makes all that a set of tiles needs from one source file: an atlas of its faces, pictures for
 * two shared atlases and a row in the home table. The constructor reads and checks the source
 * before it builds the atlas of faces, from which DrawIcon and DrawPile later take their tiles.
 * AddPictures only registers drawing functions under names, and AddRow writes the same names into
 * the table, so PictureName and CardName are what ties the two together.
 */
#include "TileSet.h"

#include <fmt/format.h>

#include <array>
#include <nlohmann/json.hpp>
#include <set>

#include "Sources.h"
#include "engine/data/Json.h"
#include "home/formats/HomeTable.h"
#include "ui/UINameConst.h"

using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

// Each thing gets one number in either row: with 20 things, faces are 100001 to 100020 and cards
// 120001 to 120020. Sets that are won start above the faces.
constexpr int firstFace = 100001, firstCard = 120001;
constexpr std::size_t faceCount = 20;
constexpr int firstWonSet = 100101;  // Lower numbers are resources and faces.
constexpr float pixelsPerUnit = 1.25;
constexpr Vec2 tileSize{104, 124}, iconSize{64, 64}, pileSize{244, 218}, cardSize{268, 268};

// The things on their tiles, as atlases say it.
std::string FacesOf(const std::vector<std::string>& things) {
    Tree sprites = {{"mask", {{"svg", "tile.svg#mask"}}},
                    {"mask2", {{"svg", "tile.svg#mask2"}}},
                    {"shadow", {{"svg", "tile.svg#shadow"}}}};
    for (std::size_t i = 0; i < things.size(); ++i) {
        // The place is half of tileSize, 104 by 124.
        const Tree face = {{"thing", things[i]}, {"size", 77}, {"at", {52, 62}}};
        for (const auto& [first, body] : {std::pair(firstFace, "body"), std::pair(firstCard, "card")}) {
            // The reference holds only until the next sprite is added, because ordered_json keeps
            // its members in a vector that may move.
            Tree& sprite = sprites[std::to_string(std::size_t(first) + i)] = face;
            sprite["over"] = fmt::format("tile.svg#{}", body);
        }
    }
    return Tree{{"scale", pixelsPerUnit}, {"sprites", sprites}}.dump();
}

std::string PictureName(int id) { return fmt::format("tiles_{}", id); }
std::string CardName(int id) { return fmt::format("tiles_{}_card", id); }

}  // namespace

TileSet::TileSet(const std::filesystem::path& content, const std::filesystem::path& source)
    : text_(ReadJson(source)), head_(ReadRecord<Head>(source)) {
    // Has to come before the atlas is made, which counts on the right number of things.
    if (const std::string wrong = WrongWith(); !wrong.empty()) throw Refused(source, "", wrong);
    faces_.emplace(content, source, fmt::format("Tiles{}", head_.id), FacesOf(head_.things));
}

std::string TileSet::WrongWith() const {
    if (head_.type != 0 && head_.id < firstWonSet)
        return fmt::format("id: sets that are won begin at {}", firstWonSet);
    // Both counts are needed: 20 things with one twice make a set of 19, and 21 with one twice
    // make a set of 20.
    if (std::set(head_.things.begin(), head_.things.end()).size() != faceCount ||
        head_.things.size() != faceCount)
        return fmt::format("things: needs {} different ones", faceCount);
    return {};
}

// The same name stands for the small icon in one atlas and for the pile in the other. The
// functions hold `this` and a reference to `things`, so both must stay where they are for as long
// as the atlas may call them.
void TileSet::AddPictures(Atlas& atlas, PictureSet& things) const {
    if (atlas.Name() == "UICommonAtlas")
        atlas.Add(PictureName(head_.id), iconSize, text_,
                  [this, &things](float scale) { return DrawIcon(things, scale); });
    if (atlas.Name() != "UIDecorationMainAtlas") return;
    atlas.Add(PictureName(head_.id), pileSize, text_,
              [this, &things](float scale) { return DrawPile(things, scale); });
    atlas.Add(CardName(head_.id), cardSize, text_, [this](float scale) { return DrawCard(scale); });
}

// Two of its tiles, since it stands for any of them.
Picture TileSet::DrawIcon(PictureSet& things, float scale) const {
    const Vec2 shown = tileSize * 0.42f;
    Picture icon(int(iconSize.x * scale), int(iconSize.y * scale));
    const auto lay = [&](int face, Vec2 at) {
        icon.Lay(faces_->Draw(std::to_string(face), things, scale), at.x * scale, at.y * scale,
                 shown.x * scale, shown.y * scale);
    };
    // A tile is shown at 43.68 by 52.08, so the second face lies at the upper right, from x =
    // 20.32, and the first at the lower left, from y = 11.92. They overlap, and the one laid last
    // is in front.
    lay(firstFace + 1, {iconSize.x - shown.x, 0});
    lay(firstFace, {0, iconSize.y - shown.y});
    return icon;
}

// Some of its tiles as they lie on a board, the first face in front.
Picture TileSet::DrawPile(PictureSet& things, float scale) const {
    constexpr std::array<Vec2, 5> places{{{28, 0}, {112, 0}, {4, 62}, {136, 62}, {70, 76}}};
    Picture pile(int(pileSize.x * scale), int(pileSize.y * scale));
    const Picture shadow = faces_->Draw("shadow", things, scale);
    for (std::size_t i = 0; i < places.size(); ++i) {
        const Vec2 at = places[i] * scale;
        // Counts down, since later tiles cover earlier ones: the first place gets face 100005 and
        // the last 100001.
        const std::string face = std::to_string(std::size_t(firstFace) + places.size() - 1 - i);
        const Picture tile = faces_->Draw(face, things, scale);
        // Laid just before its own tile, so that it falls on the tiles that already lie there but
        // not on this one.
        pile.Lay(shadow, at.x - 16 * scale, at.y - 4 * scale, shadow.Width(), shadow.Height());
        pile.Lay(tile, at.x, at.y, tile.Width(), tile.Height());
    }
    return pile;
}

// The card in its colour, lighter where the tiles lie.
Picture TileSet::DrawCard(float scale) const {
    Picture card(int(cardSize.x * scale), int(cardSize.y * scale));
    const double width = card.Width(), height = card.Height();
    cairo_t* context = cairo_create(card.Surface());
    cairo_pattern_t* light =
        cairo_pattern_create_radial(width / 2, height * 0.4, 0, width / 2, height * 0.4, width * 0.75);
    // Moves each part of the colour towards 1 by the share `white`: 0.5 with 0.72 becomes 0.86,
    // and with 0 it stays 0.5.
    const auto mix = [&](double at, double white) {
        const auto part = [&](float value) { return value + (1 - value) * white; };
        cairo_pattern_add_color_stop_rgb(light, at, part(head_.colour.r), part(head_.colour.g),
                                         part(head_.colour.b));
    };
    mix(0, 0.72);
    // The plain colour also fills what lies beyond the circle, as cairo continues a radial
    // gradient with its last stop.
    mix(1, 0);
    cairo_set_source(context, light);
    cairo_paint(context);
    // Whoever creates a pattern or a context in cairo has to give it back; the context holds a
    // reference of its own to its source.
    cairo_pattern_destroy(light);
    cairo_destroy(context);
    card.RoundCorners(26 * scale);
    return card;
}

// Sets of type 0 get no preview. The icon and the picture share a name, and the atlas decides
// which of them is seen.
void TileSet::AddRow(HomeTable& table) const {
    table.tile.push_back({.id = head_.id,
                          .type = head_.type,
                          .styleID = faces_->Name(),
                          .iconID = PictureName(head_.id),
                          .picID = PictureName(head_.id),
                          .backgroudID = CardName(head_.id),
                          .spinPreview = head_.type == 0 ? "" : UINameConst::UINewTilePreview});
}

}  // namespace packer
