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

}  // namespace

// A drawn sprite.
struct Atlas::Sprite {
    double width = 0, height = 0;  // In canvas units, with its empty edge.
    int left = 0, top = 0;         // Pixels of that edge that were cut off.
    Page page;                     // The rest, in the middle of its padding.

    // Its entry in the index that the game reads.
    Tree Entry(const Source& source, const Place& place) const {
        Tree entry = {
            {"page", place.page},
            {"rect",
             {place.x + padding, place.y + padding, place.width - 2 * padding, place.height - 2 * padding}},
            {"size", {width, height}}};
        if (source.scale != 1) entry["scale"] = source.scale;
        if (!source.border.empty()) entry["border"] = source.border;
        if (left || top) entry["trim"] = {left / source.scale, top / source.scale};
        return entry;
    }
};

namespace {

// What a sprite says, on top of what the one says that it is like.
Tree Complete(const Tree& sprites, const std::string& name, int depth = 0) {
    if (!sprites.contains(name)) throw std::runtime_error("like: there is no sprite \"" + name + "\"");
    if (depth > 10) throw std::runtime_error("like: leads round in a circle");
    Tree own = sprites[name];
    if (!own.is_object() || !own.contains("like")) return own;
    Tree all = Complete(sprites, own["like"].is_string() ? own["like"] : Tree(""), depth + 1);
    own.erase("like");
    all.update(own);
    return all;
}

// What is wrong with a source, though each of its members has the right form; empty when nothing is.
std::string WrongWith(const Atlas::Source& source) {
    if (source.svg.empty() == source.thing.empty()) return "needs either \"svg\" or \"thing\"";
    if (!source.thing.empty() && source.size <= 0) return "a thing needs a \"size\"";
    if (source.scale <= 0) return "scale: must be above 0";
    if (!source.hue.empty() && source.hue.size() != 3) return "hue: needs [from, to, turn]";
    if (!source.border.empty() && source.border.size() != 4)
        return "border: needs [left, top, right, bottom]";
    return {};
}

}  // namespace

Atlas::Atlas(const std::filesystem::path& content, const std::filesystem::path& source)
    : file_(source), drawings_(content / "drawings"), name_(source.stem()) {
    Tree atlas = Tree::parse(ReadJson(source));
    if (!atlas.is_object()) throw Refused(file_, "", "needs its \"sprites\"");
    const Tree sprites = atlas.value("sprites", Tree::object()), scale = atlas.value("scale", Tree(1));
    atlas.erase("sprites"), atlas.erase("scale");
    if (!sprites.is_object()) throw Refused(file_, "sprites", "named values in braces are expected");
    if (!scale.is_number()) throw Refused(file_, "scale", "a number is expected");
    if (!atlas.empty()) throw Refused(file_, atlas.begin().key(), "is not known here");

    Refused refused;
    for (const auto& [name, node] : sprites.items()) {
        try {
            Source sprite{.scale = scale.get<float>()};
            Json::Read(Complete(sprites, name).dump(), &sprite, TypeOf<Source>(), {.unknownIsFault = true});
            if (const std::string wrong = WrongWith(sprite); !wrong.empty()) throw std::runtime_error(wrong);
            sources_.emplace_back(name, std::move(sprite));
        } catch (const std::runtime_error& error) {
            refused.lines.merge(Refused(file_, name, error.what()).lines);
        }
    }
    if (!refused.lines.empty()) throw refused;
}

std::set<std::string> Atlas::Sprites() const {
    std::set<std::string> names;
    for (const auto& [name, source] : sources_) names.insert(name);
    return names;
}

std::string Atlas::Fingerprint() const {
    std::string all = ReadJson(file_);
    std::set<std::string> drawings;
    for (const auto& [name, source] : sources_)
        for (const std::string& drawing : {source.svg, source.over})
            if (!drawing.empty()) drawings.insert(drawing.substr(0, drawing.find('#')));
    for (const std::string& drawing : drawings)
        if (std::filesystem::exists(drawings_ / drawing)) all += ReadFile(drawings_ / drawing);
    return Digest(all);
}

