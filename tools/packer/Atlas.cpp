/*
 * Turns the text of an atlas into sources, and these into pages of pixels with an index. The
 * constructor resolves what sprites take from each other and gathers their faults, and Add appends
 * sprites drawn by others. Write then draws each source in parallel, trims and pads it, has the
 * places arranged, copies the pixels there and notes them in the index. Adding has to be over
 * before Fingerprint or Write is called, since both go by the text and the sources gathered so
 * far.
 */
#include "Atlas.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <vector>

#include "Drawing.h"
#include "Pages.h"
#include "PictureSet.h"
#include "Sources.h"
#include "engine/data/Json.h"

using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr int largestPage = 2048;
constexpr int padding = 2;  // Empty pixels around each sprite, so that filtering never reaches a neighbour.

// Looks anywhere in the name, not just at its end, as the part of a sheet may follow:
// "parts.svg#ui_panel".
bool IsDrawing(const std::string& name) { return name.find(".svg") != std::string::npos; }

}  // namespace

// A drawn sprite.
struct Atlas::Sprite {
    Vec2 size;              // In canvas units, with its empty edge.
    int left = 0, top = 0;  // Pixels of that edge that were cut off.
    Page page;              // The rest, in the middle of its padding.

    // Its entry in the index that the game reads.
    Tree Entry(const Source& source, const Place& place) const {
        // The place includes the padding and the rectangle doesn't: a place at 10, 10 that is 34
        // wide and high gives [12, 12, 30, 30].
        Tree entry = {
            {"page", place.page},
            {"rect",
             {place.x + padding, place.y + padding, place.width - 2 * padding, place.height - 2 * padding}},
            {"size", {size.x, size.y}}};
        if (source.scale != 1) entry["scale"] = source.scale;
        if (!source.border.empty()) entry["border"] = source.border;
        // Pixels become canvas units: 6 pixels cut off at a scale of 1.5 are 4 units. Sprites with
        // a border are not trimmed, so they have no such entry.
        if (left || top) entry["trim"] = {left / source.scale, top / source.scale};
        return entry;
    }
};

namespace {

// What the forms of its members don't say.
void Check(const Atlas::Source& source) {
    // Just one of the two: the test fails when both are empty and when both are given. Sprites
    // that come through Add have neither, and don't pass through here.
    Require(source.svg.empty() != source.thing.empty(), "needs either \"svg\" or \"thing\"");
    Require(source.thing.empty() || source.size > 0, "a thing needs a \"size\"");
    Require(source.scale > 0, "scale: must be above 0");
    Require(source.hue.empty() || source.hue.size() == 3, "hue: needs [from, to, turn]");
    Require(source.border.empty() || source.border.size() == 4, "border: needs [left, top, right, bottom]");
}

}  // namespace

Tree Atlas::Complete(const Tree& sprites, const std::string& name) {
    std::set<std::string> family;
    Tree all = Tree::object();
    // Goes from the sprite to the one it is like, and on until one is like nobody. `all` holds
    // what the nearer ones have said.
    for (std::string next = name; !next.empty();) {
        Require(sprites.contains(next), "like: there is no sprite \"" + next + "\"");
        // A name that comes up twice would keep the loop going for ever, as when two sprites are
        // like each other.
        Require(family.insert(next).second, "like: leads round in a circle");
        Tree one = sprites[next];
        if (!one.is_object()) return one;
        next = one.contains("like") && one["like"].is_string() ? one["like"] : Tree("");
        one.erase("like");
        // Nearer words win: when "100002" says only its thing and is like "100001", it keeps its
        // own thing and takes over size, drawing and centre.
        one.update(all);
        all = one;
    }
    return all;
}

Atlas::Atlas(const std::filesystem::path& content, const std::filesystem::path& source)
    : Atlas(content, source, source.stem(), ReadJson(source)) {}

Atlas::Atlas(const std::filesystem::path& content, const std::filesystem::path& source, std::string name,
             std::string text)
    : file_(source), drawings_(content / "drawings"), name_(std::move(name)), text_(std::move(text)) {
    // Reads the member, as the parameter has been moved away.
    Tree atlas = Tree::parse(text_);
    if (!atlas.is_object()) throw Refused(file_, "", "needs its \"sprites\"");
    const Tree sprites = atlas.value("sprites", Tree::object()), scale = atlas.value("scale", Tree(1));
    // Known members are taken out, so whatever is left below is unknown.
    atlas.erase("sprites"), atlas.erase("scale");
    if (!sprites.is_object()) throw Refused(file_, "sprites", "named values in braces are expected");
    if (!scale.is_number()) throw Refused(file_, "scale", "a number is expected");
    if (!atlas.empty()) throw Refused(file_, atlas.begin().key(), "is not known here");
    scale_ = scale.get<float>();

    // Faults are gathered over all sprites, so one run tells of them together.
    Refused refused;
    for (const auto& [name, node] : sprites.items()) {
        refused.Gather(file_, name, [&] {
            // The atlas's scale is set before reading, and a sprite's own scale replaces it.
            Source sprite{.scale = scale_};
            Json::Read(Complete(sprites, name).dump(), &sprite, TypeOf<Source>(), {.unknownIsFault = true});
            Check(sprite);
            sources_.emplace_back(name, std::move(sprite));
        });
    }
    refused.ThrowIfAny();
}

