/*
 * Checks the records a save is made of: how writes are counted, what text they give, and what they
 * make of foreign or broken text. Room and Home hold samples of fields, lists and maps, and their
 * writes show in the version and the two flags of the one StorageManager. TextOf writes a record
 * and ReadStorage fills one again, so that whole records can be compared as texts. Accidents
 * supplies the random content for the last two tests.
 */
#include <functional>
#include <limits>
#include <nlohmann/json.hpp>
#include <random>

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"
#include "storage/StorageManager.h"
#include "support/World.h"

namespace {

constexpr int highest = std::numeric_limits<int>::max();

// Used alone, as a member of Home and inside its list and map, which is why it takes over the
// constructors of StorageBase.
class Room : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Compared> Id{this, "id"};
    Saved<std::string, Compared> Item{this, "item"};
};

// Something of everything.
class Home : public StorageBase {
public:
    // Fields sign up with their record through `this` and their name. The text follows the order
    // of declaration, so moving a line here changes what the tests below expect.
    Saved<int, Plain> Views{this, "views"};
    Saved<int, Counted> Coins{this, "coins"};
    Saved<int, CountedSave> Level{this, "level", -1};
    Saved<bool, Compared> Open{this, "open"};
    Saved<std::string, ComparedSave> Name{this, "name"};
    Saved<std::int64_t, Compared> Time{this, "time"};
    Saved<std::uint64_t, Compared> Version{this, "version"};
    Saved<std::uint32_t, Compared> Count{this, "count"};
    Saved<double, Compared> Cost{this, "cost"};
    Saved<float, Compared> Share{this, "share"};
    Room Hall{this, "hall"};
    StorageList<int> Order{this, "order"};
    StorageList<bool> Results{this, "results", Sync::Save};
    StorageList<std::string> Letters{this, "letters", Sync::SaveAndUpload};
    StorageList<Room> Old{this, "old", Sync::Save};
    StorageDictionary<int, int> Bag{this, "bag"};
    StorageDictionary<std::string, std::string> Extensions{this, "extensions", Sync::SaveAndUpload};
    StorageDictionary<std::int64_t, Room> Rooms{this, "rooms", Sync::Save};
};

std::string TextOf(const StorageBase& record, bool withNulls = false) {
    std::string text;
    StorageWriter writer(text, withNulls);
    record.Write(writer);
    return text;
}

class RecordTest : public WorldTest {};

