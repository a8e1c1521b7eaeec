// What can be played in a room: the rows of the home's tables, and what they would refuse too late.

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Actor.h"
#include "Room.h"
#include "Sources.h"
#include "config/tables/formats/TableReader.h"
#include "deco/story/formats/StoryTable.h"
#include "engine/data/Json.h"
#include "home/formats/HomeTable.h"
#include "storage/resources/ResourceId.h"
#include "storage/resources/formats/Present.h"
#include "util/formats/ColumnText.h"

using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr std::size_t mostPieces = 4;  // How many the player can choose from.

// The number of this kind of furniture, which all rooms share.
int KindOf(const std::string& kind, HomeTable& table) {
    // The icon's name identifies a kind, so a second room with the same kind finds the row that
    // the first one added. A new row gets the row count plus one, 6 after five rows, which relies
    // on the existing rows being numbered from 1 without gaps.
    const std::string icon = "kind_" + kind;
    for (const TableRoom_ItemType& known : table.room_itemtype)
        if (known.item_RoomRes == icon) return known.id;
    table.room_itemtype.push_back(
        {.id = int(table.room_itemtype.size()) + 1, .item_RoomRes = icon, .item_NameKey = "UI_kind_" + kind});
    return table.room_itemtype.back().id;
}

// As the tables of the home name them.
int NumberOf(Payment payment) {
    if (payment == Payment::diamonds) return int(ItemPriceType::Diamond);
    return int(payment == Payment::videos ? ItemPriceType::Ad : ItemPriceType::Coin);
}

}  // namespace

// ---- What can't be played ----

bool Room::IsPaidInPanel(const Node& node) {
    // One group of players with another way to pay is enough, even if the place costs coins for
    // everybody else.
    return node.pay != Payment::coins || std::ranges::any_of(node.prices, [](const auto& price) {
               return price.second.pay != Payment::coins;
           });
}

// A place that a player may have to do without: it is won, comes along with another, or costs
// something other than coins.
bool Room::IsExtra(const Node& node) {
    return node.won != WonBy::nobody || !node.with.empty() || IsPaidInPanel(node);
}

// The places that count towards completing the room. An entrance never does; a place that is given
// does so only in a room of an event, although it is an extra elsewhere.
bool Room::IsMain(const Node& node) const {
    const bool isOfEvent = head_.after == ofEvent && node.won == WonBy::given;
    return !node.entrance && (!IsExtra(node) || isOfEvent);
}

// Goes over the places until a pass opens nothing new, so their order in the list doesn't matter.
// If b comes after a but is listed first, the first pass opens a, the second b, and the third ends
// it. Places that wait for each other in a circle never open.
std::set<std::string> Room::Reachable(const std::function<bool(const Place&)>& canFurnish) const {
    std::set<std::string> open;
    const auto isOpen = [&](const std::string& kind) { return open.contains(kind); };
    // Starts at 1 because the set is still empty: an equal number would end the loop before its
    // first pass.
    for (std::size_t before = 1; before != open.size();) {
        before = open.size();
        for (const Place& place : places_)
            if (canFurnish(place) && std::ranges::all_of(place.node.after, isOpen) &&
                (place.node.with.empty() || isOpen(place.node.with)))
                open.insert(place.kind);
    }
    return open;
}