void Atlas::Add(const std::string& name, Vec2 size, const std::string& from,
                std::function<Picture(float scale)> draw) {
    // The fingerprint is made of this text, so `from` must change whenever the drawn picture
    // would; otherwise the packer takes the atlas for unchanged.
    text_ += name + from;
    sources_.emplace_back(name, Source{.scale = scale_, .draw = std::move(draw), .drawnSize = size});
}

std::set<std::string> Atlas::Sprites() const {
    std::set<std::string> names;
    for (const auto& [name, source] : sources_) names.insert(name);
    return names;
}

std::string Atlas::Fingerprint() const {
    std::string all = text_;
    std::set<std::string> drawings;
    // Sheets are noted without the part, so one that serves many sprites is read once. A thing
    // given by code point counts through the text alone.
    for (const auto& [name, source] : sources_)
        for (const std::string& drawing : {source.svg, source.over, source.thing})
            if (IsDrawing(drawing)) drawings.insert(drawing.substr(0, drawing.find('#')));
    // The set has its own order, so the digest doesn't depend on which sprite names a drawing
    // first. A drawing that isn't there adds nothing here.
    for (const std::string& drawing : drawings)
        if (std::filesystem::exists(drawings_ / drawing)) all += ReadFile(drawings_ / drawing);
    return Digest(all);
}

namespace {

// Cuts off empty rows and columns, and tells how many on the left and above.
Picture Trim(const Picture& picture, int& left, int& top) {
    int right = 0, bottom = 0;
    // Starts beyond the far edges, so that the first visible pixel sets both. Right and bottom are
    // exclusive: colour in columns 3 to 6 gives left 3, right 7 and a width of 4.
    left = picture.Width(), top = picture.Height();
    for (int y = 0; y < picture.Height(); ++y) {
        const std::uint32_t* row = picture.Row(y);
        for (int x = 0; x < picture.Width(); ++x) {
            if (!(row[x] >> 24)) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    }
    // Nothing visible was found. One empty pixel is kept, so that the picture still has a size.
    if (right == 0) left = top = 0, right = bottom = 1;
    Picture kept(right - left, bottom - top);
    for (int y = 0; y < kept.Height(); ++y)
        std::copy_n(picture.Row(y + top) + left, kept.Width(), kept.Row(y));
    // The pixels were written past Cairo, which has to be told before it draws with this surface.
    cairo_surface_mark_dirty(kept.Surface());
    return kept;
}

// The picture without its empty edge, in the middle of a square that holds all of it; or its own middle,
// which fills the square.
Picture Fit(const Picture& picture, int side, bool isSwatch) {
    int left, top;
    const Picture kept = Trim(picture, left, top);
    const double width = kept.Width();
    // What lies on the ground is seen a little more from above, or too little of it would be seen.
    const double height = isSwatch ? kept.Height() : std::max<double>(kept.Height(), width / 2.6);
    // The shorter side of a swatch fills the square and the rest hangs over; otherwise the longer
    // side fits. A flat thing of 260 by 50 counts as 100 high, so in a square of 100 it becomes
    // 100 wide and about 38 high instead of 19.
    const double scale = double(side) / (isSwatch ? std::min(width, height) : std::max(width, height));
    Picture square(side, side);
    // Walls have most to show above the floor.
    const double up = (side - height * scale) * (isSwatch ? 0.72 : 0.5);
    // Offsets may be negative for a swatch. If it is 200 high in a square of 100, it starts at
    // -72: 72 pixels are cut off above and 28 below.
    square.Lay(kept, (side - width * scale) / 2, up, width * scale, height * scale);
    if (isSwatch) square.RoundCorners(side / 6.0);
    return square;
}

// From premultiplied, alpha highest, to straight with red lowest.
std::uint32_t Straight(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 0) return 0;
    const auto part = [&](int shift) {
        // Half of alpha is added to round to the nearest: 64 at an alpha of 128 gives 16384 / 128
        // = 128. The limit catches a colour that is above its alpha.
        return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u);
    };
    return alpha << 24 | part(0) << 16 | part(8) << 8 | part(16);
}