// Whether the server and the disk hear of a change is what the kinds of fields differ in.
TEST_F(RecordTest, EachWriteCountsAndAsksAsItsKindSays) {
    // `counted` is how far LocalVersion rises, while `saves` and `uploads` tell whether SyncForce
    // and SyncForceRemote are set. Writing 0 over 0 counts for Coins, which is counted, but false
    // over false doesn't for Open, which is compared.
    const struct {
        const char* name;
        std::function<void(Home&)> write;
        int counted;
        bool saves = false, uploads = false;
    } cases[] = {
        {"plain", [](Home& h) { h.Views = 5; }, 0},
        {"counted", [](Home& h) { h.Coins = 5; }, 1},
        {"counted, the same", [](Home& h) { h.Coins = 0; }, 1},
        {"counted and saved", [](Home& h) { h.Level = -1; }, 1, true},
        {"compared", [](Home& h) { h.Open = true; }, 1},
        {"compared, the same", [](Home& h) { h.Open = false; }, 0},
        {"compared and saved", [](Home& h) { h.Name = "Villa"; }, 1, true},
        {"no text and an empty one", [](Home& h) { h.Name = ""; }, 1, true},
        {"no text twice", [](Home& h) { h.Name = Home().Name; }, 0},
        {"of a record inside", [](Home& h) { h.Hall.Id = 3; }, 1},
        {"all fields", [](Home& h) { h.Hall.Clear(); }, 1},  // The text becomes empty, the number stays.

        {"list: add", [](Home& h) { h.Order.Add(1); }, 1},
        {"list: add with a save", [](Home& h) { h.Results.Add(true); }, 1, true},
        {"list: add with an upload", [](Home& h) { h.Letters.Add("a"); }, 1, true, true},
        {"list: add several",
         [](Home& h) {
             h.Order.AddRange({1, 2, 3});
         },
         1},
        {"list: insert",
         [](Home& h) {
             h.Order.AddRange({1, 2}), h.Order.Insert(1, 3);
         },
         2},
        {"list: replace", [](Home& h) { h.Order.Add(1), h.Order.Set(0, 2); }, 2},
        {"list: replace by the same", [](Home& h) { h.Order.Add(1), h.Order.Set(0, 1); }, 1},
        {"list: remove what isn't there", [](Home& h) { EXPECT_FALSE(h.Order.Remove(1)); }, 1},
        {"list: remove nothing", [](Home& h) { h.Order.RemoveAll([](int) { return true; }); }, 1},
        {"list: remove outside", [](Home& h) { EXPECT_THROW(h.Order.RemoveAt(0), std::out_of_range); }, 0},
        {"list: sort", [](Home& h) { h.Order.Sort(std::less()); }, 1},
        {"list: clear", [](Home& h) { h.Results.Clear(); }, 1, true},
        {"list: a record", [](Home& h) { h.Old.Add()->Id = 5; }, 2, true},
        {"list: records change places", [](Home& h) { h.Old.Insert(0), h.Old.Reverse(); }, 2, true},
        {"list: a record outside", [](Home& h) { EXPECT_THROW(h.Old.Insert(1), std::out_of_range); }, 0},
        {"list: a record that isn't there", [](Home& h) { EXPECT_FALSE(h.Old.Remove(h.Hall)); }, 1, true},

        {"map: a new key", [](Home& h) { h.Bag.Set(1, 0); }, 1},
        {"map: the same value", [](Home& h) { h.Bag.Set(1, 5), h.Bag.Set(1, 5); }, 1},
        {"map: add", [](Home& h) { h.Extensions.Add("a", "b"); }, 1, true, true},
        {"map: add twice",
         [](Home& h) {
             // The first addition makes the 1. The refused one throws and must not count.
             h.Bag.Add(1, 5);
             EXPECT_THROW(h.Bag.Add(1, 6), std::invalid_argument);
         },
         1},
        {"map: remove what isn't there", [](Home& h) { EXPECT_FALSE(h.Bag.Remove(1)); }, 1},
        {"map: a record", [](Home& h) { h.Rooms.GetOrAdd(7), h.Rooms.GetOrAdd(7); }, 1, true},
    };
    StorageManager& manager = StorageManager::Instance();
    for (const auto& one : cases) {
        Home home;
        // The manager is shared by all cases, so its counter and flags are set back for each,
        // after the new Home is built and before the write.
        manager.LocalVersion = 0;
        manager.SyncForce = manager.SyncForceRemote = false;
        one.write(home);
        EXPECT_EQ(manager.LocalVersion, std::uint64_t(one.counted)) << one.name;
        EXPECT_EQ(manager.SyncForce, one.saves) << one.name;
        EXPECT_EQ(manager.SyncForceRemote, one.uploads) << one.name;
    }
}

TEST_F(RecordTest, ReadsLikePlainValues) {
    Home home;
    home.Order.AddRange({5, 3, 4});
    // {5, 3, 4} becomes {5, 9, 3, 4}, then {9, 3, 4} without its first, and {4, 3, 9} when turned
    // round.
    home.Order.Insert(1, 9);
    home.Order.RemoveRange(0, 1);
    home.Order.Reverse();
    EXPECT_EQ(std::vector(home.Order.begin(), home.Order.end()), (std::vector{4, 3, 9}));
    EXPECT_EQ(home.Order.ConvertAll([](int id) { return std::to_string(id); })[2], "9");
    EXPECT_TRUE(home.Order.Contains(3));
    EXPECT_EQ(home.Bag.Get(3), 0);
    EXPECT_TRUE(home.Name->empty());

    // Sums stop at the ends of their type instead of wrapping round: five more than highest - 1
    // gives highest, and one less than 0 stays 0 for the unsigned Count.
    home.Coins = highest - 1;
    home.Coins += 5;
    EXPECT_EQ(home.Coins, highest);
    home.Count -= 1;
    EXPECT_EQ(home.Count, 0u);

    home.Coins = 5;
    home.Level = 5;
    home.Clear();
    EXPECT_EQ(home.Coins, 0);
    EXPECT_EQ(home.Level, -1) << "the first value";
    EXPECT_EQ(home.Order.Count(), 0);
}

