/*
 * Looks up rows of the inspector by path, changes them as if somebody had typed there, and checks
 * the value behind them. Inspector::Find walks from a named root, such as Trial, Stage or
 * StorageMain, down to one row; the row's write, resize, add and remove act on the real object.
 * The tests on plain values share one shelf and put it back to its defaults first.
 */
#include "debug/inspector/Inspector.h"

#include <gmock/gmock.h>
#include <stdlib.h>

#include "debug/inspector/UnixTimestampAttribute.h"
#include "engine/data/Preferences.h"
#include "engine/objects/SceneObject.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Saves.h"
#include "support/World.h"

using testing::ElementsAre;

enum class Weather { Sun, Rain };
NAMES(Weather, Sun, Rain)

namespace {

struct Shelf {
    int books = 7;
    std::uint8_t boards = 3;
    std::int64_t price = 5;
    float height = 1.5f;
    bool isFull = false;
    std::string owner = "Zoë";
    Weather weather = Weather::Sun;
    Vec2 place{1, 2};
    std::vector<int> numbers{4, 5};
    std::vector<std::vector<int>> lists{{1}};
    std::map<std::string, int> cups{{"red", 1}};
    std::optional<int> lamp;
    FIELDS(Shelf, books, boards, price, height, isFull, owner, weather, place, numbers, lists, cups, lamp)
} shelf;
const InspectorRoot root("Trial", [] { return InspectorRow::Of("Trial", shelf); });

// Finds the row anew, so it tells the present value and not one held from before a change.
std::string Value(const Inspector::Path& path) {
    const auto row = Inspector::Find(path);
    return row ? row->value : "gone";
}

TEST(InspectorTest, WhatIsTypedBecomesAValueOfItsKind) {
    shelf = {};
    // The cases build on each other: "many" leaves the 2147483647 of the case before it, and "Fog"
    // leaves the Rain.
    const struct {
        Inspector::Path path;
        const char *typed, *value;
    } cases[] = {
        {{"books"}, "12", "12"},
        {{"books"}, "99999999999", "2147483647"},  // Stops at the end of its type,
        {{"books"}, "many", "2147483647"},         // and letters change nothing.
        {{"boards"}, "300", "255"},
        {{"boards"}, "-1", "0"},
        {{"price"}, "99999999999", "99999999999"},
        {{"height"}, "2.25", "2.25"},
        {{"isFull"}, "true", "true"},
        {{"owner"}, "Åsa 🙂", "Åsa 🙂"},
        {{"weather"}, "Rain", "Rain"},
        {{"weather"}, "Fog", "Rain"},
        {{"place", "y"}, "-3", "-3"},
        {{"numbers", "1"}, "6", "6"},
        {{"lists", "0", "0"}, "9", "9"},
        {{"cups", "red"}, "2", "2"},
    };
    for (const auto& [below, typed, value] : cases) {
        Inspector::Path path{"Trial"};
        path.insert(path.end(), below.begin(), below.end());
        Inspector::Find(path)->write(typed);
        EXPECT_EQ(Value(path), value) << below.front() << " " << typed;
    }
}

TEST(InspectorTest, OnlyListsOfPlainValuesChangeTheirSize) {
    shelf = {};
    // New places are filled with 0, and a negative size leaves the list empty. A list of lists has
    // no resize at all, so it must be checked before a call.
    Inspector::Find({"Trial", "numbers"})->resize(3);
    EXPECT_THAT(shelf.numbers, ElementsAre(4, 5, 0));
    Inspector::Find({"Trial", "numbers"})->resize(-5);
    EXPECT_THAT(shelf.numbers, ElementsAre());
    EXPECT_FALSE(Inspector::Find({"Trial", "lists"})->resize);

    EXPECT_EQ(Value({"Trial", "lamp"}), "null");
    Inspector::Find({"Trial", "lamp"})->add();
    EXPECT_EQ(Value({"Trial", "lamp"}), "0");
    Inspector::Find({"Trial", "lamp"})->remove();
    EXPECT_EQ(shelf.lamp, std::nullopt);
}

TEST(InspectorTest, SecondsAreADateWithTheNumberBelow) {
    // In TZ the sign is turned round: CET-1 is one hour ahead of UTC, so second 1 is shown as
    // 01:00:01.
    setenv("TZ", "CET-1", 1);
    UnixTimestampAttribute moment{1};
    InspectorRow row = InspectorRow::Of("Bought", moment);
    EXPECT_EQ(row.name + " " + row.value, "Bought [CET] 01/01/1970 01:00:01");
    row.Parts().at(0).write("60");
    EXPECT_EQ(moment.seconds, 60);
}

TEST(InspectorTest, LongListsAreGroupedSearchedAndSorted) {
    // Groups grow by powers of 30: 31 rows make two groups of up to 30, and 901 rows two of up to
    // 900.
    EXPECT_EQ(Inspector::GroupSize(30), 30u);
    EXPECT_EQ(Inspector::GroupSize(31), 30u);
    EXPECT_EQ(Inspector::GroupSize(901), 900u);
    EXPECT_EQ(Inspector::Shorten("a name of 27 letters, whole"), "a name of 27 letters, whole");
    // The limit is 27 characters, not bytes: 12 from the front, three dots and 12 from the end. A
    // Cyrillic letter takes two bytes, yet the last name with its 27 characters stays whole.
    EXPECT_EQ(Inspector::Shorten("a name that is longer than 27"), "a name that ...nger than 27");
    EXPECT_EQ(Inspector::Shorten("Имя, в котором больше 27 букв"), "Имя, в котор...льше 27 букв");
    EXPECT_EQ(Inspector::Shorten("Имя, в котором больше 27 бу"), "Имя, в котором больше 27 бу");

    const auto names = [](const std::string& search) {
        std::string names;
        for (const InspectorRow& row : Inspector::Choose({{"10"}, {"9"}, {"b1"}, {"a"}}, search))
            names += row.name + " ";
        return names;
    };
    EXPECT_EQ(names(""), "10 9 b1 a ");
    EXPECT_EQ(names("1"), "10 b1 ");
    // Sorted, numbers go by their value, 9 before 10, and stand before words. The options are
    // shared, so they are put back below.
    Inspector::options.sortFields = true;
    EXPECT_EQ(names(""), "9 10 a b1 ");
    Inspector::options = {};
}

class InspectorStageTest : public WorldTest {};

TEST_F(InspectorStageTest, AnObjectThatHasGoneIsNoLongerFound) {
    SceneObject& lamp = SceneObject::Make("Lamp");
    SceneObject::Make("Bulb", &lamp);
    SceneObject& second = SceneObject::Make("Bulb", &lamp);
    // Children with the same name are told apart by a number, so the second Bulb is "Bulb (2)".
    const Inspector::Path bulb{"Stage", "Lamp", "Bulb (2)"};
    Inspector::Path place = bulb;
    place.insert(place.end(), {"position", "x"});
    Inspector::Find(place)->write("4");
    EXPECT_EQ(second.LocalPosition().x, 4);
    second.Destroy();
    EXPECT_FALSE(Inspector::Find(bulb));
}

class InspectorSaveTest : public SaveTest {
protected:
    // Fetched at each call, so nothing is held across a Restart.
    static StorageHome& Home() { return Manager().GetStorage<StorageMain>()->HomeData; }
    static void Write(Inspector::Path below, const std::string& text) {
        Inspector::Path path{"StorageMain", std::string(Home().Name())};
        path.insert(path.end(), below.begin(), below.end());
        const auto row = Inspector::Find(path);
        // On failure this leaves only Write; the test that called it goes on.
        ASSERT_TRUE(row) << path.back();
        row->write(text);
    }
};

TEST_F(InspectorSaveTest, WhatIsChangedInTheSaveIsThereAfterARestart) {
    Restart();
    Home().Rooms.Add(1)->Id = 1;
    Home().Rooms.Add(2)->Id = 2;
    Home().ActivityRoomList.Add(901);
    Write({"currentRoom"}, "99999999999999");
    Write({"activity_room_list", "0"}, "902");
    // Here 2 is the key given to Add, while the 0 above is a place in the list.
    Write({"rooms", "2", "unlocked"}, "true");
    Frame(0.1);
    Preferences::Flush();
    Restart();
    EXPECT_EQ(Home().CurrentRoom, 2147483647);
    EXPECT_THAT(Home().ActivityRoomList.ConvertAll([](int room) { return room; }), ElementsAre(902));
    EXPECT_TRUE(Home().Rooms.Get(2)->Unlocked);
    EXPECT_EQ(Home().Rooms.Get(1)->Id, 1);
}

}  // namespace