namespace {

// Cuts off empty rows and columns, and tells how many on the left and above.
Picture Trim(const Picture& picture, int& left, int& top) {
    int right = 0, bottom = 0;
    left = picture.Width(), top = picture.Height();
    for (int y = 0; y < picture.Height(); ++y) {
        const std::uint32_t* row = picture.Row(y);
        for (int x = 0; x < picture.Width(); ++x) {
            if (!(row[x] >> 24)) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    }
    if (right == 0) left = top = 0, right = bottom = 1;
    Picture kept(right - left, bottom - top);
    for (int y = 0; y < kept.Height(); ++y)
        std::copy_n(picture.Row(y + top) + left, kept.Width(), kept.Row(y));
    return kept;
}

// From premultiplied, alpha highest, to straight with red lowest.
std::uint32_t Straight(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 0) return 0;
    const auto part = [&](int shift) {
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
        const Page before = page;
        for (int y = 0; y < page.height; ++y)
            for (int x = 0; x < page.width; ++x)
                if (!before.At(x, y)) page.At(x, y) = ColourAround(before, x, y);
    }
}

// Finished pixels with the empty ones around them.
Page Finish(const Picture& picture) {
    Page page(picture.Width() + 2 * padding, picture.Height() + 2 * padding);
    for (int y = 0; y < picture.Height(); ++y)
        std::transform(picture.Row(y), picture.Row(y) + picture.Width(), &page.At(padding, y + padding),
                       Straight);
    SpreadEdges(page);
    return page;
}

}  // namespace

Atlas::Sprite Atlas::Draw(const std::string& name, const Source& source, PictureSet& things) const {
    Sprite sprite{.width = source.size, .height = source.size};
    std::optional<Drawing> drawing;
    if (const std::string& file = source.thing.empty() ? source.svg : source.over; !file.empty()) {
        drawing.emplace(drawings_, file, things);
        sprite.width = drawing->Width(), sprite.height = drawing->Height();
    }
    const int width = int(std::ceil(sprite.width * source.scale - 0.001));
    const int height = int(std::ceil(sprite.height * source.scale - 0.001));
    if (std::max(width, height) + 2 * padding > largestPage)
        throw Refused(file_, name, fmt::format("is larger than a page of {0} x {0} pixels", largestPage));

    Picture picture(width, height);
    if (drawing) drawing->DrawOn(picture, source.scale);
    if (!source.thing.empty()) {
        const Picture thing = things.Find(source.thing);
        if (thing.IsEmpty()) throw Refused(file_, name, "there is no thing \"" + source.thing + "\"");
        const double size = source.size * source.scale;
        const double x = source.at ? source.at->x : sprite.width / 2;
        const double y = source.at ? source.at->y : sprite.height / 2;
        picture.Lay(thing, x * source.scale - size / 2, y * source.scale - size / 2, size, size);
    }
    if (!source.hue.empty()) picture.TurnHues(source.hue[0], source.hue[1], source.hue[2]);
    if (source.border.empty()) picture = Trim(picture, sprite.left, sprite.top);
    sprite.page = Finish(picture);
    return sprite;
}

std::set<std::string> Atlas::Write(const std::filesystem::path& folder, PictureSet& things,
                                   double share) const {
    auto sources = sources_;
    for (auto& [name, source] : sources) source.scale *= float(share);
    std::vector<Sprite> sprites(sources.size());
    InParallel(sprites.size(),
               [&](std::size_t i) { sprites[i] = Draw(sources[i].first, sources[i].second, things); });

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
    for (std::size_t i = 0; i < pages.size(); ++i) {
        index["pages"].push_back(fmt::format("{}.{}.png", name_, i));
        files.insert(index["pages"].back());
    }
    InParallel(pages.size(), [&](std::size_t i) {
        WriteFile(folder / index["pages"][i].get<std::string>(), pages[i].ToPng());
    });
    WriteFile(folder / (name_ + ".atlas.json"), index.dump());
    files.insert(name_ + ".atlas.json");
    return files;
}

}  // namespace packer
