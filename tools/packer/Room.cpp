/*
 * Turns the JSON text of one room into typed places and pictures, and these into two atlases, one
 * for the room and one for its icons. The constructor takes background and nodes out of the tree,
 * reads what is left as the head, then reads each node with ReadPlace, which calls ReadThing for
 * its pictures. Check runs before any atlas is made. The lookups further down hand out pointers
 * into background_ and places_, so these vectors mustn't change while such a pointer is in use.
 */
#include "Room.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <nlohmann/json.hpp>

#include "Sources.h"
#include "engine/data/Json.h"

namespace fs = std::filesystem;
using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr int hangingOrder = 300;  // In front of the walls, behind everything that stands.
constexpr float wallShadow = 7;
constexpr float iconSize = 120;
constexpr const char* oldName = "old";  // What is there before it is furnished: "400101_old".

// Takes out a part of the source; empty braces when it has none.
Tree TakePart(Tree& source, const std::string& name) {
    // The part has to leave the source, because what remains is read with unknownIsFault, where a
    // name left over would count as a mistake.
    Tree part = source.value(name, Tree::object());
    source.erase(name);
    return part;
}

std::string AtlasOf(const Tree& sprites) { return Tree{{"sprites", sprites}}.dump(); }

}  // namespace

Room::Room(const fs::path& content, const fs::path& source)
    : content_(content), file_(source), text_(ReadJson(source)) {
    Tree room = Tree::parse(text_);
    const Tree background = TakePart(room, "background"), nodes = TakePart(room, "nodes");
    // Tells the message which part was being read: empty for the head, then "background", then the
    // kind of the node.
    std::string where;
    try {
        head_ = Json::Read<Head>(room.dump(), {.unknownIsFault = true});
        where = "background";
        // This node has no id, so ReadThing keeps the bare name and doesn't make it a piece.
        for (const auto& [name, thing] : background.items())
            background_.push_back(ReadThing({.way = PieceWay::covers}, background, name));
        for (const auto& [kind, node] : nodes.items()) ReadPlace(where = kind, node);
    } catch (const std::exception& error) {
        throw Refused(file_, where, error.what());
    }
    Check();

    Tree sprites = {{"shadow", {{"svg", "rooms/parts.svg#shadow"}}}}, icons = Tree::object();
    for (const Thing* thing : Things()) {
        const Tree picture = sprites[thing->id] = Tree::parse(thing->picture);
        if (!thing->isPiece) continue;
        // The icon starts as a copy of the whole picture, and the piece's own icon words go over
        // it. Fit and swatch come last and so win over both.
        Tree& icon = icons[thing->id + "_2d_256"] = picture;
        icon.update(Tree::parse(thing->icon));
        icon.update({{"fit", iconSize}, {"swatch", thing->across > 1}});
    }
    const std::string number = std::to_string(head_.resource);
    pictures_.emplace(content, source, number, AtlasOf(sprites));
    icons_.emplace(content, source, "Icon" + number, AtlasOf(icons));
}

// The order is background, then the things of all places, then lights and matches. The constructor
// enters sprites by id in this order.
std::vector<const Room::Thing*> Room::Things() const {
    std::vector<const Thing*> all;
    for (const Thing& thing : background_) all.push_back(&thing);
    for (const Place& place : places_)
        for (const Thing& thing : place.things) all.push_back(&thing);
    for (const Place& place : places_)
        for (const auto* pictures : {&place.lights, &place.matches})
            for (const auto& [other, picture] : *pictures) all.push_back(&picture);
    return all;
}

std::string Room::Icon() const { return fmt::format("room_{}", head_.room); }

int Room::CheapestStart() const {
    // Stays at the largest int when no place is open from the start, so a caller can't take the
    // result for a real price unseen.
    int cheapest = std::numeric_limits<int>::max();
    for (const Place& place : places_)
        if (place.node.after.empty() && !place.node.inside && !IsExtra(place.node))
            cheapest = std::min(cheapest, place.node.price);
    return cheapest;
}

const Room::Place* Room::Find(const std::string& kind) const {
    const auto place = std::ranges::find(places_, kind, &Place::kind);
    return place == places_.end() ? nullptr : &*place;
}

int Room::NodeOf(const std::string& kind) const {
    const Place* place = Find(kind);
    return place ? place->node.id : 0;
}

std::vector<const Room::Thing*> Room::PiecesOf(const Place& place) {
    std::vector<const Thing*> pieces;
    for (const Thing& thing : place.things)
        if (thing.isPiece) pieces.push_back(&thing);
    return pieces;
}