TEST_F(RecordTest, AListOfRecordsMovesThemAbout) {
    Home home;
    const auto ids = [&] { return home.Old.ConvertAll([](const Room& room) { return room.Id.Get(); }); };
    for (const int id : {3, 1, 2}) home.Old.Add()->Id = id;
    // {3, 1, 2} becomes {3, 9, 1, 2}, and after sorting and turning round {9, 3, 2, 1}. Without
    // the first two it is {2, 1}, and Remove then takes the record at index 1, which leaves {2}.
    home.Old.Insert(1)->Id = 9;
    EXPECT_EQ(ids(), (std::vector{3, 9, 1, 2}));
    home.Old.Sort([](const Room& a, const Room& b) { return a.Id < b.Id; });
    home.Old.Reverse();
    EXPECT_EQ(ids(), (std::vector{9, 3, 2, 1}));
    home.Old.RemoveRange(0, 2);
    EXPECT_TRUE(home.Old.Remove(*home.Old[1]));
    EXPECT_EQ(ids(), std::vector{2});

    std::vector<std::unique_ptr<Room>> others;
    for (int i = 0; i < 2; ++i) others.push_back(std::make_unique<Room>());
    home.Old.AddRange(std::move(others));
    home.Old.Set(0, std::make_unique<Room>());
    EXPECT_EQ(ids(), (std::vector{0, 0, 0}));
}

TEST_F(RecordTest, HandlesOfRemovedRecordsReadEmpty) {
    Home home;
    const Ref<Room> old = home.Old.Add();
    // A Ref doesn't keep its record alive. It turns false once the record is removed, while the
    // one under key 8 stays as it was.
    const Ref<Room> room = home.Rooms.Add(7);
    home.Rooms.Add(8);
    EXPECT_EQ(home.Rooms.Get(7), room);
    home.Rooms.Remove(7);
    EXPECT_FALSE(room);
    EXPECT_FALSE(home.Rooms.Get(7));
    EXPECT_TRUE(home.Rooms.Get(8));

    Home other;
    home.TakeOver(other);
    EXPECT_FALSE(old);
}

TEST_F(RecordTest, WritesOneTextForTheDeviceAndOneForTheServer) {
    Home home;
    home.Name = "\"Ä\\\n\x01";
    home.Time = std::numeric_limits<std::int64_t>::min();
    home.Version = std::numeric_limits<std::uint64_t>::max();
    home.Cost = 0.1;
    // This is 2097151.625, written as 2097151.6. The shorter text is enough to read the same float
    // again, since its neighbours are 0.125 away.
    home.Share = 16777213 * 0.125f;
    home.Results.Add(true);
    // 30 is set before 4 and stands before it in the text: a map keeps the order in which its keys
    // came.
    home.Bag.Set(30, 1);
    home.Bag.Set(4, 2);
    home.Rooms.Add(9)->Id = 1;
    const std::string text =
        R"({"views":0,"coins":0,"level":-1,"open":false,"name":"\"Ä\\\u000a\u0001",)"
        R"("time":-9223372036854775808,"version":18446744073709551615,"count":0,"cost":0.1,"share":2097151.6,)"
        R"("hall":{"id":0},"order":[],"results":[true],"letters":[],"old":[],"bag":{"30":1,"4":2},)"
        R"("extensions":{},"rooms":{"9":{"id":1}}})";
    EXPECT_EQ(TextOf(home), text);
    EXPECT_NE(TextOf(home, true).find(R"("hall":{"id":0,"item":null})"), std::string::npos);

    Home again;
    ASSERT_TRUE(ReadStorage(text, again));
    EXPECT_EQ(TextOf(again), text);
    EXPECT_EQ(again.Name, "\"Ä\\\n\x01");
    EXPECT_EQ(again.Share, home.Share) << "every digit counts";
}

