
/*
 * Draws rooms of the packed game into PNG files under build/rooms, in two suites that take their
 * room numbers from the home table while the tests are registered. RoomPictures builds a scene
 * itself: it goes through the room's view configuration, lets a choice function name a piece for
 * each place and saves the result. ChoicePictures plays the game by a script instead, whose last
 * step is a coroutine that buys the places and photographs them one by one.
 */
#include <filesystem>
#include <map>
#include <random>
#include <set>

#include "deco/decorating/UIDecorationMainController.h"

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/Template.h"
#include "engine/system/Steps.h"
#include "home/formats/HomeTable.h"
#include "home/formats/HomeViewConfig.h"
#include "home/rooms/RoomManager.h"
#include "home/rooms/RoomNode.h"
#include "support/PlayedGame.h"
#include "support/World.h"

namespace {

// When nothing can be read the table stays empty, so AllRooms finds no numbers and neither suite
// gets a room to draw.
HomeTable ReadHome() {
    const auto text = Resources::Read("Configs/Home/homedata", ResourceKind::Table);
    return text ? Json::Read<HomeTable>(*text, {.textIsNumber = true}) : HomeTable();
}

// All rooms that somebody can enter, by their number or by another one of their row.
std::vector<int> AllRooms(int RoomDataJson::*number) {
    Resources::SetFolder("build/pack.assets");
    // The set sorts the numbers and drops repeats: two rows with the same look give one test, and
    // gtest demands that the names made from the numbers are unique.
    std::set<int> rooms;
    for (const RoomDataJson& room : ReadHome().room)
        if (room.unlock_Type != -1) rooms.insert(room.*number);
    Resources::SetFolder("");
    return {rooms.begin(), rooms.end()};
}

// Draws a room of the game into build/rooms, for whoever furnishes it: as it is found, half furnished, with
// the first choices, and in random mixes. Every piece has to be there.
class RoomPictures : public WorldTest, public testing::WithParamInterface<int> {
protected:
    RoomPictures() {
        Resources::SetFolder("build/pack.assets");
        // An atlas named X is looked for at SpriteAtlas/Remote/Room/X/Hd/X. The handler would
        // outlive the fixture, hence the destructor puts an empty one in its place.
        Atlases::SetMissingHandler([](const std::string& atlas) {
            return Atlases::Load(atlas, "SpriteAtlas/Remote/Room/" + atlas + "/Hd/" + atlas);
        });
        std::filesystem::create_directories("build/rooms");
        table_ = ReadHome();
        for (TableRoom_Node& row : table_.room_node) row.Parse();
    }
    ~RoomPictures() override { Atlases::SetMissingHandler({}); }

    void Open(int width, int height) {
        Renderer::Choose(Renderer::Target::Picture, width, height);
        Renderer::Open();
        // All of the room's height, or of its width.
        const float shape = float(width) / float(height);
        // At 1365 by 768 the shape is about 1.78, and 8.45 / 1.78 = 4.75 is less than 5.11, so the
        // width decides; at 4:3 it would be 6.34 and the height would decide.
        SceneObject::Make("Camera").Add<Camera>().size = std::min(5.11f, 8.45f / shape);
    }

    const HomeTable& Table() const { return table_; }

    // What stands at a place: one of its pieces by number, or what was there before it for -1.
    using Choice = std::function<int(const RoomNodeCfg& node)>;
    void Draw(int resource, int subRoom, const std::string& name, const Choice& choice) {
        SceneObject& room = SceneObject::Make("Room");
        const std::string folder = "RoomRes/Prefabs/Room/Room" + std::to_string(resource) + "/";
        Templates::Create(folder + "room2d_Room" + std::to_string(resource), &room);
        std::map<std::string, SceneObject*> shown;
        for (const RoomNodeCfg& node : ViewOf(resource).roomNodes) {
            const auto row = std::ranges::find(table_.room_node, node.id, &TableRoom_Node::id);
            ASSERT_NE(row, table_.room_node.end());
            // A place tied to a host is drawn only when that host is the wanted sub-room. With
            // subRoom 0 these drop out, while a place without host or group is drawn in either
            // case.
            if (row->hostID > 0 && row->hostID != subRoom) continue;
            if (row->hostGroup > 0 && row->hostGroup != subRoom) continue;
            const std::string piece = Piece(node, choice(node));
            if (piece.empty()) continue;
            SceneObject* stands = Templates::Create(folder + piece, &room);
            ASSERT_TRUE(stands) << piece;
            for (const auto& part : stands->Children()) part->SetActive(true);  // Whatever lights up, too.
            shown[piece] = stands;
        }
        // Matching needs a second round, since a piece may depend on one that is put up after it,
        // and the map must be complete by then.
        for (const auto& [piece, stands] : shown) Match(piece, *stands, shown);
        Frame();
        Renderer::Draw();
        EXPECT_TRUE(Renderer::SavePicture("build/rooms/" + name + ".png"));
        room.Destroy();
        Frame();
    }

private:
    // What looks different beside some of the others.
    void Match(const std::string& piece, SceneObject& stands,
               const std::map<std::string, SceneObject*>& shown) const {
        const int node = int(RoomItem::parseNodeID(piece));
        const auto row = std::ranges::find(table_.room_node, node, &TableRoom_Node::id);
        // For each companion that is shown, the part made for it is switched on and its siblings
        // off. If two companions name parts under the same parent, the later entry wins; without a
        // companion the parts stay as Draw left them.
        for (const PartAlongWithItem& part : row->PartShowAlongWithItems) {
            SceneObject* match =
                shown.contains(part.node_item) ? stands.Find(part.part_relative_path) : nullptr;
            if (!match) continue;
            for (const auto& other : match->Parent()->Children()) other->SetActive(other.get() == match);
        }
    }
    template <class Part>
    static Part ReadPart(int resource, const std::string& name) {
        const std::string path =
            "RoomRes/Configs/Room/Room" + std::to_string(resource) + "/" + name + "_tile2";
        return Json::Read<Part>(*Resources::Read(path, ResourceKind::Table));
    }
    static HomeViewConfig ViewOf(int resource) {
        return {ReadPart<BaseCfg>(resource, "Base"), ReadPart<OffsetCfg>(resource, "Offset"),
                ReadPart<OldFurCfg>(resource, "OldFur"), ReadPart<AnimCfg>(resource, "Anim")};
    }
    // A negative number picks the first old piece, any other one counts through the new ones and
    // wraps round: 3 with two pieces gives index 1. A place without pieces of the wanted kind
    // gives an empty name, which Draw skips.
    static std::string Piece(const RoomNodeCfg& node, int number) {
        std::vector<std::string> pieces;
        for (const RoomItemCfg& item : node.ItemCfgs)
            if (item.IsOld() == (number < 0)) pieces.push_back(item.id);
        return pieces.empty() ? "" : pieces[std::size_t(std::max(number, 0)) % pieces.size()];
    }

