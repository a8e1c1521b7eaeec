#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iterator>
#include <set>

#include "core/events/EventDispatcher.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/ui/Button.h"
#include "engine/ui/UIRect.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/rooms/RoomNode.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/visit/StateInHome.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "support/PlayedGame.h"
#include "tilegame/progression/LevelChestData.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"

namespace {

// The player sees a room that he has finished grow once more, and nothing lies over it.
class Onlooker : public Object {
public:
    // With a name it leaves a picture of every second.
    explicit Onlooker(std::string name) : name_(std::move(name)) {
        EventDispatcher::Instance().AddEventListener("REVIEW_CUR_ROOM_DECOR",
                                                     Bound(this, [this](const BaseEvent&) { seconds_ = 0; }));
    }

    void Watch(float passed) {
        if (seconds_ < 0) return;
        if (StorySubSystem::Instance().IsShowing()) {
            seconds_ = -1;
            ++ends;
            return;
        }
        const int second = int(seconds_);
        seconds_ += passed;
        if (int(seconds_) == second) return;  // The home's buttons take a moment to go.
        const int room = RoomManager::Instance().CurrentInRoom()->Id();
        EXPECT_FALSE(UIMainGroupController::Instance()->isBtnsShowed()) << "in room " << room;
        EXPECT_FALSE(StateInHome::Instance().MayPopUp()) << "in room " << room;
        for (const auto& object : UIRoot::Instance().mRoot->Children())
            if (const auto* window = object->Get<UIWindow>(); window && object->IsActive())
                EXPECT_TRUE(window->WindowLayer() <= UIWindowLayer::Normal ||
                            window->WindowType() == UIWindowType::Fixed)
                    << window->WindowName() << " in room " << room;
        if (!name_.empty())
            Gallery::Take(fmt::format("{} room {:02} look back {}", name_, room, int(seconds_)));
    }

    int ends = 0;

private:
    const std::string name_;
    float seconds_ = -1;
};

// The rooms that the player can furnish.
std::vector<int> RoomsToFurnish() {
    std::vector<int> rooms;
    for (const RoomDataJson* room : HomeDataConfigManager::Instance().GetAllRoomData())
        if (room->unlock_Type != -1) rooms.push_back(room->roomID);  // Others are still to come.
    return rooms;
}

// Somebody who furnishes the whole home, and always has just what his next place costs. The greedy one takes
// what is cheapest, the thrifty one saves up for the dearest. Both have won all furniture that lies in
// chests. With PICTURES=1 he reads whatever he is told, and leaves a picture of each line and letter in
// build/pictures, with the room as it is then.
class Furnisher {
public:
    explicit Furnisher(bool isThrifty) : isThrifty_(isThrifty) {}

    bool Reads() const { return reads_; }
    // Until nothing is left to buy and nobody has anything to tell any more.
    Routine FurnishAll() {
        Onlooker onlooker(reads_ ? Name() : "");
        OpenChests();
        for (int idle = 0, taps = 0; idle < patience && taps < mostTaps; ++idle) {
            co_await Seconds(0.25f);
            onlooker.Watch(0.25f);
            if (IsReading() || IsLedOn() || (idle > breath && Buys())) idle = 0, ++taps;
        }
        EXPECT_EQ(onlooker.ends, int(RoomsToFurnish().size()));
    }

private:
    static void OpenChests() {
        constexpr int levels = 200;  // By then each of them has come.
        const auto& tables = HomeDataConfigManager::Instance();
        std::set<int> opened;
        for (int level = 1; level <= levels; ++level) {
            const auto* row = tables.GetLevelCount2Chest(level);
            const LevelChestData* chest = row ? tables.GetLevelChest(row->levelChestID) : nullptr;
            if (!chest || !opened.insert(chest->id).second) continue;
            if (chest->type == LevelChestType::DecoChest) UserData::Instance().GainDecoChest(*chest);
            if (chest->type == LevelChestType::NodeItemChest) UserData::Instance().GainItemChest(*chest);
        }
    }

