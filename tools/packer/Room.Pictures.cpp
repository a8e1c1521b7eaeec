/*
 * Draws a room's overview pictures and writes the templates and configs that place its things.
 * Write is the way in: it writes the room's atlases, measures the visible shape of each thing
 * once, and hands those shapes to the drawing, the templates and the view config, so that they
 * agree on where a thing stands. Positions are pixels with y pointing down until UnitsUp or a sign
 * change at the end turns them over. Things must have been measured before anything is placed,
 * because a thing's position means its hold point and not its corner.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "PictureSet.h"
#include "Room.h"
#include "Sources.h"
#include "engine/data/Json.h"
#include "home/formats/HomeViewConfig.h"

namespace fs = std::filesystem;
using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr float overlap = 2;         // Pictures side by side, so that no gap shines through.
constexpr Vec2 shadowSize{240, 60};  // The drawing's, whose dark part is as wide as what stands on it.
constexpr float shadowWidth = 180;
constexpr Vec2 cardSize{600, 335}, thumbnailSize{280, 156};
constexpr Vec2 cardPart{1360, 760};  // How much of the room is on them, and all of it on its blueprint.
constexpr Vec2 blueprintSize{1127, 681};

// Pixels of the picture in the units of templates, without the noise of the last digits.
Tree Units(Vec2 value) { return {std::lround(value.x) / 100.0, std::lround(value.y) / 100.0}; }
// Templates count y upwards, so the pixel offset (200, 50) becomes (2, -0.5).
Tree UnitsUp(Vec2 value) { return Units({value.x, -value.y}); }

}  // namespace

// What can be seen of a picture, without its shadows, in units from its upper left corner.
struct Room::Shape {
    Vec2 size;
    Rect seen;                  // Its y points down, as everything here.
    float left = 0, right = 0;  // Where it touches the ground.
    std::vector<Vec2> outline;  // Good enough for a finger.

    Shape() = default;
    // The picture may be drawn at a reduced scale; dividing by it brings the results back to full
    // pixels. The outline is made of 12 horizontal bands, each as wide as its widest solid part.
    Shape(const Picture& picture, float scale)
        : size{float(picture.Width()) / scale, float(picture.Height()) / scale} {
        constexpr int bands = 12;
        std::vector<Vec2> back;
        const auto [top, bottom] = Rows(picture);
        float from = size.x, to = 0;
        for (int band = 0; band < bands; ++band) {
            // Whole numbers share out the rows without gaps: 24 rows give 2 to each band. With
            // fewer than 12 rows some bands stay empty and are skipped below.
            const int begin = top + (bottom - top) * band / bands,
                      end = top + (bottom - top) * (band + 1) / bands;
            // Started anew for each band. After the loop they hold the lowest band, which is where
            // the thing touches the ground, and Shadow relies on that.
            left = size.x, right = 0;
            for (int y = begin; y < end; ++y) {
                const auto [first, last] = Solid(picture, y);
                if (first < last) left = std::min(left, first / scale), right = std::max(right, last / scale);
            }
            if (left >= right) continue;
            from = std::min(from, left), to = std::max(to, right);
            outline.insert(outline.end(), {{left, begin / scale}, {left, end / scale}});
            back.insert(back.end(), {{right, begin / scale}, {right, end / scale}});
        }
        // The left side was collected from top to bottom. Adding the right side from bottom to top
        // closes the ring without lines that cross.
        outline.insert(outline.end(), back.rbegin(), back.rend());
        seen = {from, top / scale, to - from, (bottom - top) / scale};
    }

    // What of it is at the place that it has in the room.
    Vec2 Hold(PieceWay way) const {
        // A covering is held by the middle of its whole picture, anything else by its visible
        // part. If that begins at (10, 20) and is 80 by 100, the thing stands on (50, 120) or
        // hangs from (50, 20).
        if (way == PieceWay::covers) return size / 2;
        return {seen.x + seen.width / 2, way == PieceWay::stands ? seen.y + seen.height : seen.y};
    }
    // Where its shadow lies on the floor.
    Rect Shadow() const {
        // Only 180 of the drawing's 240 pixels are dark, so the shadow is made wider than the
        // ground contact: 90 pixels of contact give a width of 120. A fifth of that is 24, which
        // the lower limit raises to 26, and 60% of the height lies above the ground line.
        const float width = (right - left) / shadowWidth * shadowSize.x;
        const float height = std::clamp(width / 5, 26.0f, 60.0f);
        return {(left + right - width) / 2, seen.y + seen.height - height * 0.6f, width, height};
    }

private:
    // The first solid pixel of a row, and the one behind the last.
    static std::pair<float, float> Solid(const Picture& picture, int y) {
        const std::uint32_t *row = picture.Row(y), *end = row + picture.Width();
        // The top byte is the alpha. Fainter pixels, such as a soft shadow in the picture itself,
        // don't count as part of the thing.
        const auto isSolid = [](std::uint32_t pixel) { return pixel >> 24 > 150; };
        const auto* first = std::find_if(row, end, isSolid);
        while (end > first && !isSolid(end[-1])) --end;
        // A row without solid pixels gives the picture's width twice. Callers recognise it by the
        // first number not being below the last.
        return {float(first - row), float(end - row)};
    }
    // The first row with something solid, and the one behind the last. For an empty picture both
    // are its height, so no band has rows.
    static std::pair<int, int> Rows(const Picture& picture) {
        const auto isEmpty = [&](int y) { return Solid(picture, y).first >= Solid(picture, y).second; };
        int top = 0, bottom = picture.Height();
        while (top < bottom && isEmpty(top)) ++top;
        while (bottom > top && isEmpty(bottom - 1)) --bottom;
        return {top, bottom};
    }
};

// Covers the room's text and its pictures, so a change to either gives another fingerprint.
std::string Room::Fingerprint() const { return Digest(text_ + pictures_->Fingerprint()); }

std::set<std::string> Room::Write(const fs::path& assets, PictureSet& things) const {
    std::set<std::string> files;
    if (places_.empty()) return files;  // Nobody can enter it yet.
    const auto writeAtlas = [&](const Atlas& atlas) {
        files.merge(atlas.WriteForms(assets, "SpriteAtlas/Remote/Room/" + atlas.Name(), things));
    };
    writeAtlas(*pictures_);
    writeAtlas(*icons_);
    const auto write = [&](const std::string& file, const std::string& text) {
        WriteFile(assets / file, text);
        files.insert(file);
    };
    // Measured once and shared by reference with the drawing functions below, so the card atlas
    // has to be written before this method returns.
    const Shapes shapes = Measure(things);
    Atlas card(content_, file_, fmt::format("UI{}", head_.resource), R"({"sprites": {}})");
    // The part of the room is scaled by its width: at scale 1 the share is 600 / 1360, about
    // 0.441, and 760 pixels of height become 335, as the card needs.
    card.Add("card", cardSize, text_, [&](float scale) {
        return DrawFurnished(shapes, things, cardPart, scale * cardSize.x / cardPart.x);
    });
    card.Add("Blueprint", blueprintSize, text_, [&](float scale) {
        return DrawBlueprint(DrawFurnished(shapes, things, Size(), scale * blueprintSize.x / Size().x));
    });
    writeAtlas(card);
    const std::string folder = fmt::format("RoomRes/Prefabs/Room/Room{0}/", head_.resource);
    write(fmt::format("{}room2d_Room{}.template.json", folder, head_.resource), MakeBackground(shapes));
    for (const Place& place : places_)
        for (const Thing& thing : place.things)
            write(folder + thing.id + ".template.json", MakeTemplate(place, thing, shapes));
    for (const auto& [part, text] : MakeViewConfig(shapes))
        write(fmt::format("RoomRes/Configs/Room/Room{}/{}_tile2.json", head_.resource, part), text);
    return files;
}

void Room::AddThumbnail(Atlas& atlas, PictureSet& things) const {
    if (head_.after != ofEvent || atlas.Name() != "UIRoomIconAtlas") return;
    // The function keeps this room and the picture set by reference, so both must outlive the
    // drawing of the atlas. Measuring happens inside it, so nothing is measured before the picture
    // is asked for.
    atlas.Add(fmt::format("ui_Thumbnail_{}", head_.resource), thumbnailSize, Fingerprint(),
              [this, &things](float scale) {
                  return DrawFurnished(Measure(things), things, cardPart,
                                       scale * thumbnailSize.x / cardPart.x);
              });
}

Room::Shapes Room::Measure(PictureSet& things) const {
    constexpr float scale = 0.5f;  // Enough to stand on the ground.
    const std::vector<const Thing*> all = Things();
    Shapes shapes;
    // Makes the entries before the threads start. They then only look up and fill existing ones;
    // inserting from several threads at once would corrupt the map.
    for (const Thing* thing : all) shapes[thing->id];
    InParallel(all.size(), [&](std::size_t i) {
        shapes.at(all[i]->id) = Shape(pictures_->Draw(all[i]->id, things, scale), scale);
    });
    return shapes;
}

// The room with the first piece at each place, as it looks from afar; without what only some players have.
Picture Room::DrawFurnished(const Shapes& shapes, PictureSet& things, Vec2 part, float share) const {
    std::vector<const Thing*> shown;
    for (const Thing& thing : background_) shown.push_back(&thing);
    for (const Place& place : places_) {
        if (!IsMain(place.node) || place.node.inside) continue;
        // What isn't a piece is passed over, so a place without pieces shows nothing but its
        // lights.
        const auto first = std::ranges::find(place.things, true, &Thing::isPiece);
        if (first != place.things.end()) shown.push_back(&*first);
        for (const auto& [other, light] : place.lights) shown.push_back(&light);
    }
    // The id settles equal orders. Without it, things of the same order could change places
    // between runs and so change the picture.
    std::ranges::sort(shown, {}, [](const Thing* thing) { return std::pair(thing->order, thing->id); });

    Picture card(int(std::lround(part.x * share)), int(std::lround(part.y * share)));
    // In whole pixels, so that no line shows between pictures side by side.
    const auto lay = [&](const Picture& picture, Vec2 corner, Vec2 size, bool isMirrored) {
        // The middle of the room falls on the middle of the card. With a part 1360 wide and a
        // share of 0.5, a corner 100 pixels right of the middle lands at 50 + 340 = 390.
        const Vec2 from = (corner - Middle()) * share + part * share / 2, to = from + size * share;
        // The left edge is rounded down and the right one up: 10.4 to 20.2 becomes 10 to 21.
        // Neighbours therefore overlap and never leave a gap.
        const float left = std::floor(from.x), width = std::ceil(to.x) - left;
        // A mirrored picture starts at its right edge and has a negative width.
        card.Lay(picture, isMirrored ? left + width : left, from.y, isMirrored ? -width : width,
                 to.y - from.y);
    };
    const Picture shadow = pictures_->Draw("shadow", things, share);
    for (const Thing* thing : shown) {
        const Shape& shape = shapes.at(thing->id);
        const Vec2 corner = thing->place - shape.Hold(thing->way);
        if (thing->way == PieceWay::stands)
            lay(shadow, corner + Vec2{shape.Shadow().x, shape.Shadow().y}, shape.Shadow().Size(), false);
        const Picture picture = pictures_->Draw(thing->id, things, share);
        // Each second picture is mirrored, so that equal edges meet. CoverParts does the same with
        // flipX, and the two must stay alike.
        for (int i = 0; i < thing->across; ++i)
            lay(picture, corner + Vec2{Aside(*thing, shape, i), 0}, shape.size, i % 2 == 1);
    }
    return card;
}

// White lines on blue paper, wherever the picture changes.
Picture Room::DrawBlueprint(const Picture& room) {
    constexpr int square = 32;  // Of the paper.
    const int width = room.Width(), height = room.Height();
    // Brightness from 0 to 1: the weights 3, 6 and 1 add up to 10, and 10 times 255 is 2550.
    // Points outside are moved to the nearest edge, so the border of the picture draws no line of
    // its own.
    const auto light = [&](int x, int y) {
        const std::uint32_t pixel = room.Row(std::clamp(y, 0, height - 1))[std::clamp(x, 0, width - 1)];
        return float((pixel >> 16 & 255) * 3 + (pixel >> 8 & 255) * 6 + (pixel & 255)) / 2550;
    };
    Picture drawn(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // A Sobel filter: the difference across the pixel, summed over three neighbouring rows
            // or columns with the weights 1, 2, 1. A sharp edge from black to white gives 4.
            const auto change = [&](int dx, int dy) {
                return light(x + dx + dy, y + dy + dx) - light(x - dx + dy, y - dy + dx) +
                       2 * (light(x + dx, y + dy) - light(x - dx, y - dy)) + light(x + dx - dy, y + dy - dx) -
                       light(x - dx - dy, y - dy - dx);
            };
            // Changes below 0.1 give no line, since 0.1 * 2.2 - 0.22 is 0; from about 0.51 on the
            // line has its full strength of 0.9.
            const float line = std::clamp(std::hypot(change(1, 0), change(0, 1)) * 2.2f - 0.22f, 0.0f, 0.9f);
            const float paper = x % square == 0 || y % square == 0 ? 0.1f : 0;
            // The stronger of line and grid counts, not their sum, so lines don't brighten where
            // they cross the paper's squares.
            const Colour colour = Mix(Colour::Hex(0x3A6FB0), Colour(), std::max(line, paper));
            drawn.Row(y)[x] = 0xFF000000 | std::uint32_t(colour.r * 255) << 16 |
                              std::uint32_t(colour.g * 255) << 8 | std::uint32_t(colour.b * 255);
        }
    return drawn;
}

// How far from the middle of all its pictures this one lies.
float Room::Aside(const Thing& thing, const Shape& shape, int number) {
    // Three pictures of width 102 lie at -100, 0 and 100, because each gives up 2 pixels to the
    // overlap; two of them lie at -50 and 50.
    return (float(number) - float(thing.across - 1) / 2) * (shape.size.x - overlap);
}

// ---- Templates ----

Tree Room::Sprite(const std::string& name, const Thing& thing) const {
    return {{"sprite", fmt::format("{}/{}", head_.resource, name)}, {"order", thing.order}};
}

std::string Room::MakeBackground(const Shapes& shapes) const {
    Tree parts = Tree::array();
    for (const Thing& thing : background_)
        for (Tree& part : CoverParts(thing, shapes.at(thing.id))) parts.push_back(std::move(part));
    return Tree{{"children", parts}}.dump();
}

std::string Room::MakeTemplate(const Place& place, const Thing& thing, const Shapes& shapes) const {
    Tree parts = thing.way == PieceWay::covers ? CoverParts(thing, shapes.at(thing.id))
                                               : Tree::array({HeldPart(place, thing, shapes)});
    // Lights start inactive. They bear their id as name, by which RowOf refers to them in
    // partShowByOtherNode; PartsOf lists the same names, so a change here has to be made there
    // too.
    for (const auto& [other, light] : place.lights)
        parts.push_back({{"name", light.id},
                         {"active", false},
                         {"at", UnitsUp(light.place - Middle())},
                         {"SpriteRenderer", Sprite(light.id, light)}});
    return Tree{{"children", parts}}.dump();
}

// Begins where it stands or hangs, so that animations can squeeze and turn it there.
Tree Room::HeldPart(const Place& place, const Thing& thing, const Shapes& shapes) const {
    const Shape& shape = shapes.at(thing.id);
    const auto held = [&](const char* name, const Thing& shown, Tree picture) -> Tree {
        // Relative to the point where the thing of this place is held, which is the origin of part
        // "01". A match has a place and a hold of its own, so it may lie beside the picture it
        // replaces.
        const Vec2 corner = shown.place - thing.place - shapes.at(shown.id).Hold(shown.way);
        return {{"name", name},
                {"at", UnitsUp(corner + shapes.at(shown.id).size / 2)},
                {"SpriteRenderer", std::move(picture)}};
    };
    Tree picture = Sprite(thing.id, thing), parts = Tree::array(), pictures = Tree::array();
    // A sprite's own origin is its middle, while the outline counts from the upper left corner.
    for (const Vec2 corner : shape.outline) picture["outline"].push_back(UnitsUp(corner - shape.size / 2));
    if (thing.way == PieceWay::stands) parts.push_back(MakeShadow(thing, shape));
    pictures.push_back(held(ownPicture, thing, picture));
    // The matching pictures lie beside the own one and start inactive, so that only one shows at
    // first. MatchesOf names which belongs to which piece of the other place.
    for (const auto& [other, match] : place.matches) {
        pictures.push_back(held(match.id.c_str(), match, Sprite(match.id, match)));
        pictures.back()["active"] = false;
    }
    parts.push_back({{"name", "Thing"}, {"children", pictures}});
    return {{"name", "01"}, {"at", UnitsUp(thing.place - Middle())}, {"children", parts}};
}

Tree Room::MakeShadow(const Thing& thing, const Shape& shape) const {
    const Rect shadow = shape.Shadow();
    Tree picture = Sprite("shadow", thing);
    // One drawing serves for all things, so its size has to be given and stretches it to the width
    // of this one.
    picture["size"] = Units(shadow.Size());
    return {{"name", "Shadow"},
            {"at", UnitsUp(shadow.Center() - shape.Hold(thing.way))},
            {"SpriteRenderer", picture}};
}

// What covers a surface lies there in parts side by side. The part of the piece before it lies below each,
// until it has come over that.
Tree Room::CoverParts(const Thing& thing, const Shape& shape) const {
    Tree parts = Tree::array();
    for (int i = 0; i < thing.across; ++i) {
        // PartsOf counts the same names from 01 on.
        const std::string name = fmt::format("0{}", i + 1);
        Tree picture = Sprite(thing.id, thing), layers = Tree::array();
        if (i % 2 == 1) picture["flipX"] = true;
        Tree before = picture;
        // The layer for the piece before keeps the order and mirroring of this part but names no
        // picture. What isn't a piece gets no such layer.
        before.erase("sprite");
        if (thing.isPiece)
            layers.push_back({{"name", "last"}, {"active", false}, {"SpriteRenderer", before}});
        layers.push_back({{"name", name}, {"SpriteRenderer", picture}});
        parts.push_back({{"name", name},
                         {"at", UnitsUp(thing.place + Vec2{Aside(thing, shape, i), 0} - Middle())},
                         {"children", layers}});
    }
    return parts;
}

// ---- How the game finds them ----

std::map<std::string, std::string> Room::MakeViewConfig(const Shapes& shapes) const {
    // Four configs with one entry for each place, in the same order. The references taken in the
    // loop hold because each list of nodes grows only once per round, before they are used.
    BaseCfg base;
    OffsetCfg offsets;
    OldFurCfg old;
    AnimCfg moves;
    for (const Place& place : places_) {
        const std::int64_t id = place.node.id;
        BaseNodeCfg& node = base.nodes.emplace_back(BaseNodeCfg{.id = id, .renderQueue = place.node.order});
        OffsetNodeCfg& offset = offsets.nodes.emplace_back(OffsetNodeCfg{.id = id});
        OldFurNodeCfg& before = old.nodes.emplace_back(OldFurNodeCfg{.id = id});
        AnimNodeCfg& move = moves.nodes.emplace_back(AnimNodeCfg{.id = id});
        for (const Thing& thing : place.things) {
            Vec2 at = thing.place - Middle();
            // A thing's place is its hold point, but the offset means the middle of what is seen.
            // Something 80 high that stands 60 below the room's middle gets y = 20, written as -20
            // because the config counts upwards.
            if (thing.way == PieceWay::stands) at.y -= shapes.at(thing.id).seen.height / 2;
            if (thing.way == PieceWay::hangs) at.y += shapes.at(thing.id).seen.height / 2;
            node.items.push_back({thing.id});
            // The entry with the empty name is for the piece by itself, the others are for when
            // the named piece is there. These need Check to have passed, since a name that
            // FindPiece doesn't know would be dereferenced.
            std::vector<OffsetInfoCfg> middles{{"", {std::round(at.x), -std::round(at.y)}}};
            for (const auto& [other, middle] : place.node.middles)
                middles.push_back({FindPiece(other)->id, {middle.x - Middle().x, Middle().y - middle.y}});
            offset.items.push_back({thing.id, middles});
            if (!thing.isPiece) before.items.push_back({thing.id, true});
            AnimItemCfg& item = move.items.emplace_back(
                AnimItemCfg{thing.id, std::string(PieceWayNames[std::size_t(thing.way)])});
            for (const PieceEffect& effect : thing.effects)
                item.effects.push_back(effect.Record(shapes.at(thing.id).Hold(thing.way), thing.order));
        }
    }
    return {{"Base", Json::Write(base)},
            {"Offset", Json::Write(offsets)},
            {"OldFur", Json::Write(old)},
            {"Anim", Json::Write(moves)}};
}

}  // namespace packer