    HomeTable table_;
};

INSTANTIATE_TEST_SUITE_P(Room, RoomPictures, testing::ValuesIn(AllRooms(&RoomDataJson::prefabPath_ID)),
                         testing::PrintToStringParamName());

TEST_P(RoomPictures, AreDrawn) {
    Open(1365, 768);
    const int resource = GetParam();
    const std::string name = std::to_string(resource);
    Draw(resource, 0, name + "_found", [](const auto&) { return -1; });
    // The last two digits decide: 400106 gets its first new piece, 400107 keeps what was found
    // there.
    Draw(resource, 0, name + "_half", [](const auto& node) { return node.id % 100 > 6 ? -1 : 0; });
    Draw(resource, 0, name + "_first", [](const auto&) { return 0; });
    const auto entrance = std::ranges::find_if(Table().room_node, [&](const TableRoom_Node& node) {
        return node.roomResID == resource && node.hostID > 0;
    });
    for (int mix = 0; mix < 10; ++mix) {
        // The seed is the number of the mix, so each run makes the same choices. The inside
        // picture goes on with the same sequence, as the choice holds the generator by reference.
        std::mt19937 chance(mix);
        const Choice any = [&](const auto&) { return int(chance() % 4); };
        Draw(resource, 0, name + "_mix" + std::to_string(mix), any);
        if (entrance != Table().room_node.end())
            Draw(resource, entrance->hostID, name + "_inside" + std::to_string(mix), any);
    }
}

// The same in the game itself: what the player sees while he chooses a piece for each of the places.
class ChoicePictures : public testing::TestWithParam<int> {
protected:
    // The script's argument isn't needed; the room is read from the test parameter when the step
    // starts.
    ChoicePictures() {
        Steps::Register("photograph",
                        [](const std::string&) { return [] { return Photograph(GetParam()); }; });
    }

private:
    static Routine Photograph(int id) {
        RoomManager::Instance().UnLockRoom(id);  // As an event does with its own.
        bool stands = false;
        // The callback may come some frames later; the flag lives in the coroutine's frame, so the
        // reference to it holds across the waits.
        RoomManager::Instance().PrepareRoom(id, [&] { stands = true; });
        while (!stands) co_await NextFrame();
        Room& room = *RoomManager::Instance().CurrentInRoom();
        for (const auto& node : room.AllNodes()) room.BuyNode(node->Id(), {});  // Opens the next one, too.
        for (const auto& node : room.AllNodes()) {
            if (node->IsCleanNode() || node->Config().IsBindGiveNode()) continue;
            const std::string number = std::to_string(node->Id());
            if (const std::string& own = node->Config().autoInstallItem; !own.empty())
                room.SetItem(node->Id(), own, false);
            UIDecorationMainController::SetPreview(true);
            SceneObject::FindActive("UIDecorationMain")->Call("GuideClickBubble", number);
            if (node->Config().hostID > 0) {
                co_await Seconds(1.5f);  // It leads into a sub-room.
                continue;
            }
            co_await Seconds(0.7f);
            Renderer::Draw();
            Renderer::SavePicture("build/rooms/choice_" + number + ".png");
            UIDecorationMainController::CancelSelect();
            co_await Seconds(0.6f);
        }
    }
};

INSTANTIATE_TEST_SUITE_P(Room, ChoicePictures, testing::ValuesIn(AllRooms(&RoomDataJson::roomID)),
                         testing::PrintToStringParamName());

TEST_P(ChoicePictures, AreDrawn) {
    std::filesystem::create_directories("build/rooms");
    PlayedGame game;
    // The word photograph has to match the name that the constructor registered.
    game.Play(
        "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 60\nwait 200\n"
        "tap Root/MaskButton\nwait 100\nphotograph\n",
        {"--screenshot", game.folder / "last.png"});
}

}  // namespace