    const char* Name() const { return isThrifty_ ? "thrifty" : "greedy"; }

    // Quarters of a second: before he taps, and until he is sure that nothing more comes.
    static constexpr int breath = 8, patience = 100;
    static constexpr int mostTaps = 3000;  // He needs a third of them.

    static SceneObject* Window(const char* path) {
        UIWindow* window = UIManager::Instance().GetOpenedWindowByPath(path);
        return window ? &window->Owner() : nullptr;
    }
    static bool Tap(const char* path, const std::string& button) {
        SceneObject* window = Window(path);
        if (!window) return false;
        auto* found = button.empty() ? window->Get<Button>() : window->GetAt<Button>(button);
        if (!found || !found->Owner().IsActive()) return false;
        found->Tap();
        return true;
    }

    bool IsReading() {
        constexpr int untilAllIsThere = 8;
        const auto isOpen = [](const char* path) { return Window(path) != nullptr; };
        if (!reads_ || !std::ranges::any_of(std::array{UINameConst::UIStory, UINameConst::Mail,
                                                       UINameConst::UIBluePrint, UINameConst::UINameEdit},
                                            isOpen))
            return false;
        if (++looks_ % untilAllIsThere) return true;
        Gallery::Take(fmt::format("{} {:03}", Name(), looks_ / untilAllIsThere));
        return false;
    }

    // Whether a window has taken him by the hand.
    bool IsLedOn() const {
        if ((!reads_ && Tap(UINameConst::UIStory, "Root/SkipButton")) ||
            Tap(UINameConst::UIStory, "Root/MaskButton") || Tap(UINameConst::UINameEdit, "Root/Button"))
            return true;
        if (Tap(UINameConst::UIBluePrint, "") || Tap("Christmas/UIChristmasBegin", "Root/CloseButton"))
            return true;
        if (Tap(UINameConst::UIChoseRoom, "Root/RoomInformation/RomeItem2/Content/ButtonGo")) return true;
        // The second piece, where there is more than one.
        for (const char* piece : {"FurnitureItem1", "FurnitureItem0"})
            if (Tap(UINameConst::UIDecorationMain, choice + "FurnituresLayout/" + piece)) {
                for (const char* button : {"BuyButton", "SureSelectButton/SureSelectButton"})
                    if (Tap(UINameConst::UIDecorationMain, choice + button)) break;
                return true;
            }
        const std::array others{UINameConst::Mail, UINameConst::UIChoseRoom, UINameConst::UIBattlePass,
                                UINameConst::UISpin, UINameConst::UINewTile};
        if (std::ranges::none_of(others, Window)) return StorySubSystem::Instance().IsShowing();
        Program::PressBack();
        return false;
    }

    bool Buys() {
        Room* room = RoomManager::Instance().CurrentInRoom();
        if (!room || !UIMainGroupController::ButtonClickEnable ||
            UIDecorationMainController::Status() != UIDecorationMainController::DecoStatus::Waiting)
            return false;
        room->UpdateCurrentSuggestNode();
        auto places = room->SuggestNodes();
        // The entrance to a tree house counts as long as something can be bought in there.
        std::erase_if(places, [room](const TableRoom_Node* place) {
            return place->IsActivityNode() ||
                   (room->Data().IsNodeOwned(place->id) && !room->HasUnlockedNodesAtLayer(place->hostID));
        });
        if (places.empty() && room->CurHostLayer()) room->ResetHostLayer();
        if (places.empty()) return false;
        ExpectToSeeAll();
        ExpectToHaveArrived(room->Id());
        std::ranges::sort(places, {}, [](auto* place) { return std::pair(place->price, place->id); });
        // What the room can do without comes first: once it is complete, he moves on.
        const auto extra = std::ranges::find(places, false, &TableRoom_Node::IsMainNode);
        if (extra != places.end()) std::ranges::fill(places, *extra);
        const TableRoom_Node& place = isThrifty_ ? *places.back() : *places.front();
        UIDecorationMainController::UpdateBubbles();

        const ItemPrice price = place.GetCost();
        UserData::Instance().SetRes(price.ToResource(), price.cost);
        SceneObject& screen = *Window(UINameConst::UIDecorationMain);
        const bool leadsIn = room->Data().IsNodeOwned(place.id);
        screen.Call("GuideClickBubble", std::to_string(place.id));
        if (!leadsIn && price.cost > 0 && !place.IsMultiPriceNode()) screen.Call("GuideClickBuyNode", "");
        return true;
    }

