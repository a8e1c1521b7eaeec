#include "Room.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <nlohmann/json.hpp>

#include "Actor.h"
#include "Sources.h"
#include "deco/story/formats/StoryTable.h"
#include "engine/data/Json.h"
#include "home/formats/HomeTable.h"
#include "storage/resources/ResourceId.h"

namespace fs = std::filesystem;
using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr std::size_t mostPieces = 4;  // How many the player can choose from.
constexpr int hangingOrder = 300;      // In front of the walls, behind everything that stands.
constexpr float wallShadow = 7;
constexpr float iconSize = 120;
constexpr const char* oldName = "old";  // What is there before it is furnished: "400101_old".

// Takes out a part of the source; empty braces when it has none.
Tree TakePart(Tree& source, const std::string& name) {
    Tree part = source.value(name, Tree::object());
    source.erase(name);
    return part;
}

// The number of this kind of furniture, which all rooms share.
int KindOf(const std::string& kind, HomeTable& table) {
    const std::string icon = "kind_" + kind;
    for (const TableRoom_ItemType& known : table.room_itemtype)
        if (known.item_RoomRes == icon) return known.id;
    table.room_itemtype.push_back(
        {.id = int(table.room_itemtype.size()) + 1, .item_RoomRes = icon, .item_NameKey = "UI_kind_" + kind});
    return table.room_itemtype.back().id;
}

std::string AtlasOf(const Tree& sprites) { return Tree{{"sprites", sprites}}.dump(); }

}  // namespace

Room::Room(const fs::path& content, const fs::path& source)
    : content_(content), file_(source), text_(ReadJson(source)) {
    Tree room = Tree::parse(text_);
    const Tree background = TakePart(room, "background"), nodes = TakePart(room, "nodes");
    std::string where;
    try {
        head_ = Json::Read<Head>(room.dump(), {.unknownIsFault = true});
        where = "background";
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
        Tree& icon = icons[thing->id + "_2d_256"] = picture;
        icon.update(Tree::parse(thing->icon));
        icon.update({{"fit", iconSize}, {"swatch", thing->across > 1}});
    }
    const std::string number = std::to_string(head_.resource);
    pictures_.emplace(content, source, number, AtlasOf(sprites));
    icons_.emplace(content, source, "Icon" + number, AtlasOf(icons));
}

std::vector<const Room::Thing*> Room::Things() const {
    std::vector<const Thing*> all;
    for (const Thing& thing : background_) all.push_back(&thing);
    for (const Place& place : places_)
        for (const Thing& thing : place.things) all.push_back(&thing);
    for (const Place& place : places_)
        for (const auto& [other, light] : place.lights) all.push_back(&light);
    return all;
}

bool Room::IsMain(const Node& node) const { return !node.entrance && (!node.won || head_.after == ofEvent); }

std::string Room::Icon() const { return fmt::format("room_{}", head_.room); }

int Room::CheapestStart() const {
    int cheapest = std::numeric_limits<int>::max();
    for (const Place& place : places_)
        if (place.node.after.empty() && !place.node.inside && !place.node.won)
            cheapest = std::min(cheapest, place.node.price);
    return cheapest;
}

int Room::NodeOf(const std::string& kind) const {
    const auto place = std::ranges::find(places_, kind, &Place::kind);
    return place == places_.end() ? 0 : place->node.id;
}

std::vector<int> Room::MainNodes() const {
    std::vector<int> nodes;
    for (const Place& place : places_)
        if (IsMain(place.node)) nodes.push_back(place.node.id);
    return nodes;
}

bool Room::CanBeWon(int node) const {
    return std::ranges::any_of(places_,
                               [&](const Place& place) { return place.node.won && place.node.id == node; });
}