const Room::Thing* Room::FindPiece(const std::string& name) const {
    const std::size_t middle = name.find('/');
    const Place* place = Find(name.substr(0, middle));
    // Without a slash the whole name is looked up as a place and may well be found, so the missing
    // slash needs its own test.
    if (!place || middle == name.npos) return nullptr;
    const auto pieces = PiecesOf(*place);
    // With 400102 as the id of the rug, "rug/red" looks for "400102_red". The list is local, but
    // its pointers lead into places_ and outlive it.
    const auto piece =
        std::ranges::find(pieces, fmt::format("{}_{}", place->node.id, name.substr(middle + 1)), &Thing::id);
    return piece == pieces.end() ? nullptr : *piece;
}

std::vector<int> Room::MainNodes() const {
    std::vector<int> nodes;
    for (const Place& place : places_)
        if (IsMain(place.node)) nodes.push_back(place.node.id);
    return nodes;
}

std::set<int> Room::SubRooms() const {
    std::set<int> entrances;
    for (const Place& place : places_)
        if (place.node.entrance) entrances.insert(place.node.entrance);
    return entrances;
}

void Room::ReadPlace(const std::string& kind, Tree source) {
    const Tree pieces = TakePart(source, "pieces"), old = TakePart(source, "old");
    const Tree lights = TakePart(source, "lights"), matches = TakePart(source, "matches");
    const Tree row = TakePart(source, "row");
    // The name is taken: ReadThing gives the old look the id "400101_old" and tells it from a
    // piece by this name.
    if (pieces.contains(oldName)) throw std::invalid_argument("a piece can't be called \"old\"");
    Node node = Json::Read<Node>(source.dump(), {.unknownIsFault = true});
    // Zero means not given. A standing piece at [700, 740] gets 740, so whoever stands lower in
    // the picture is in front; the other ways get 300.
    if (!node.order) node.order = node.way == PieceWay::stands ? int(node.place.y) : hangingOrder;
    // Added to a given order as well: 740 becomes 2740.
    if (node.entrance || node.inside) node.order += subRoomOrder;
    Place& place = places_.emplace_back(Place{kind, node, {}, {}, {}, row.dump()});
    // Wrapped as a family of one, so that ReadThing finds it by name as it does a piece.
    if (!old.empty()) place.things.push_back(ReadThing(node, {{oldName, old}}, oldName));
    for (const auto& [name, piece] : pieces.items()) place.things.push_back(ReadThing(node, pieces, name));
    // Made after the order is settled, so a light lies one step in front of its place: 741 over
    // 740. Having no id, it doesn't become a piece.
    const Node ofLight{.way = PieceWay::covers, .place = node.place, .order = node.order + 1};
    for (const auto& [other, light] : lights.items()) {
        Thing& thing = place.lights[other] = ReadThing(ofLight, lights, other);
        thing.id = "light_" + other;
    }
    for (const auto& [other, match] : matches.items()) {
        Thing& thing = place.matches[other] = ReadThing(node, matches, other);
        // For node 400101, "rug/red" gives "400101_with_red". The node has an id, so ReadThing
        // marked this as a piece, which has to be taken back: the player doesn't choose it.
        thing.id = fmt::format("{}_with_{}", node.id, other.substr(other.find('/') + 1));
        thing.isPiece = false;
    }
}

// What an atlas wants to know goes there, the rest is its place in the room.
Room::Thing Room::ReadThing(const Node& node, const Tree& family, const std::string& name) {
    Tree picture = Atlas::Complete(family, name), own = Tree::object();
    const Tree icon = TakePart(picture, "icon");
    std::vector<PieceEffect> effects;
    for (const Tree& effect : TakePart(picture, "effects")) effects.emplace_back(content_, effect);
    // Moves the members of Spot out of the picture, so that the atlas isn't given words about the
    // place in the room.
    for (const Field& field : Spot::FieldsOf()) {
        const std::string member(field.name);
        if (picture.contains(member)) own[member] = TakePart(picture, member);
    }
    const Spot spot = Json::Read<Spot>(own.dump());
    const PieceWay way = spot.way.value_or(node.way);
    // Uses the way just settled, so a piece that hangs at a standing place gets the shadow too.
    // One that names its own shadow keeps it.
    if (way == PieceWay::hangs && !picture.contains("shadow")) picture["shadow"] = wallShadow;
    // What the thing says goes before what its node says, and 0 in across or order counts as not
    // said. The shift is added in either case: [700, 740] with a shift of [10, -20] gives [710,
    // 720].
    return {.id = node.id ? fmt::format("{}_{}", node.id, name) : name,
            .picture = picture.dump(),
            .icon = icon.dump(),
            .way = way,
            .place = spot.place.value_or(node.place) + spot.shift,
            .across = spot.across ? spot.across : node.across,
            .order = spot.order ? spot.order : node.order,
            .isPiece = node.id != 0 && name != oldName,
            .effects = std::move(effects)};
}

}  // namespace packer