TEST_F(RecordTest, AWrongValueCostsOnlyItself) {
    Home home;
    home.Coins = 7;
    // 2147483648 is one above the highest int, so Coins keeps its 7. The text of such a member is
    // kept and written again at the end, whereas wrong entries inside `bag` and `letters` are
    // dropped.
    EXPECT_TRUE(
        ReadStorage(R"({"coins": 2147483648, "views": "5", "level": 2.5, "name": 3, "open": null, "count": -1,
        "hall": [], "bag": {"x": 1, "2": 3, "4": {}}, "order": {"a": [1]}, "letters": ["a", 1, "b", ["c"]],
        "nobody": {"knows": [1, {"a": []}]}, "time": 5})",
                    home));
    const std::vector<std::string> warnings = Lines();
    EXPECT_EQ(
        TextOf(home),
        R"({"views":0,"coins":7,"level":-1,"open":false,"time":5,"version":0,"count":0,"cost":0,"share":0,)"
        R"("hall":{"id":0},"order":[],"results":[],"letters":["a","b"],"old":[],"bag":{"2":3},)"
        R"("extensions":{},"rooms":{},"coins": 2147483648,"views": "5","level": 2.5,"name": 3,"count": -1,)"
        R"("hall": [],"order": {"a": [1]},"nobody": {"knows": [1, {"a": []}]}})")
        << "a newer game finds again what it may have written";
    // Coins, views, level, name, count and hall give the warnings 0 to 5, so bag.x is number 6.
    // Then come the 4 in the bag, the order and two letters, which makes eleven. The null and the
    // unknown "nobody" give none.
    ASSERT_EQ(warnings.size(), 11u);
    EXPECT_NE(warnings[6].find("bag.x"), std::string::npos) << warnings[6];
}

// He may have a newer game on his other device. Letter for letter: this game can't know what matters to that
// one.
TEST_F(RecordTest, KeepsWhatOnlyANewerGameKnows) {
    // Chosen for what a reader may stumble over or a rewriting would change: brackets inside a
    // string, a number beyond 64 bits, -0, escapes, an exponent.
    const std::string members[] = {
        R"("pets":[1,{"a":[]},[[null]],"]}"])",
        R"("huge": 123456789012345678901234567890)",
        R"("odd":-0)",
        R"("none":null)",
        R"("a \"b\"\\":"\u00e4\/\"")",
        R"("":{"":true})",
        R"("coins":3000000000)",  // The newer one counts further,
        R"("hall":[1,2])",        // or has another idea of a hall.
        R"("exact":1.10E+2)",
    };
    std::string all;
    for (const std::string& member : members) all += "," + member;
    const std::string room = R"({"id":7)" + all + "}";
    // At the top "hall" stands twice. The first one fits and fills the record, and the second, a
    // list, is carried along as it is.
    const std::string text = R"({"hall":)" + room + R"(,"old":[)" + room + "," + room + R"(],"rooms":{"9":)" +
                             room + "}" + all + "}";
    Home home, other, untouched;
    ASSERT_TRUE(ReadStorage(text, home));
    EXPECT_EQ(home.Hall.Id, 7);
    home.Hall.Id = 8;
    home.Rooms.Add(10)->Id = 7;
    other.TakeOver(home);
    const std::string written = TextOf(other);
    EXPECT_NE(written.find(R"("hall":{"id":8)" + all + "}"), std::string::npos) << written;
    EXPECT_NE(written.find(R"("old":[)" + room + "," + room + "]"), std::string::npos) << written;
    EXPECT_NE(written.find(R"("rooms":{"9":)" + room + R"(,"10":{"id":7}})" + all + "}"), std::string::npos)
        << written;

    Home again;
    ASSERT_TRUE(ReadStorage(written, again));
    EXPECT_EQ(TextOf(again), written);
    again.Clear();
    // This one is cleared as well, because Clear turns a missing text into an empty one, which
    // would show as a difference.
    untouched.Clear();
    EXPECT_EQ(TextOf(again), TextOf(untouched)) << "a new player begins without any of it";
}