void Room::ReadPlace(const std::string& kind, Tree source) {
    const Tree pieces = TakePart(source, "pieces"), old = TakePart(source, "old");
    const Tree lights = TakePart(source, "lights");
    if (pieces.contains(oldName)) throw std::invalid_argument("a piece can't be called \"old\"");
    Node node = Json::Read<Node>(source.dump(), {.unknownIsFault = true});
    if (!node.order) node.order = node.way == PieceWay::stands ? int(node.place.y) : hangingOrder;
    if (node.entrance || node.inside) node.order += subRoomOrder;
    Place& place = places_.emplace_back(Place{kind, node, {}});
    if (!old.empty()) place.things.push_back(ReadThing(node, {{oldName, old}}, oldName));
    for (const auto& [name, piece] : pieces.items()) place.things.push_back(ReadThing(node, pieces, name));
    const Node ofLight{.way = PieceWay::covers, .place = node.place, .order = node.order + 1};
    for (const auto& [other, light] : lights.items()) {
        Thing& thing = place.lights[other] = ReadThing(ofLight, lights, other);
        thing.id = "light_" + other;
    }
}

// What an atlas wants to know goes there, the rest is its place in the room.
Room::Thing Room::ReadThing(const Node& node, const Tree& family, const std::string& name) {
    Tree picture = Atlas::Complete(family, name), own = Tree::object();
    const Tree icon = TakePart(picture, "icon");
    std::vector<PieceEffect> effects;
    for (const Tree& effect : TakePart(picture, "effects")) effects.emplace_back(content_, effect);
    for (const Field& field : Spot::FieldsOf()) {
        const std::string member(field.name);
        if (picture.contains(member)) own[member] = TakePart(picture, member);
    }
    const Spot spot = Json::Read<Spot>(own.dump());
    const PieceWay way = spot.way.value_or(node.way);
    if (way == PieceWay::hangs && !picture.contains("shadow")) picture["shadow"] = wallShadow;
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

// ---- What can't be played ----

// All places that open sooner or later, when the player furnishes whatever he can.
std::set<std::string> Room::Reachable() const {
    std::set<std::string> open;
    const auto isOpen = [&](const std::string& kind) { return open.contains(kind); };
    for (std::size_t before = 1; before != open.size();) {
        before = open.size();
        for (const Place& place : places_)
            if (!place.node.won && std::ranges::all_of(place.node.after, isOpen)) open.insert(place.kind);
    }
    return open;
}

void Room::Check() const {
    Refused refused;
    const auto refuse = [&](const std::string& kind, const std::string& what) {
        refused.lines.merge(Refused(file_, kind, what).lines);
    };
    const std::set<std::string> open = Reachable();
    std::map<std::pair<float, float>, std::string> taken;
    std::set<int> ids;
    for (const Place& place : places_) {
        const Node& node = place.node;
        if (!node.won && !open.contains(place.kind))
            refuse(place.kind, "can never be furnished: what it comes after doesn't open");
        if (node.won && (node.price || !node.after.empty()))
            refuse(place.kind, "won: is given, so it has no price and comes after nothing");
        if (!std::to_string(node.id).starts_with(std::to_string(head_.resource)))
            refuse(place.kind, "id: must begin with the room's resource");
        if (!ids.insert(node.id).second) refuse(place.kind, "id: is given twice");
        if (std::ranges::count(place.things, true, &Thing::isPiece) > std::ptrdiff_t(mostPieces))
            refuse(place.kind, fmt::format("the player can choose from {} pieces at most", mostPieces));
        for (const auto& [other, light] : place.lights)
            if (!NodeOf(other)) refuse(place.kind, "lights: there is no place " + other);
        const auto [other, isFree] = taken.emplace(std::pair(node.place.x, node.place.y), place.kind);
        if (!isFree) refuse(place.kind, "stands where " + other->second + " stands");
    }
    std::set<int> given;
    for (const Reward& reward : head_.rewards)
        if (!given.insert(reward.after).second)
            refuse("rewards", fmt::format("there are two after {} places", reward.after));
    if (!refused.lines.empty()) throw refused;
}

// ---- Its rows of the tables ----

void Room::AddRows(HomeTable& table, const std::vector<StoryNpcDataJson>& cast,
                   const IsThere& isThere) const {
    std::vector<Actor> people;
    std::optional<Actor> writer;
    try {
        for (const std::string& words : head_.people) people.emplace_back(words, cast, isThere);
        if (!head_.writer.empty()) writer.emplace(head_.writer, cast, isThere);
    } catch (const std::invalid_argument& error) {
        throw Refused(file_, "people", error.what());
    }
    CheckWords(isThere);
    if (table.world.empty()) table.world.push_back({.worldID = 1});
    if (!places_.empty() && head_.after != ofEvent) table.world[0].roomID.push_back(head_.room);
    const std::string icon = Icon(), key = "UI_" + icon;
    table.room.push_back(
        {.roomID = head_.room,
         .unlock_Type = head_.after,
         .prefabPath_ID = head_.resource,
         .icon = icon,
         .sound_Id = head_.music,
         .iconName = key,
         .picDescTitle = key,
         .picDesc = key + "_text",
         .pic = places_.empty() ? "UIRoomIconAtlas#" + icon : fmt::format("UI{}#card", head_.resource),
         .priority = 1});
    RoomDataJson& row = table.room.back();
    if (people.size() > 0) row.people1 = people[0].person, row.people1Emotion = people[0].pose;
    if (people.size() > 1) row.people2 = people[1].person, row.people2Emotion = people[1].pose;
    for (const Place& place : places_) table.room_node.push_back(RowOf(place, KindOf(place.kind, table)));
    for (std::size_t i = 0; i < head_.rewards.size(); ++i) {
        const int id = LetterId(i);
        const std::string letter = fmt::format("UI_letter_{}", id);
        table.room_reward.push_back({.id = id,
                                     .content = head_.rewards[i].gives,
                                     .roomResID = head_.resource,
                                     .nodeAmount = head_.rewards[i].after,
                                     .mailTitle = letter,
                                     .mailDesc = letter + "_text",
                                     .mailPic = fmt::format("UI{}#card", head_.resource),
                                     .people = writer ? writer->person : 0,
                                     .peopleEmotion = writer ? writer->pose : ""});
    }
}

// Whatever the list of rooms shows of it, what its letters say, and the bubble over each place.
void Room::CheckWords(const IsThere& isThere) const {
    Refused refused;
    const auto expect = [&](const std::string& where, const std::string& what, const std::string& name) {
        if (!isThere(what, name))
            refused.lines.merge(Refused(file_, where, fmt::format("there is no {} {}", what, name)).lines);
    };
    expect("", "sprite", "UIRoomIconAtlas/" + Icon());
    for (const std::string part : {"", "_text"}) {
        expect("", "text", "UI_" + Icon() + part);
        for (std::size_t i = 0; i < head_.rewards.size(); ++i)
            expect("", "text", fmt::format("UI_letter_{}{}", LetterId(i), part));
    }
    for (const Place& place : places_) {
        expect(place.kind, "sprite", "UICommonAtlas/kind_" + place.kind);
        expect(place.kind, "text", "UI_kind_" + place.kind);
    }
    if (!refused.lines.empty()) throw refused;
}

TableRoom_Node Room::RowOf(const Place& place, int kind) const {
    const Node& node = place.node;
    std::vector<int> before{node.won ? -7 : 0};
    if (!node.after.empty()) before.clear();
    for (const std::string& other : node.after)
        before.push_back(std::ranges::find(places_, other, &Place::kind)->node.id);
    TableRoom_Node row{.id = node.id,
                       .node_Constraint = before,
                       .roomResID = head_.resource,
                       .node_Type = IsMain(node) ? 1 : 0,
                       .nod_Type_ItemType = kind,
                       .openResource = head_.currency ? head_.currency : int(ResourceId::Coin),
                       .price = node.price,
                       .focusScale = node.focus,
                       .changeType = node.way == PieceWay::covers,
                       .hostID = node.entrance,
                       .hostGroup = node.inside};
    if (node.entrance) row.autoInstallItem = place.things.back().id;
    for (const auto& [other, light] : place.lights)
        row.partShowByOtherNode +=
            fmt::format("{}{}#{}", row.partShowByOtherNode.empty() ? "" : ",", light.id, NodeOf(other));
    if (node.bubble) row.overrideOffset = {int(node.bubble->x - middle.x), int(middle.y - node.bubble->y)};
    return row;
}

}  // namespace packer