void Room::Check() const {
    Refused refused;
    // Gives a function that collects faults and doesn't throw, so that one run tells of all that
    // Check finds. The name is copied into it because it is used after this call has ended.
    const auto expectAt = [&](const std::string& where) {
        return [&, where](bool holds, const std::string& otherwise) {
            if (!holds) refused.Add(file_, where, otherwise);
        };
    };
    // Nobody has to be lucky or rich to complete a room.
    const auto forAll = Reachable([](const Place& place) { return !IsExtra(place.node); });
    const auto forSome = Reachable([](const Place&) { return true; });
    std::map<std::pair<float, float>, std::string> taken;
    std::set<int> ids;
    for (const Place& place : places_) {
        const Node& node = place.node;
        const auto expect = expectAt(place.kind);
        // An ordinary place must open by ordinary places alone. An extra one may also wait for
        // other extras, so it is looked up in the larger set.
        expect((IsExtra(node) ? forSome : forAll).contains(place.kind),
               "can never be furnished: what it comes after doesn't open for everybody");
        expect(ids.insert(node.id).second, "id: is given twice");
        // On a second place at the same point nothing is inserted, and what comes back is the
        // first one's name for the message. Only exactly equal positions count.
        const auto [other, isFree] = taken.emplace(std::pair(node.place.x, node.place.y), place.kind);
        expect(isFree, "stands where " + other->second + " stands");
        CheckPlace(place, expect);
        CheckOthers(place, expect);
    }
    std::set<int> given;
    // Rewards count main places only, so one that is due after more of them than there are could
    // never be reached.
    const int main = int(MainNodes().size());
    for (const auto& [after, gives] : head_.rewards) {
        const auto expect = expectAt("rewards");
        expect(given.insert(after).second, fmt::format("there are two after {} places", after));
        expect(after >= 1 && after <= main,
               fmt::format("after: {} would never come, there are {} places", after, main));
    }
    // A negative number passes whatever the room's own number is.
    expectAt("after")(
        head_.after < 0 || head_.after < head_.room,
        fmt::format("{} isn't smaller than the room's own number, {}, and the home would end there",
                    head_.after, head_.room));
    // Counted from 0: if first is 2, at least one place needs three pieces.
    const auto hasFirst = [&](const Place& place) { return int(PiecesOf(place).size()) > head_.first; };
    expectAt("")(!head_.first || std::ranges::any_of(places_, hasFirst),
                 fmt::format("first: no place has a piece {}, counted from 0", head_.first));
    refused.ThrowIfAny();
}

void Room::CheckPlace(const Place& place, const Expect& expect) const {
    const Node& node = place.node;
    const std::size_t pieces = PiecesOf(place).size();
    const bool isGiven = node.won == WonBy::given || !node.with.empty();
    // Compared as decimal text: with the resource 12 the id 1203 is accepted and 1303 is not.
    expect(std::to_string(node.id).starts_with(std::to_string(head_.resource)),
           "id: must begin with the room's resource");
    expect(pieces <= mostPieces, fmt::format("the player can choose from {} pieces at most", mostPieces));
    expect(!isGiven || (!node.price && node.prices.empty() && node.after.empty()),
           "is given, so it has no price and comes after nothing");
    expect(node.with.empty() || node.won == WonBy::nobody, "with: it comes along, and can't be won as well");
    expect(node.with.empty() || pieces == 1, "with: nobody chooses there, so it has one piece");
    expect(node.won != WonBy::pieces || pieces > 0, "won: there are no pieces");
    expect(!IsPaidInPanel(node) || pieces > 0,
           "pay: it is paid where one chooses a piece, and there is none");
    // Only coins may cost nothing; any other way to pay needs a price above 0.
    expect(node.pay == Payment::coins || node.price > 0, "price: is missing");
    expect(node.price >= 0 &&
               std::ranges::all_of(node.prices, [](const auto& price) { return price.second.price >= 0; }),
           "price, prices: below 0 it would bring something");
    expect(!node.inside || SubRooms().contains(node.inside),
           fmt::format("inside: nobody would get in, since no place is the entrance to {}", node.inside));
    expect(place.matches.empty() || node.way != PieceWay::covers, "matches: only what stands or hangs can");
    // A place that is still to be furnished would stay empty for good.
    for (const std::string& hidden : node.hides)
        expect(!NodeOf(hidden) ||
                   !Reachable([&](const Place& other) { return other.kind != hidden; }).contains(place.kind),
               fmt::format("hides: {} may be furnished later; this has to come after it", hidden));
}

// Other places and pieces that it names.
void Room::CheckOthers(const Place& place, const Expect& expect) const {
    for (const auto& [other, light] : place.lights)
        expect(NodeOf(other), "lights: there is no place " + other);
    for (const std::string& hidden : place.node.hides)
        expect(NodeOf(hidden), "hides: there is no place " + hidden);
    for (const auto& [piece, middle] : place.node.middles)
        expect(FindPiece(piece), "middles: there is no piece " + piece);
    for (const auto& [piece, match] : place.matches) {
        expect(FindPiece(piece), "matches: there is no piece " + piece);
        const std::string& first = place.matches.begin()->first;
        // A match is named as kind/piece. The part before the slash must be the same in all of
        // them, since MatchesOf takes the other place from the first one alone.
        expect(piece.substr(0, piece.find('/')) == first.substr(0, first.find('/')),
               "matches: it can match one place only");
    }
}