// Texts and files as accidents make them.
class Accidents {
public:
    int Below(int end) { return int(source_() % std::uint64_t(end)); }
    std::string Text() {
        std::string text;
        // Up to 11 bytes. Two times in three it is any byte, otherwise one of the ten bytes of
        // these four characters (1 + 2 + 3 + 4), so broken UTF-8 is common.
        for (int i = Below(12); i > 0; --i) text += Below(3) ? char(Below(256)) : "aß€😀"[Below(10)];
        return text;
    }
    double Number() {
        const double odd[] = {0, -0.0, 0.1, 1e300, 5e-324, INFINITY, NAN};
        return odd[Below(7)];
    }
    void Fill(Home& home) {
        home.Views = int(source_());
        home.Time = std::int64_t(source_());
        home.Version = source_();
        home.Cost = Number();
        home.Share = float(Number());
        home.Name = Text();
        for (int i = Below(5); i > 0; --i) {
            home.Order.Add(Below(9) - 4);
            home.Letters.Add(Text());
            home.Old.Add()->Item = Text();
            // Set and not Add, because a second Fill of the same record meets the same keys, and
            // Add throws on those. The quote and the line break make the keys need escaping too.
            home.Extensions.Set(std::to_string(i) + "\"\n", Text());
            home.Rooms.GetOrAdd(std::int64_t(source_()))->Item = Text();
        }
    }

private:
    // The fixed seed brings the same accidents in each run, so that a failure can be repeated.
    std::mt19937_64 source_{42};
};

TEST_F(RecordTest, WhateverWasWrittenCanBeReadAgain) {
    Accidents accidents;
    for (int round = 0; round < 2000; ++round) {
        Home home, again;
        accidents.Fill(home);
        const std::string text = TextOf(home);
        ASSERT_TRUE(ReadStorage(text, again)) << text;
        // Texts are compared and not values, since a NaN wouldn't even equal itself.
        ASSERT_EQ(TextOf(again), text);
    }
}

TEST_F(RecordTest, ADamagedTextFillsNothingByHalves) {
    Accidents accidents;
    Home home;
    accidents.Fill(home);
    accidents.Fill(home);
    const std::string text = TextOf(home), untouched = TextOf(Home());
    for (int round = 0; round < 5000; ++round) {
        // Even rounds cut the text at a random length, from nothing to the whole. Odd rounds keep
        // the length and overwrite one to three bytes.
        std::string damaged = text.substr(0, std::size_t(accidents.Below(int(text.size()) + 1)));
        if (round % 2) damaged = text;
        for (int i = accidents.Below(3); round % 2 && i >= 0; --i)
            damaged[std::size_t(accidents.Below(int(text.size())))] = char(accidents.Below(256));
        Home read;
        // Either the text is refused and the record is still like a new one, or another parser has
        // to agree that it is JSON.
        if (!ReadStorage(damaged, read))
            ASSERT_EQ(TextOf(read), untouched) << damaged;
        else
            ASSERT_TRUE(nlohmann::json::accept(damaged)) << damaged;
    }
    // Being JSON isn't enough, as at least one known member has to fit: {"hall": 5} is refused,
    // while the {"hall": {}} further down will do.
    for (const char* none :
         {"", " ", "[]", "5", "null", "{}", R"({"other": {}})", R"({"hall": 5})", "{} {}"}) {
        Home read;
        EXPECT_FALSE(ReadStorage(none, read)) << none;
    }
    Home read;
    // A million open brackets must be refused, and a hundred thousand closed ones under an unknown
    // name skipped. A reader that called itself for each level could run out of stack on either.
    EXPECT_FALSE(ReadStorage(std::string(1000000, '['), read));
    EXPECT_TRUE(ReadStorage(
        "{\"hall\": {}, \"deep\": " + std::string(100000, '[') + std::string(100000, ']') + "}", read));
}

}  // namespace
