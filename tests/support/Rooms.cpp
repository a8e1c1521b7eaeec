/*
 * Builds a tiny home out of made-up tables and look files, and swaps the maker of room item views
 * for one whose views write down their calls in the Recorder. ChangeFiles turns a test's nodes
 * into JSON among the test's files, and ReadTables has the game read them. Enter and State then
 * work on the real RoomManager, so tests see the game's own logic without any pictures. The maker
 * is shared by the whole program and is put back when the home goes.
 */
#include "support/Rooms.h"

#include <fmt/format.h>

#include <sstream>

#include "engine/data/Json.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "home/rooms/RoomItemView.h"
#include "home/tables/HomeDataConfigManager.h"
#include "scenes/SceneFsm.h"
#include "support/World.h"

namespace {

// Keeps the maker that was there before. Only one SmallHome may live at a time: a second would
// keep the first one's maker here as the real one.
std::function<std::unique_ptr<RoomItemView>(RoomItem&)> realViews;

// Is where its node is, and writes down what it is told; each of its movements ends at once. "appear(0.3)"
// may last so many seconds.
class WrittenView : public RoomItemView {
public:
    explicit WrittenView(RoomItem& item) : item_(item) {}

    void Show() override { Say("Show"); }
    void Clear() override { Say("Clear"); }
    bool TouchTest(Vec2 screenPos) const override { return (screenPos - item_.ScreenPos()).Length() < 50; }
    void Play(std::string_view state, float limit, Callback<> callback) override {
        // The limit is written only when it is above zero: "appear(0.3)", but plain "appear" for
        // 0.
        Say(limit > 0 ? fmt::format("{}({})", state, limit) : std::string(state));
        // Called before Play returns, so whatever waits for the movement goes on within the same
        // call.
        callback();
    }
    void ShowSubPart(const std::string& path, bool show) override { Say((show ? "+" : "-") + path); }
    void OnlyShowPart(const std::string& path) override { Say("=" + path); }
    std::vector<SpriteName> GetSprites() const override { return {"Room/" + item_.Id()}; }
    // Names the first sprite alone, so the list must not be empty.
    void SetLastRender(const std::vector<SpriteName>& sprites) override { Say("over " + sprites[0].name); }

private:
    void Say(const std::string& word) const { Recorder::Say(item_.Id() + "." + word); }
    RoomItem& item_;
};

// The four files of a room's looks. Nodes stand side by side, and are touched in the order of their ids. The
// old things of each lie aside.
struct Looks {
    BaseCfg base;
    OffsetCfg offset;
    OldFurCfg old;

    void Add(const SmallHome::Node& node) {
        auto& pieces = base.nodes.emplace_back();
        auto& places = offset.nodes.emplace_back();
        auto& marks = old.nodes.emplace_back();
        // The three files find each other's entries by these ids, so they must be the same in all.
        pieces.id = places.id = marks.id = node.id;
        std::istringstream names(node.pieces);
        int number = 0;
        for (std::string name; names >> name; ++number) {
            // The number counts every piece, the old one too: "old a" of node 400101 gives
            // "400101_0#old" and "400101_1#a".
            const std::string id = fmt::format("{}_{}#{}", node.id, number, name);
            const bool isOld = name == "old";
            pieces.items.push_back({id});
            // The last two digits of the id set the place: node 400102 lies at 2 * 100 - 500 =
            // -300, and its old piece 300 further left, at -600.
            places.items.push_back({id, {{"", {float(node.id % 100) * 100 - (isOld ? 800 : 500), 200}}}});
            marks.items.push_back({id, isOld});
        }
    }
};

}  // namespace

SmallHome::SmallHome(const std::vector<Node>& nodes) {
    if (!SceneFsm::HasInstance()) SceneObject::Make("Scenes").Add<SceneFsm>();
    routines_.Init();
    rooms_.Init();
    // Takes the place of the real maker before the tables are read, and hands that one over to be
    // kept.
    realViews =
        std::exchange(RoomItemView::Make, [](RoomItem& item) { return std::make_unique<WrittenView>(item); });
    ReadTables(nodes);
}

SmallHome::~SmallHome() {
    rooms_.Release();
    RoomItemView::Make = realViews;
}

// Concerns views made from now on; those that exist already stay as they are.
void SmallHome::UseTemplates() { RoomItemView::Make = realViews; }