// The paths that a row may name, put together by the same rules as the templates of MakeTemplate,
// CoverParts and HeldPart. A part that is renamed there has to be renamed here, or correct rows
// are refused.
std::set<std::string> Room::PartsOf(const Place& place) {
    std::set<std::string> parts;
    for (const auto& [other, light] : place.lights) parts.insert(light.id);
    if (place.node.way == PieceWay::covers)
        for (int i = 1; i <= place.node.across; ++i) parts.insert(fmt::format("0{}", i));
    else
        parts.insert({"01", "01/Shadow", "01/Thing", std::string("01/Thing/") + ownPicture});
    for (const auto& [other, match] : place.matches) parts.insert("01/Thing/" + match.id);
    return parts;
}

// The same for the columns of its row.
void Room::CheckOthers(const Place& place, const TableRoom_Node& row, const Expect& expect) const {
    // Works on the finished row with the room's own columns in it. WithOwnColumns calls Parse
    // before this, so the lists read here belong to the changed columns and not to the generated
    // ones.
    const std::set<std::string> parts = PartsOf(place);
    const auto expectPart = [&](const char* column, const std::string& part) {
        expect(parts.contains(part), fmt::format("{}: there is no part {}", column, part));
    };
    const auto expectThing = [&](const char* column, const std::string& name) {
        const auto isIt = [&](const Thing* thing) { return thing->id == name; };
        expect(std::ranges::any_of(Things(), isIt), fmt::format("{}: there is no piece {}", column, name));
    };
    if (!row.autoInstallItem.empty()) expectThing("autoInstallItem", row.autoInstallItem);
    for (const auto& [part, node] : row.PartShowByOtherNode) expectPart("partShowByOtherNode", part);
    for (const auto& [part, node] : row.PartHideByOtherNode) expectPart("partHideByOtherNode", part);
    for (const std::string& part : row.HideOnSelectParts) expectPart("hideOnSelect", part);
    for (const PartAlongWithItem& part : row.PartShowAlongWithItems) {
        expectThing("showAlongWithNodeItem", part.node_item);
        expectPart("showAlongWithNodeItem", part.part_relative_path);
    }
}

// Maps a description of each thing that has to be won to the kind of its place, or to "currency".
// Place 1203, given in room 12, is listed as "place to win 12/1203". Where the pieces are won,
// each has an entry of its own.
std::map<std::string, std::string> Room::Prizes() const {
    std::map<std::string, std::string> prizes;
    if (head_.currency)
        prizes[fmt::format("currency {} for room {}", head_.currency, head_.room)] = "currency";
    for (const Place& place : places_) {
        const auto add = [&](const char* what, const std::string& id) {
            prizes[fmt::format("{} {}/{}", what, head_.room, id)] = place.kind;
        };
        const std::string node = std::to_string(place.node.id);
        if (place.node.won == WonBy::given) add("place to win", node);
        if (place.node.won == WonBy::chest) add("place in a chest", node);
        if (place.node.won != WonBy::pieces) continue;
        for (const Thing* piece : PiecesOf(place)) add("piece to win", piece->id);
    }
    return prizes;
}

// ---- Its rows of the tables ----

