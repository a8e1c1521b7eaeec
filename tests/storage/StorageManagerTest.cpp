/*
 * Checks how the player's progress is saved, read back, replaced and released, with StorageManager
 * as the way in and the Preferences entries as the evidence. A test changes records through
 * Common(), lets frames pass or saves at once, then looks at the stored text or restarts and
 * compares what was read. StorageManager, Preferences, Clock and EventManager are shared by the
 * whole process, so the order of steps within a test matters. Further tests damage stored entries
 * on purpose, or follow what the device and its attribution service tell about themselves.
 */
#include <gmock/gmock.h>

#include <functional>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "engine/time/Clock.h"
#include "network/PrivacyModel.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/SDK.h"
#include "standins/LocalAttribution.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "ui/popups/UIChooseProgressController.h"
#include "util/Utils.h"
#include "util/formats/Base64.h"

namespace {

class StorageManagerTest : public SaveTest {
protected:
    StorageManagerTest() { Clock::SetWallTime(1'900'000'000'000); }
    // One test stops game time with SetSpeed(0). The speed belongs to the whole process, so the
    // tests after it would inherit a standing clock.
    ~StorageManagerTest() override { Clock::SetSpeed(1); }

    // Tenths of a second until the progress is handed to the disk; 0 when three seconds aren't enough.
    static int TenthsUntilSaved() {
        // Progress counts as handed over once its stored text differs, looked at after each frame.
        // A change that shows in the tenth frame gives 10, which is one second. A save that left
        // the very same text would not be noticed.
        const std::string before = Preferences::GetText("StorageData");
        for (int i = 1; i <= 30; ++i) {
            Frame(0.1);
            if (Preferences::GetText("StorageData") != before) return i;
        }
        return 0;
    }
};

TEST_F(StorageManagerTest, ChangesAreSavedInTime) {
    Start();
    StorageCommon& common = Common();
    StorageMain& main = *Manager().GetStorage<StorageMain>();
    Frame(3);  // What the device tells of itself is saved, too.
    Frame(3);
    // The cases build on each other, so their order matters. A change is due a second after the
    // last save: straight after one it takes 10 frames, but after three seconds without any it
    // goes out in the first. That is why "nothing" stands before the last case. Game time stays
    // stopped from the fifth case on, so the second must be measured by another clock.
    const struct {
        const char* name;
        std::function<void()> change;
        int tenths;
    } cases[] = {
        {"counted", [&] { common.Name = "Ada"; }, 10},
        {"plain", [&] { main.LocalFirstRunTimeStamp = 5; }, 10},
        {"plain, the same", [&] { main.LocalFirstRunTimeStamp = 5; }, 0},
        {"with a save", [&] { common.RevenueCount += 1; }, 1},
        {"while game time stands still", [&] { Clock::SetSpeed(0), common.Name = "Eva"; }, 10},
        {"nothing", [] {}, 0},
        {"after a quiet time", [&] { common.Name = "Ida"; }, 1},
    };
    // Begins the second anew, so that the first case finds a save just made and has to wait all 10
    // frames.
    Manager().SaveToLocal();
    for (const auto& [name, change, tenths] : cases) {
        change();
        EXPECT_EQ(TenthsUntilSaved(), tenths) << name;
    }
    EXPECT_EQ(Stored()->Common.Name, "Ida");
    // The stored record must carry the same time of change as the one in memory, and the version
    // beside it must belong to the same save.
    EXPECT_EQ(Stored()->Common.UpdatedAt, common.UpdatedAt);
    EXPECT_EQ(Utils::ReadFromLocal("StorageVersion", ""), std::to_string(Manager().LocalVersion));
}

TEST_F(StorageManagerTest, SavingCanTakeItsTime) {
    Start();
    Frame(3);
    Frame(3);
    Manager().SaveToLocal();
    Manager().SetLocalInterval(0);
    // The later interval counts, even after a zero: 2 seconds in frames of 0.1 make the 20
    // expected below.
    Manager().SetLocalInterval(2);
    Common().Name = "Ada";
    EXPECT_EQ(TenthsUntilSaved(), 20);
}

TEST_F(StorageManagerTest, WhoeverHearsThatProgressWasReadCantSpoilIt) {
    int heard = 0;
    // The listener changes progress and then throws, on each call. The change has to survive the
    // exception, and the exception must not stop the reading.
    StorageManager::onRebuild.Add([&] {
        Common().RevenueCount += 1;
        ++heard;
        throw std::runtime_error("a faulty listener");
    });
    Restart();
    EXPECT_EQ(heard, 0) << "there was none";
    Common().Name = "Ada";
    Manager().SaveToLocal();
    Restart();
    EXPECT_EQ(Common().Name, "Ada");
    // One frame is enough to save what the listener has changed. The next reading then starts from
    // 1 and he makes it 2; had it been lost, the count would be 1 again.
    Frame();
    Restart();
    EXPECT_EQ(Common().RevenueCount, 2u) << "what he did about it wasn't saved";
    EXPECT_TRUE(Manager().ReplaceTree(Manager().ToJson(), 5));
    EXPECT_FALSE(Manager().ReplaceTree("{}", 5));
    // Two restarts with progress and one accepted replacement make three. The first restart had
    // nothing to read, and the refused "{}" must not call anybody.
    EXPECT_EQ(heard, 3);
    Forgive(testing::HasSubstr("a faulty listener"));
}

// That one counts what he does, but only passes on when that was.
TEST_F(StorageManagerTest, WhenHePlayedLastIsKnownAfterAnOlderGame) {
    constexpr std::int64_t day = 86'400'000;
    const std::int64_t first = Clock::WallTime();
    const auto shown = [] { return ChooseProgressData(Manager().ToJson()).Time; };
    Start();
    Manager().NotePlay();
    StorageTree older;
    ReadStorage(Manager().ToJson(), older);
    // One deed more and a later change, but no NotePlay: the last play noted in this tree is still
    // that of the first day. The time shown has to follow the change instead, first + day.
    older.Common.Deeds.Stamp(older.Common.Deeds + 1);
    older.Common.UpdatedAt.Stamp(first + day);
    std::string text;
    StorageWriter writer(text, true);
    older.Write(writer);
    EXPECT_EQ(ChooseProgressData(text).Time, first + day);

    // Two days on, taking over the other progress must not pass for playing. Only the NotePlay
    // after it may move the time shown to this day.
    Clock::SetWallTime(first + 2 * day);
    EXPECT_TRUE(Manager().ReplaceTree(text, 5));
    EXPECT_EQ(shown(), first + day) << "here he has only looked at his home";
    Manager().NotePlay();
    EXPECT_EQ(shown(), first + 2 * day);
}

TEST_F(StorageManagerTest, TheNextStartGoesOnWhereThisOneEnded) {
    Restart();
    EXPECT_EQ(Manager().LocalVersion, 0u);
    Common().Name = "Ada";
    Common().PlayerId = 7;
    Manager().SetRemoteVersionACK(1);
    Manager().SetRemoteVersionSYN(2);
    bool isSafe = false;
    // Asked for after all the changes above, so that the answer covers them too. The restart comes
    // only when it has been given or the wait has failed.
    Manager().AfterSaved([&] { isSafe = true; });
    EXPECT_TRUE(Comes([&] { return isSafe; }));

    Restart();
    EXPECT_EQ(Common().Name, "Ada");
    EXPECT_EQ(Manager().LocalVersion, 2u);
    EXPECT_EQ(Manager().RemoteVersionACK(), 1u);
    EXPECT_EQ(Manager().RemoteVersionSYN(), 2u);
}

// Gifts come once, and are saved together with the mark that says so. With the progress it goes to other
// devices; the one for the beginning stays here, since whatever comes from elsewhere has begun there.
TEST_F(StorageManagerTest, RunOnceGivesNothingTwice) {
    Restart();
    const auto give = [] { Common().RevenueCount += 1; };
    const std::string before = Manager().ToJson();
    for (const char* name : {StorageManager::Beginning, "for ten wins"}) {
        // A gift that throws must leave no mark, or the player would never get it. The exception
        // reaches the caller, and the next try with the same name still gives.
        EXPECT_THROW(Manager().RunOnce(name, [] { throw std::runtime_error("no gift"); }),
                     std::runtime_error);
        EXPECT_TRUE(Manager().RunOnce(name, give));
        EXPECT_FALSE(Manager().RunOnce(name, give));
        Restart();  // No frame has passed.
        EXPECT_FALSE(Manager().RunOnce(name, give));
    }
    EXPECT_EQ(Common().RevenueCount, 2u);

    const std::string given = Manager().ToJson();
    // The earlier progress has neither mark. The one for the beginning must hold all the same,
    // while "for ten wins" may be given again; the progress put in its place afterwards brings
    // that mark along.
    EXPECT_TRUE(Manager().ReplaceTree(before, 9));
    EXPECT_FALSE(Manager().RunOnce(StorageManager::Beginning, give));
    EXPECT_TRUE(Manager().RunOnce("for ten wins", give)) << "this player hasn't got it";
    EXPECT_TRUE(Manager().ReplaceTree(given, 12));
    EXPECT_FALSE(Manager().RunOnce("for ten wins", give));
}

TEST_F(StorageManagerTest, OtherProgressTakesThePlaceOfThisOneWholeOrNotAtAll) {
    Start();
    std::string told;
    auto& events = EventManager::Instance();
    const Callback<const ProfileReplacedEvent&> onReplaced =
        Bound(&Manager(), [&](const ProfileReplacedEvent& event) {
            told += event.clear ? "replaced by nobody's " : "replaced ";
        });
    events.Subscribe<ProfileReplacedEvent>(onReplaced);
    events.Subscribe<ProfileResolvedEvent>(
        Bound(&Manager(), [&](const ProfileResolvedEvent&) { told += "resolved "; }));

    // This reference is kept over both the replacement and ClearAll. The record has to be refilled
    // where it is, since a new object would leave its holders with old values.
    const Ref<StorageCommon> common = Manager().GetStorage<StorageCommon>();
    common->Name = "Ada";
    common->FirebaseInstanceId = "here";
    const Ref<StorageConfigHub> module = common->ConfigHub.Add("shop");
    const std::string before = Manager().ToJson();
    const std::uint64_t version = Manager().LocalVersion;
    // From no text at all to one that breaks off within a name. Each must be refused before
    // anything is touched: same tree, same version, nothing put aside and no event.
    for (const char* refused :
         {"", "no JSON", "[]", "{}", R"({"Other": {}})", R"({"StorageCommon": {"name": "E)"})
        EXPECT_FALSE(Manager().ReplaceTree(refused, 9)) << refused;
    EXPECT_EQ(Manager().ToJson(), before);
    EXPECT_EQ(Manager().LocalVersion, version);
    EXPECT_FALSE(Preferences::Has("StorageDataReplaced"));
    EXPECT_EQ(told, "");

    EXPECT_TRUE(Manager().ReplaceTree(
        R"({"StorageCommon": {"playerId": 5, "name": "Eva", "firebaseInstanceId": "there", "configHub": {"shop": {}}}})",
        9));
    EXPECT_EQ(common->Name, "Eva") << "whoever holds the record sees the new values";
    EXPECT_EQ(common->FirebaseInstanceId, "here");
    // Entries of the hub are not refilled like the records. The old reference goes empty although
    // the new progress has a "shop" too, so it has to be fetched again.
    EXPECT_FALSE(module);
    EXPECT_TRUE(common->ConfigHub.Get("shop"));
    // The version given is 9. The push id stays "here" where the server's text says "there", so
    // this device is one change ahead: 10, with 9 acknowledged.
    EXPECT_EQ(Manager().LocalVersion, 10u) << "the server has to hear of the push id";
    EXPECT_EQ(Manager().RemoteVersionACK(), 9u);
    EXPECT_EQ(told, "replaced ");
    EXPECT_EQ(Stored()->Common.Name, "Eva");
    // The progress that gave way is kept under a key of its own, until ClearAll removes it with
    // everything else.
    EXPECT_NE(Utils::ReadFromLocal("StorageDataReplaced", "").find("Ada"), std::string::npos);

    Preferences::SetInt("anything", 1);
    Manager().ClearAll();
    EXPECT_EQ(told, "replaced replaced by nobody's resolved ");
    EXPECT_EQ(common->Name, "");
    EXPECT_EQ(Manager().LocalVersion, 0u);
    EXPECT_FALSE(Preferences::Has("anything"));
    EXPECT_FALSE(Preferences::Has("StorageDataReplaced"));
    EXPECT_EQ(Stored()->Common.PlayerId, 0u);
}

TEST_F(StorageManagerTest, WhatCannotBeReadCostsAsLittleAsPossible) {
    // Proper Base64, so the letters can be read and only the deciphering can fail.
    const auto scrawl = [](const char* key) {
        return [key] { Preferences::SetText(key, Base64::Encode("nobody has enciphered this")); };
    };
    // Moves the value to a key with "?" at its end: the entry is missing, but its content is still
    // there under a name that nobody asks for.
    const auto misspell = [](const char* key) {
        return [key] {
            Preferences::SetText(std::string(key) + "?", Preferences::GetText(key));
            Preferences::Delete(key);
        };
    };
    const auto write = [](const char* key, const char* text) {
        return [=] { Utils::SaveToLocal(key, text); };
    };
    // A damaged tree falls back on the copy from the restart before, so Ada returns with version 1
    // and one file is put aside. A damaged version leaves the tree alone: Eva stays, and the
    // version begins at 0 again, even if only one of the server's numbers was bad.
    const struct {
        const char* name;
        std::function<void()> damage;
        const char* player;
        std::uint64_t version;
        int lines, kept;  // Errors told, and files put aside.
    } cases[] = {
        {"the tree", scrawl("StorageData"), "Ada", 1, 1, 1},
        {"the tree's text", write("StorageData", "{\"StorageCommon\": {\"name\":"), "Ada", 1, 1, 1},
        {"another's text", write("StorageData", "{}"), "Ada", 1, 1, 1},
        {"the tree's name", misspell("StorageData"), "Ada", 1, 1, 1},
        {"the version's name", misspell("StorageVersion"), "Eva", 0, 1, 0},
        {"the version", scrawl("StorageVersion"), "Eva", 0, 1, 0},
        {"the server's version", write("RemoteStorageVersion", "-5"), "Eva", 0, 1, 0},
        {"the offered version", write("RemoteVersionLocal", "5 or 6"), "Eva", 0, 1, 0},
        {"nothing", [] {}, "Eva", 2, 0, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        // Closed first, since the files are about to be removed; each case begins with an empty
        // folder.
        Preferences::Close();
        std::filesystem::remove_all(folder);
        Restart();
        Common().Name = "Ada";
        Manager().SaveToLocal();
        Restart();  // Everything is in order, and copied.
        Common().Name = "Eva";
        Manager().SaveToLocal();
        // The damage comes after the last save and right before the restart, so that no later save
        // can write over it.
        one.damage();

        Restart();
        EXPECT_EQ(Common().Name, one.player);
        EXPECT_EQ(Manager().LocalVersion, one.version);
        const std::string errors = Errors();
        // Line breaks stand between the errors, so there is one error more than breaks, unless the
        // text is empty: "a\nb" counts as 2, "" as 0.
        EXPECT_EQ(std::count(errors.begin(), errors.end(), '\n') + !errors.empty(), one.lines) << errors;
        int kept = 0;
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            kept += entry.path().filename().string().starts_with("preferences.db.2");
        EXPECT_EQ(kept, one.kept);
    }
}

TEST_F(StorageManagerTest, KnowsTheDeviceSoonAndAsksItSeldom) {
    Routines routines;
    std::vector<double> told;
    LocalAttribution service([&](const std::string& line) {
        if (line == "Adjust SetSessionParameter playerId=7") told.push_back(Clock::RealTime());
    });
    AdjustPlugin plugin(service, {});
    plugin.inviteCode = "friend";
    plugin.attributionData = {.trackerName = "Autumn", .network = "other"};
    SDK::Instance().adjustPlugin = &plugin;
    Start();
    PrivacyModel::Instance().SetPrivacyAgreed(true);
    plugin.Initialize();
    Common().PlayerId = 7;
    Common().Marketing.Network = "first";
    const double start = Clock::RealTime();
    for (int i = 0; i < 2000; ++i) Frame(0.1);
    // The plugin lives in this test only, and the SDK holds a bare pointer to it. It is taken back
    // before the checks, so that nobody finds it after the test.
    SDK::Instance().adjustPlugin = nullptr;

    std::vector<int> seconds;
    for (const double time : told) seconds.push_back(int(time - start + 0.5));
    // The pauses double from 2 to 64 seconds and then stay: 1, 3, 7, 15, 31, 63, 127, 191. The
    // next would come at 255, past the 200 seconds that 2000 frames make.
    EXPECT_EQ(seconds, (std::vector{1, 3, 7, 15, 31, 63, 127, 191}));
    EXPECT_EQ(Common().Platform, 3);
    EXPECT_FALSE(Common().DeviceMemory->empty());
    EXPECT_EQ(Common().AdjustId, service.Adid());
    EXPECT_EQ(Common().InviteCode, "friend");
    EXPECT_EQ(Common().Marketing.Tracker, "Autumn");
    EXPECT_EQ(Common().Marketing.Network, "first") << "what is known stays";
}

TEST_F(StorageManagerTest, LetsGoOfThePlayersProgressAndFindsItAgain) {
    class Unknown : public StorageBase {};
    Restart();
    Common().Name = "Ada";
    EXPECT_FALSE(Manager().GetStorage<Unknown>());
    Manager().Release();
    // Nothing has saved Ada before Release, so Release must see to it. The frame after it must not
    // write the now empty tree over her progress.
    Frame(3);
    EXPECT_FALSE(Manager().Inited());
    EXPECT_FALSE(Manager().GetStorage<StorageCommon>());
    EXPECT_EQ(Manager().ToJson(), "{}");
    Manager().Init();
    EXPECT_EQ(Common().Name, "Ada");
}

TEST_F(StorageManagerTest, TellsOnceThatHeHasAnotherVersionOfTheGame) {
    files["Settings/AssetConfigController"] = R"({"VersionCode": "12"})";
    Start();
    std::string told;
    EventManager::Instance().Subscribe<NativeVersionChanged>(
        Bound(&Manager(), [&](const NativeVersionChanged& event) {
            told += event.OldVersion + " to " + event.NewVersion + " ";
        }));
    Common().NaviveVersion = "11";
    // The first check that sees a difference also stores the new version, so the later frames find
    // 12 and 12 and stay silent.
    for (int i = 0; i < 3; ++i) Frame(5);
    EXPECT_EQ(told, "11 to 12 ");
    EXPECT_EQ(Common().NaviveVersion, "12");
}

}  // namespace