    // Each room begins with its scene.
    static void ExpectToHaveArrived(int room) {
        const auto& told =
            StorageManager::Instance().GetStorage<StorageMain>()->StoryData.FinishedStoryTrigger;
        for (const StoryDataConfig& line : StoryDataConfigManager::Instance().GetAllStoryData())
            if (line.triggerType == StoryTriggerType::EnterRoom && line.storyRoom == room)
                EXPECT_TRUE(told.Contains(line.id)) << line.id;
    }

    // No sign over a place lies behind a button of the home.
    static void ExpectToSeeAll() {
        const auto area = [](const Button* button) {
            const Vec2 half = button->Owner().Rectangle()->Size() / 2;
            const Placement& place = button->Owner().ToWorld();
            const Vec2 from = place.Apply(Vec2{} - half).XY(), to = place.Apply(half).XY();
            return Rect{from.x, from.y, to.x - from.x, to.y - from.y};
        };
        for (const Button* sign :
             Window(UINameConst::UIDecorationMain)->Find("ScreenOrigin")->GetAll<Button>())
            for (const Button* button : Window(UINameConst::UIMainGroup)->GetAll<Button>())
                if (sign->Owner().IsActive() && button->Owner().IsActive())
                    EXPECT_FALSE(area(sign).Overlaps(area(button)))
                        << sign->Owner().Path() << " " << button->Owner().Path();
    }

    static inline const std::string choice = "SelectUI/SelectFurnituresGroup/";
    const bool isThrifty_, reads_ = std::getenv("PICTURES");
    int looks_ = 0;
};

// Nothing is left for him in any room, and nobody has kept a scene to himself.
Routine LookBack() {
    for (const int id : RoomsToFurnish()) {
        Room* room =
            RoomManager::Instance().IsRoomUnlocked(id) ? RoomManager::Instance().GetRoom(id) : nullptr;
        EXPECT_TRUE(room && room->IsAllMainNodesFinished()) << id;
        if (!room) continue;
        for (const TableRoom_Node* place : room->Data().GetAllNode())
            EXPECT_TRUE(place->IsActivityNode() || room->Data().IsNodeOwned(place->id)) << place->id;
    }
    const auto& told = StorageManager::Instance().GetStorage<StorageMain>()->StoryData.FinishedStoryTrigger;
    for (const StoryDataConfig& line : StoryDataConfigManager::Instance().GetAllStoryData()) {
        const bool isOfHome = line.storyRoom > 0 && line.storyRoom < 99;
        if (isOfHome && line.triggerType != StoryTriggerType::None)
            EXPECT_TRUE(told.Contains(line.id)) << line.id;
    }
    co_return;
}

class AllRooms : public testing::TestWithParam<bool> {};

TEST_P(AllRooms, CanBeFurnishedToTheLastScene) {
    Furnisher furnisher(GetParam());
    Steps::Register("live", [&](const std::string&) { return [&] { return furnisher.FurnishAll(); }; });
    Steps::Register("look", [](const std::string&) { return LookBack; });

    PlayedGame game;
    std::vector<std::string> options = {"--date", "2030-12-24"};
    if (furnisher.Reads()) std::ranges::copy(Gallery::Options(game.folder), std::back_inserter(options));
    game.Play(
        "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\nlive on\nlook back\n",
        options);
}

INSTANTIATE_TEST_SUITE_P(Players, AllRooms, testing::Bool(),
                         [](const auto& player) { return player.param ? "Thrifty" : "Greedy"; });

}  // namespace
