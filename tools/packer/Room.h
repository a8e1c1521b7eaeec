#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Atlas.h"
#include "PieceEffect.h"
#include "TemplateCheck.h"
#include "engine/data/Fields.h"

// How a piece belongs to its place in a room, and how it arrives there.
enum class PieceWay {
    stands,  // Its feet are at the place. It drops in and has a shadow on the floor.
    hangs,   // Its upper edge is there. It swings and has a shadow on the wall.
    covers,  // Its middle is there. It comes over what covered the place before.
};
NAMES(PieceWay, stands, hangs, covers)

// How the player comes to a place that he can't simply buy. The room is complete without it.
enum class WonBy {
    nobody,
    given,   // An event or a sale gives it.
    chest,   // A chest of a won level does.
    pieces,  // Its pieces are won one by one; the first one opens it.
};
NAMES(WonBy, nobody, given, chest, pieces)

// What he pays with. Only coins are there for everybody; whatever else is taken where he chooses a piece.
enum class Payment { coins, diamonds, videos };
NAMES(Payment, coins, diamonds, videos)

struct HomeTable;
struct StoryNpcDataJson;
struct TableRoom_Node;
class TableCheck;

namespace packer {

// A room of the home, as one file of content/rooms describes it: what always stands there, the places that
// the player furnishes, and the pieces that he can choose from. Everything that the game wants to know of a
// room is made from this file: its pictures, icons and card, a template for each piece, who stands where, and
// its rows of the home's tables.
//
//     "sofa": {"id": 400101, "price": 100, "after": ["rug"], "place": [700, 740],
//              "old": {"thing": "1f4e6", "size": 200}, "pieces": {
//         "blue": {"thing": "1f6cb", "size": 430},
//         "rose": {"like": "blue", "hue": [190, 250, 130]}
//     }}
//
// A piece that would be too small on its icon has another picture there: "icon": {"svg": "..."}.
//
// "lights" of a place are pictures that its pieces show once another place is furnished, and "matches" are
// those that take the place of its piece while another place shows a certain one: "matches": {"rug/red":
// {...}}.
//
// What few places need is said in the words of the game's table, and goes over what the packer writes there.
// Other places are named in braces: "row": {"hideWhenChoose": "{rug}", "autoInstallItem": "{sofa}_blue"}.
// RoomRows.h explains the columns.
//
// Places are pixels of the room's picture, 1690 x 1022, from its upper left corner. The middle 1360 x 700 are
// seen in every window.
//
// A second file with the same room and another resource is another look of it: whoever opens the room from
// then on gets that of the highest priority, and everybody keeps the one that he has.
class Room {
public:
    // Refused are a place that can never be furnished, more pieces than the player can choose from, and two
    // of a kind at one place.
    Room(const std::filesystem::path& content, const std::filesystem::path& source);

    int Number() const { return head_.room; }
    int Resource() const { return head_.resource; }
    int Priority() const { return head_.priority; }
    // The room that has to be finished before; below 1 there is none.
    int OpenedBy() const { return head_.after; }
    // The place of this kind, or 0; and those that have to be furnished.
    int NodeOf(const std::string& kind) const;
    std::vector<int> MainNodes() const;
    std::set<int> SubRooms() const;
    // What others have to give, since nobody can buy it: "place to win 1/400112", "piece to win
    // 1/400113_red", "currency 49903 for room 903", each with the place that it is for.
    std::map<std::string, std::string> Prizes() const;
    // What the cheapest place costs that is open from the start.
    int CheapestStart() const;
    // Changes with everything that its files depend on.
    std::string Fingerprint() const;
    // Draws and writes all that belongs to this room alone. Gives the files' names.
    std::set<std::string> Write(const std::filesystem::path& assets, PictureSet& things) const;
    // Adds a small picture of an event's room to the atlas where the game looks for it.
    void AddThumbnail(Atlas& atlas, PictureSet& things) const;
    // Adds its rows to the tables of the home. Refused are somebody who isn't in the cast of the story, and
    // an icon, a name or a letter's words that are missing.
    void AddRows(HomeTable& table, const std::vector<StoryNpcDataJson>& cast, const IsThere& isThere) const;

private:
    static constexpr int subRoomOrder = 2000;  // Sub-rooms cover the room that they lie in.
    static constexpr int ofEvent = -2;         // Opened by an event, and in no list.

    // What the player is given when so many places are furnished.
    struct Reward {
        int after = 0;
        std::string gives;  // Resources and amounts: "201,100#101,5".
        FIELDS(Reward, after, gives)
    };
    struct Head {
        int room = 0;        // Its number in the home,
        int resource = 0;    // and that of all that is made for it: the ids of its nodes begin with it.
        int after = 0;       // The room that opens it; -1: it is still to come, -2: an event does.
        int currency = 0;    // What its places are paid in; 0: coins.
        int priority = 1;    // Of several looks the highest is for those who open the room.
        int first = 0;       // Which piece stands at a place that was just bought, until he chooses.
        bool small = false;  // Its picture has 1625 x 966 pixels.
        std::string music;
        std::vector<std::string> people;  // Who stands on its card, two at most: "companion happy".
        std::string writer;               // Who sends its letters, and how he looks.
        std::vector<Reward> rewards;
        FIELDS(Head, room, resource, after, currency, priority, first, small, music, people, writer, rewards)