// The mean colour of the coloured pixels around a place, without alpha; 0 when there are none.
std::uint32_t ColourAround(const Page& page, int x, int y) {
    std::uint32_t sums[3] = {}, count = 0;
    for (int nearY = std::max(y - 1, 0); nearY <= std::min(y + 1, page.height - 1); ++nearY) {
        for (int nearX = std::max(x - 1, 0); nearX <= std::min(x + 1, page.width - 1); ++nearX) {
            const std::uint32_t near = page.At(nearX, nearY);
            // Empty pixels add nothing to the sums, so only the count has to leave them out.
            for (int i = 0; i < 3; ++i) sums[i] += near >> 8 * i & 255;
            if (near) ++count;
        }
    }
    return count ? sums[2] / count << 16 | sums[1] / count << 8 | sums[0] / count : 0;
}

// Spreads the colour of the edges into empty pixels: filtering mixes it in where a sprite ends, and would
// pull a dark rim out of black.
void SpreadEdges(Page& page) {
    for (int step = 0; step < padding; ++step) {
        // Reads from a copy, so that colour moves one pixel a step. In the page itself, pixels
        // just filled would feed the next ones, and colour would run along the rows. As many steps
        // as the padding is wide reach its outer edge.
        const Page before = page;
        for (int y = 0; y < page.height; ++y)
            for (int x = 0; x < page.width; ++x)
                if (!before.At(x, y)) page.At(x, y) = ColourAround(before, x, y);
    }
}

// The colour of a pixel that can hardly be seen is rounded to anything, and the encoder would carry that over
// to its neighbours. So it takes their mean colour, as far as they can be seen.
std::uint32_t Faint(const Picture& picture, int x, int y) {
    std::uint32_t sums[4] = {};
    for (int nearY = std::max(y - 1, 0); nearY <= std::min(y + 1, picture.Height() - 1); ++nearY)
        for (int nearX = std::max(x - 1, 0); nearX <= std::min(x + 1, picture.Width() - 1); ++nearX)
            for (int i = 0; i < 4; ++i) sums[i] += picture.Row(nearY)[nearX] >> 8 * i & 255;
    // Premultiplied colours already weigh by alpha, so their sum over the sum of alphas is the
    // mean. A pixel with alpha 1 and blue 1 would alone become 255; beside one with alpha 199 and
    // blue 99 it becomes 100 * 255 / 200 = 127. The pixel's own alpha must be above 0, or this
    // could divide by zero.
    const auto part = [&](int i) { return std::min(sums[i] * 255 / sums[3], 255u); };
    return (picture.Row(y)[x] & 0xFF000000) | part(0) << 16 | part(1) << 8 | part(2);
}

// Finished pixels with the empty ones around them.
Page Finish(const Picture& picture) {
    constexpr std::uint32_t faint = 64;
    Page page(picture.Width() + 2 * padding, picture.Height() + 2 * padding);
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            const std::uint32_t pixel = picture.Row(y)[x], alpha = pixel >> 24;
            page.At(x + padding, y + padding) =
                alpha > 0 && alpha < faint ? Faint(picture, x, y) : Straight(pixel);
        }
    // Comes after the conversion, which leaves invisible pixels at 0: that is how the empty ones
    // are told apart.
    SpreadEdges(page);
    return page;
}

}  // namespace

Picture Atlas::FindThing(const std::string& thing, PictureSet& things, float side) const {
    if (!IsDrawing(thing)) return things.Find(thing);
    const Drawing drawing(drawings_, thing, things);
    Picture picture(int(std::ceil(side)), int(std::ceil(side)));
    // A drawing is made at the very size that is wanted, while a picture of the set comes as it is
    // and is scaled when it is laid. The scale follows from the width, so the drawing has to be
    // square.
    drawing.DrawOn(picture, picture.Width() / drawing.Width());
    return picture;
}