void Room::AddRows(HomeTable& table, const std::vector<StoryNpcDataJson>& cast,
                   const IsThere& isThere) const {
    std::vector<Actor> people;
    std::optional<Actor> writer;
    // People are made before any row is added, so a faulty one leaves the table as it was.
    try {
        for (const std::string& words : head_.people) people.emplace_back(words, cast, isThere);
        if (!head_.writer.empty()) writer.emplace(head_.writer, cast, isThere);
    } catch (const std::invalid_argument& error) {
        throw Refused(file_, "people", error.what());
    }
    if (table.world.empty()) table.world.push_back({.worldID = 1});
    std::vector<int>& listed = table.world[0].roomID;
    // Rooms without places or of an event aren't listed, though they still get their row below. A
    // number that is there already isn't added again.
    if (!places_.empty() && head_.after != ofEvent && !std::ranges::count(listed, head_.room))
        listed.push_back(head_.room);
    const std::string icon = Icon(), key = "UI_" + icon;
    // Write makes no files for a room without places, so it has no card and shows its icon from
    // the shared atlas instead.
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
         .resolutionType = head_.small,
         .priority = head_.priority,
         .defaultSelection = head_.first});
    RoomDataJson& row = table.room.back();
    // The row has two columns for people, and both may stay empty.
    if (people.size() > 0) row.people1 = people[0].person, row.people1Emotion = people[0].pose;
    if (people.size() > 1) row.people2 = people[1].person, row.people2Emotion = people[1].pose;
    for (const Place& place : places_) {
        AddPrices(place.node, table, isThere);
        // What comes along has no bubble, and needs no name.
        table.room_node.push_back(RowOf(place, place.node.with.empty() ? KindOf(place.kind, table) : 0));
    }
    CheckNames(isThere);  // A faulty letter is told of here, and not once more for a row that nobody wrote.
    for (std::size_t i = 0; i < head_.rewards.size(); ++i) {
        // CheckNames builds the names of the letter's texts from the same id, so both must be
        // changed together.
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

void Room::Head::Check(TableCheck& check) {
    check.Rows(rewards, [&](const Reward& row) {
        check.Expect(!row.gives.empty(), "gives: the letter brings nothing");
        ExpectPresents(check, "gives", row.gives);
    });
}

// Whatever the list of rooms shows of it, what its letters say and bring, the bubble over each place, and how
// one pays and what one hears there.
void Room::CheckNames(const IsThere& isThere) const {
    // Collects what is missing and throws at the end, so one run tells of all names that aren't
    // there.
    Refused refused;
    const auto expect = [&](const std::string& where, const std::string& what, const std::string& name) {
        if (!isThere(what, name)) refused.Add(file_, where, fmt::format("there is no {} {}", what, name));
    };
    expect("", "sprite", "UIRoomIconAtlas/" + Icon());
    // Each title has a longer text under the same key with "_text" behind it, as AddRows writes
    // them: for letter 7 these are UI_letter_7 and UI_letter_7_text.
    for (const std::string part : {"", "_text"}) {
        expect("", "text", "UI_" + Icon() + part);
        for (std::size_t i = 0; i < head_.rewards.size(); ++i)
            expect("", "text", fmt::format("UI_letter_{}{}", LetterId(i), part));
    }
    if (!head_.music.empty()) expect("music", "sound", "Audios/BGM/" + head_.music);
    // The head is written out and checked in the form of a table, which brings in faults that the
    // names above don't cover.
    for (const std::string& fault : Tables::Faults<Head>(Json::Write(head_), isThere))
        refused.Add(file_, "", fault);
    for (const Place& place : places_) {
        // A place that comes along has no bubble. AddRows gives it kind 0, so neither icon nor
        // name is needed.
        if (!place.node.with.empty()) continue;
        expect(place.kind, "sprite", "UICommonAtlas/kind_" + place.kind);
        expect(place.kind, "text", "UI_kind_" + place.kind);
    }
    refused.ThrowIfAny();
}

// A price that differs between groups of players has a row of its own, under the number of the place.
void Room::AddPrices(const Node& node, HomeTable& table, const IsThere& isThere) const {
    if (node.prices.empty()) return;
    // One text holds the number of the way to pay and then the price, with a comma between them.
    const auto text = [](int price, Payment pay) { return fmt::format("{},{}", NumberOf(pay), price); };
    NodePriceJson& row = table.nodeprice.emplace_back();
    row["id"] = std::to_string(node.id);
    // The price for those whose group has no column of its own. RowOf puts the place's id into
    // openResource, which leads to this row.
    row["price"] = text(node.price, node.pay);
    for (const auto& [group, price] : node.prices) {
        if (!isThere("group of players", group))
            throw Refused(file_, std::to_string(node.id), fmt::format("prices: there is no group {}", group));
        row["price_" + group] = text(price.price, price.pay);
    }
}

// Negative numbers stand for ways to get the place other than furnishing in turn, positive ones
// are the ids of places that come first. They can stand together: one paid in the panel after
// place 1201 gives -6, 1201. The list is never empty; without any condition it holds a single 0.
std::vector<int> Room::ConstraintOf(const Node& node) const {
    std::vector<int> needed;
    if (node.won == WonBy::given) needed.push_back(-7);
    if (node.won == WonBy::chest) needed.push_back(-1);
    if (node.won == WonBy::pieces) needed.push_back(-2);
    if (!node.with.empty()) needed.push_back(-3);
    if (IsPaidInPanel(node)) needed.push_back(-6);
    for (const std::string& other : node.after) needed.push_back(NodeOf(other));
    if (needed.empty()) needed.push_back(0);
    return needed;
}

// While the other place shows a piece that nothing is drawn for, it shows its own picture again.
std::string Room::MatchesOf(const Place& place) const {
    if (place.matches.empty()) return {};
    // Looking at the first match is enough, because CheckOthers refuses matches of more than one
    // place. Find is dereferenced below, so Check must have passed before.
    const std::string& first = place.matches.begin()->first;
    const std::string kind = first.substr(0, first.find('/'));
    std::vector<std::string> parts;
    for (const Thing* piece : PiecesOf(*Find(kind))) {
        // What follows the first underscore of the id is the piece's name in the room's text:
        // sofa_red is looked up as sofa/red. The result joins pairs of piece and part with a bar,
        // one for each piece of the other place, with or without a match.
        const std::string name = piece->id.substr(piece->id.find('_') + 1);
        const auto match = place.matches.find(kind + "/" + name);
        parts.push_back(fmt::format("{},01/Thing/{}", piece->id,
                                    match == place.matches.end() ? ownPicture : match->second.id));
    }
    return fmt::format("{}", fmt::join(parts, "|"));
}

TableRoom_Node Room::RowOf(const Place& place, int kind) const {
    const Node& node = place.node;
    TableRoom_Node row{.id = node.id,
                       .node_Constraint = ConstraintOf(node),
                       .roomResID = head_.resource,
                       .node_Type = IsMain(node) ? 1 : 0,
                       .nod_Type_ItemType = kind,
                       .openResource = head_.currency ? head_.currency : int(ResourceId::Coin),
                       .price = node.price,
                       .focusScale = node.focus,
                       .showAlongWithNodeItem = MatchesOf(place),
                       .changeType = node.way == PieceWay::covers,
                       .hostID = node.entrance,
                       .hostGroup = node.inside};
    // The later assignment wins: first the room's currency or coins, then another way to pay, and
    // last the place's own id if groups have prices of their own.
    if (node.pay != Payment::coins) row.openResource = NumberOf(node.pay);
    if (!node.prices.empty()) row.openResource = node.id;
    // An entrance is furnished with its last thing, so it must have at least one.
    if (node.entrance) row.autoInstallItem = place.things.back().id;
    for (const std::string& hidden : node.hides) row.hideNode.push_back(NodeOf(hidden));
    std::vector<std::string> along, lights;
    // The link is kept at the place that comes along, so the others have to be searched for those
    // that name this one.
    for (const Place& other : places_)
        if (other.node.with == place.kind) along.push_back(std::to_string(other.node.id));
    for (const auto& [other, light] : place.lights)
        lights.push_back(fmt::format("{}#{}", light.id, NodeOf(other)));
    row.addition_nodes = fmt::format("{}", fmt::join(along, ","));
    row.partShowByOtherNode = fmt::format("{}", fmt::join(lights, ","));
    // From the middle of the room and with y upwards: a middle of (700, 400) and a bubble at (650,
    // 300) give (-50, 100). Fractions are cut off.
    if (node.bubble)
        row.overrideOffset = {int(node.bubble->x - Middle().x), int(Middle().y - node.bubble->y)};
    return WithOwnColumns(row, place);
}

TableRoom_Node Room::WithOwnColumns(const TableRoom_Node& row, const Place& place) const {
    // The columns that the room's text gives for this place, still as text. Names of places in
    // braces become their ids, so {lamp} turns into 1203. The inner loop ends because an id
    // contains no brace.
    std::string own = place.row;
    for (const Place& other : places_) {
        const std::string name = "{" + other.kind + "}";
        for (std::size_t at; (at = own.find(name)) != own.npos;)
            own.replace(at, name.size(), std::to_string(other.node.id));
    }
    try {
        // The generated row goes first and the own columns are laid over it, so a column that
        // isn't mentioned keeps its value. Reading back is strict and refuses a misspelt column; a
        // number may be written as text, as a replaced name inside quotes is.
        Tree columns = Tree::parse(Json::Write(row));
        columns.update(Tree::parse(own));
        auto changed =
            Json::Read<TableRoom_Node>(columns.dump(), {.unknownIsFault = true, .textIsNumber = true});
        changed.Parse();
        // Outside of texts a brace is followed by a name in quotes, or by its end.
        for (std::size_t at = 0; (at = own.find('{', at)) != own.npos; ++at)
            if (own[at + 1] != '"' && own[at + 1] != '}')
                throw std::invalid_argument("there is no place " +
                                            own.substr(at, own.find('}', at) + 1 - at));
        CheckOthers(place, changed, Require);
        return changed;
    } catch (const std::exception& error) {
        // A fault in parsing, reading or checking comes out as one refusal that names the file and
        // the place.
        throw Refused(file_, place.kind, fmt::format("row: {}", error.what()));
    }
}

}  // namespace packer