        void Check(TableCheck& check);  // What its letters bring.
    };
    struct Price {
        int price = 0;
        Payment pay{};
        FIELDS(Price, price, pay)
    };
    // A place to furnish.
    struct Node {
        int id = 0;
        int price = 0;
        Payment pay{};
        NamedList<Price> prices;         // What other groups of players pay, by their number.
        std::vector<std::string> after;  // The places that come before it.
        WonBy won{};
        std::string with;                // Comes along with this place, for nothing.
        std::vector<std::string> hides;  // Places that vanish when this one is furnished.
        PieceWay way = PieceWay::stands;
        Vec2 place;
        int across = 1;  // Its pictures lie so many times side by side, every second one mirrored.
        int order = 0;   // Who stands in front: the higher number. 0: it follows from the place.
        std::optional<Vec2> bubble;  // Where its bubble floats, unless in the middle of its first piece.
        NamedList<Vec2> middles;     // That middle while another place shows a piece: "table/round".
        float focus = 0;             // How far the camera goes there; 0: a third of the way.
        int entrance = 0;            // The way into the sub-room of this number,
        int inside = 0;              // or a place in there.
        FIELDS(Node, id, price, pay, prices, after, won, with, hides, way, place, across, order, bubble,
               middles, focus, entrance, inside)
    };
    // A picture's place in the room. Beside this, a piece says what an atlas wants to know of a sprite.
    struct Spot {
        std::optional<Vec2> place;  // Unless that of its node.
        Vec2 shift;                 // Away from there.
        std::optional<PieceWay> way;
        int across = 0, order = 0;
        FIELDS(Spot, place, shift, way, across, order)
    };
    // A piece, something old, or a part of the background.
    struct Thing {
        std::string id;
        std::string picture;  // What its sprite is made of, as atlases say it,
        std::string icon;     // and what its icon says instead.
        PieceWay way = PieceWay::covers;
        Vec2 place;
        int across = 1, order = 0;
        bool isPiece = false;  // The player can choose it.
        std::vector<PieceEffect> effects;
    };
    struct Place {
        std::string kind;
        Node node;
        std::vector<Thing> things;
        std::map<std::string, Thing> lights;   // What each of them shows once another place is furnished,
        std::map<std::string, Thing> matches;  // and in its own place, beside "rug/red".
        std::string row;                       // Columns of its own, with "{rug}" for the number of a place.
    };
    static constexpr const char* ownPicture = "Picture";  // Of a piece, where others can take its place.
    struct Shape;
    using Shapes = std::map<std::string, Shape>;

    void ReadPlace(const std::string& kind, nlohmann::ordered_json source);
    Thing ReadThing(const Node& node, const nlohmann::ordered_json& family, const std::string& name);
    std::vector<const Thing*> Things() const;
    // All places that open sooner or later, when the player furnishes whatever he can of these.
    std::set<std::string> Reachable(const std::function<bool(const Place&)>& canFurnish) const;
    void Check() const;
    using Expect = std::function<void(bool holds, const std::string& otherwise)>;
    void CheckPlace(const Place& place, const Expect& expect) const;
    void CheckOthers(const Place& place, const Expect& expect) const;
    void CheckOthers(const Place& place, const TableRoom_Node& row, const Expect& expect) const;
    // The parts of its pieces' templates, by their paths.
    static std::set<std::string> PartsOf(const Place& place);
    // Whether not everybody has it, or nobody has to do anything for it.
    static bool IsExtra(const Node& node);
    static bool IsPaidInPanel(const Node& node);
    // Whether the room isn't complete without it. In rooms of events that holds for what is won, too.
    bool IsMain(const Node& node) const;
    const Place* Find(const std::string& kind) const;
    // The piece that "rug/red" means, or none.
    const Thing* FindPiece(const std::string& name) const;
    static std::vector<const Thing*> PiecesOf(const Place& place);
    std::string Icon() const;
    int LetterId(std::size_t number) const { return head_.resource * 10 + int(number) + 1; }
    void CheckNames(const IsThere& isThere) const;
    TableRoom_Node RowOf(const Place& place, int kind) const;
    TableRoom_Node WithOwnColumns(const TableRoom_Node& row, const Place& place) const;
    std::vector<int> ConstraintOf(const Node& node) const;
    std::string MatchesOf(const Place& place) const;
    void AddPrices(const Node& node, HomeTable& table, const IsThere& isThere) const;

    Vec2 Size() const { return head_.small ? Vec2{1625, 966} : Vec2{1690, 1022}; }
    Vec2 Middle() const { return Size() / 2; }
    Shapes Measure(PictureSet& things) const;
    Picture DrawFurnished(const Shapes& shapes, PictureSet& things, Vec2 part, float share) const;
    static Picture DrawBlueprint(const Picture& room);
    static float Aside(const Thing& thing, const Shape& shape, int number);
    std::string MakeBackground(const Shapes& shapes) const;
    std::string MakeTemplate(const Place& place, const Thing& thing, const Shapes& shapes) const;
    nlohmann::ordered_json HeldPart(const Place& place, const Thing& thing, const Shapes& shapes) const;
    nlohmann::ordered_json Sprite(const std::string& name, const Thing& thing) const;
    nlohmann::ordered_json MakeShadow(const Thing& thing, const Shape& shape) const;
    nlohmann::ordered_json CoverParts(const Thing& thing, const Shape& shape) const;
    std::map<std::string, std::string> MakeViewConfig(const Shapes& shapes) const;

    std::filesystem::path content_, file_;
    std::string text_;
    Head head_;
    std::vector<Thing> background_;
    std::vector<Place> places_;
    std::optional<Atlas> pictures_, icons_;
};

}  // namespace packer