// Gives its size in canvas units, too.
Picture Atlas::DrawWhole(const std::string& name, const Source& source, PictureSet& things,
                         Vec2& size) const {
    // Such a sprite is finished by its own function: hue, shadow and the limit of a page are not
    // applied here.
    if (source.draw) {
        size = source.drawnSize;
        return source.draw(source.scale);
    }
    // The canvas of a thing that lies on no drawing is its own square.
    size = {source.size, source.size};
    std::optional<Drawing> drawing;
    if (const std::string& file = source.thing.empty() ? source.svg : source.over; !file.empty()) {
        drawing.emplace(drawings_, file, things);
        size = {float(drawing->Width()), float(drawing->Height())};
    }
    // The small amount taken off keeps rounding errors from adding an empty column: 63.0001 stays
    // 63, while 63.4 becomes 64.
    const int width = int(std::ceil(size.x * source.scale - 0.001f));
    const int height = int(std::ceil(size.y * source.scale - 0.001f));
    if (std::max(width, height) + 2 * padding > largestPage)
        throw Refused(file_, name, fmt::format("is larger than a page of {0} x {0} pixels", largestPage));

    Picture picture(width, height);
    if (drawing) drawing->DrawOn(picture, source.scale);
    if (!source.thing.empty()) {
        const float side = source.size * source.scale;
        const Picture thing = FindThing(source.thing, things, side);
        if (thing.IsEmpty()) throw Refused(file_, name, "there is no thing \"" + source.thing + "\"");
        // The centre is given in units and laid out in pixels: with [42, 42], a size of 62 and a
        // scale of 1.5, the side is 93 and the left edge is at 63 - 46.5 = 16.5.
        const Vec2 at = source.at.value_or(size / 2) * source.scale;
        picture.Lay(thing, at.x - side / 2, at.y - side / 2, side, side);
    }
    // Hues are turned before the shadow is cast, so the shadow keeps its own colour.
    if (!source.hue.empty()) picture.TurnHues(source.hue[0], source.hue[1], source.hue[2]);
    if (source.shadow > 0) picture.CastShadow(int(source.shadow * source.scale));
    return picture;
}

Picture Atlas::Draw(const std::string& name, PictureSet& things, float scale) const {
    // A copy, so that another scale leaves the atlas as it is. The name has to be one of
    // Sprites(), as the result of the search is used unchecked.
    Source source = std::ranges::find(sources_, name, &NamedList<Source>::value_type::first)->second;
    source.scale = scale;
    Vec2 size;
    return DrawWhole(name, source, things, size);
}

Atlas::Sprite Atlas::Draw(const std::string& name, const Source& source, PictureSet& things) const {
    Sprite sprite;
    Picture picture = DrawWhole(name, source, things, sprite.size);
    if (source.fit > 0) {
        picture = Fit(picture, int(source.fit * source.scale), source.swatch);
        sprite.size = {source.fit, source.fit};
    }
    // A border counts from the outer edge of the whole picture, so cutting that edge off would
    // shift what it protects.
    if (source.border.empty()) picture = Trim(picture, sprite.left, sprite.top);
    sprite.page = Finish(picture);
    return sprite;
}

std::set<std::string> Atlas::Write(const std::filesystem::path& folder, PictureSet& things,
                                   double share) const {
    auto sources = sources_;
    // Only pixels a unit change: a scale of 1.5 becomes 0.75 with a share of 0.5, while sizes in
    // units stay. This works on a copy, as WriteForms calls for one form after the other.
    for (auto& [name, source] : sources) source.scale *= float(share);
    std::vector<Sprite> sprites(sources.size());
    // The drawing threads share `things`, but each fills its own sprite.
    InParallel(sprites.size(),
               [&](std::size_t i) { sprites[i] = Draw(sources[i].first, sources[i].second, things); });

    // Places, sprites and sources share one order, and the loop below matches them by index.
    // Arrange fills in the page and the position.
    std::vector<Place> places;
    for (const Sprite& sprite : sprites) places.push_back({sprite.page.width, sprite.page.height});
    std::vector<Page> pages;
    for (const PageSize& size : Arrange(places, largestPage)) pages.emplace_back(size.width, size.height);

    Tree index = {{"pages", Tree::array()}, {"sprites", Tree::object()}};
    for (std::size_t i = 0; i < sprites.size(); ++i) {
        const Place& place = places[i];
        const Sprite& sprite = sprites[i];
        for (int y = 0; y < place.height; ++y)
            std::copy_n(&sprite.page.At(0, y), place.width, &pages[place.page].At(place.x, place.y + y));
        index["sprites"][sources[i].first] = sprite.Entry(sources[i].second, place);
    }

    std::set<std::string> files;
    // All names are in the index before the threads start, so they only look them up.
    for (std::size_t i = 0; i < pages.size(); ++i) {
        index["pages"].push_back(fmt::format("{}.{}.webp", name_, i));
        files.insert(index["pages"].back());
    }
    InParallel(pages.size(), [&](std::size_t i) {
        WriteFile(folder / index["pages"][i].get<std::string>(), pages[i].ToWebP());
    });
    WriteFile(folder / (name_ + ".atlas.json"), index.dump());
    files.insert(name_ + ".atlas.json");
    return files;
}

std::set<std::string> Atlas::WriteForms(const std::filesystem::path& assets,
                                        const std::filesystem::path& folder, PictureSet& things) const {
    std::set<std::string> files;
    // Names are given relative to `assets`, with the form's folder in them, so the same name in
    // both forms stays apart.
    for (const auto& [form, share] : {std::pair("Hd", 1.0), std::pair("Sd", 0.5)})
        for (const std::string& file : Write(assets / folder / form, things, share))
            files.insert(folder / form / file);
    return files;
}

}  // namespace packer