void SmallHome::ReadTables(const std::vector<Node>& nodes, const std::string& sections,
                           const std::string& missing, const std::string& oldTables) {
    // The files must be in place before the configurations are read from them.
    ChangeFiles(nodes, sections, missing, oldTables);
    HomeDataConfigManager::Instance().InitConfigs();
}

void SmallHome::ChangeFiles(const std::vector<Node>& nodes, const std::string& sections,
                            const std::string& missing, const std::string& oldTables) {
    std::map<int, Looks> looks;
    std::string rows;
    // Is added to whatever the test names, so a test that lists 400201 itself would get it twice.
    const Node second{400201, R"("node_Constraint": [0])"};
    std::vector<Node> all = nodes;
    all.push_back(second);
    for (const Node& node : all) {
        // The id without its last two digits is the room's resource: 400101 belongs to 4001.
        looks[node.id / 100].Add(node);
        // A row gets the constraint -4 unless its own columns bring one, so the key doesn't stand
        // there twice. Node 400101 with "price": 100 ends in "node_Constraint": [-4], "price":
        // 100.
        const bool opensNever = node.columns.find("node_Constraint") == node.columns.npos;
        rows += fmt::format(R"({}{{"id": {}, "roomResID": {}, "node_Type": 1, "openResource": 201{}{}{}}})",
                            rows.empty() ? "" : ", ", node.id, node.id / 100,
                            opensNever ? R"(, "node_Constraint": [-4])" : "",
                            node.columns.empty() ? "" : ", ", node.columns);
    }
    auto& files = WorldTest::files;
    files["Settings/AtlasConfigController"] = files["versionfile/Version"] = "{}";
    files["Configs/Home/homedata_old"] = oldTables;
    files["Configs/Home/homedata"] = R"({"world": [{"worldID": 1001, "roomID": [1, 2]}],
            "room": [{"roomID": 1, "prefabPath_ID": 4001}, {"roomID": 2, "unlock_Type": 1, "prefabPath_ID": 4002},
                     {"roomID": 99, "unlock_Type": -1, "prefabPath_ID": 4099}],
            "room_reward": [{"id": 1, "roomResID": 4001, "nodeAmount": 99, "content": "201,1"},
                            {"id": 2, "roomResID": 4002, "nodeAmount": 99, "content": "201,1"}],
            "tile": [{"id": 1}],
            "room_node": [)" + rows + "]" +
                                     (sections.empty() ? "" : ", ") + sections + "}";
    // Writes looks for the resources that have nodes; a room without any gets no files here.
    for (const auto& [room, look] : looks) {
        const std::string folder = fmt::format("RoomRes/Configs/Room/Room{}/", room);
        files[folder + "Base_tile2"] = Json::Write(look.base);
        files[folder + "Offset"] = Json::Write(look.offset);
        files[folder + "OldFur"] = Json::Write(look.old);
        files[fmt::format("RoomRes/Prefabs/Room/Room{0}/room2d_Room{0}", room)] = "{}";
        // Where it lies depends on whether an earlier test has read the game's settings.
        for (const char* path : {"Atlases/Icon{}", "SpriteAtlas/Remote/Room/Icon{0}/Hd/Icon{0}"})
            files[fmt::format(fmt::runtime(path), room)] = R"({"pages": [], "sprites": {}})";
    }
    // Every name ends with the empty string, so going on would erase all files.
    if (missing.empty()) return;
    // Matches the end of the path: "Offset" takes that file from all rooms, and from what the test
    // itself has added.
    std::erase_if(files, [&](const auto& file) { return file.first.ends_with(missing); });
}

Room& SmallHome::Enter(int room) {
    // Relies on the room being entered by the time PrepareRoom returns, as the next line uses it
    // at once.
    RoomManager::Instance().PrepareRoom(room, [] {});
    return *RoomManager::Instance().CurrentInRoom();
}

std::string SmallHome::State(int node) {
    // The order must follow the values of the node's status, which serve as the index.
    static const char* names[] = {"Lock", "Unlock", "Own"};
    // Looks in the room the player is in, or else the furthest one unlocked, so the node has to
    // belong to that room.
    const RoomData& data = RoomManager::Instance().CurrentInOrMaxUnLockedRoom()->Data();
    const std::string chosen = data.GetNodeSelectedItemId(node);
    return names[int(data.GetNodeStatus(node))] + (chosen.empty() ? "" : " " + chosen);
}
