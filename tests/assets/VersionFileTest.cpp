/*
 * Checks how lists of asset bundles are parsed, merged and compared to decide what has to be
 * downloaded. The first tests use VersionInfo, group settings and bundle keys by themselves. The
 * later ones go through the VersionManager singleton: Have writes a record to disk and loads it,
 * Offer hands over a server answer, and the update queries compare the two. Both stay in the
 * manager until replaced, so a case has to set whichever side it relies on.
 */
#include <gmock/gmock.h>

#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/BundleKey.h"
#include "engine/time/Clock.h"
#include "support/PackedWorld.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The exact text matters: UI stands before Data, so groups must keep their order rather than be
// sorted, null must not turn into an empty string, and the Crc is the largest unsigned 32-bit
// number, which a signed int cannot hold.
constexpr const char* written =
    R"({"Version":"v1_0_0","ResGroups":{"UI":{"AssetBundles":{"ui/b.ab":{"AssetBundleName":"ui/b.ab",)"
    R"("DependenciesBundleNames":["ui/a.ab"],"HashString":"h","Md5":null,"Crc":4294967295,"State":1,)"
    R"("FromOutside":false,"AssetBundleNameOutside":null,"AssetBundleGroupOutside":null,)"
    R"("AssetBundlePathOutside":null}},"Version":null,"UpdateWholeGroup":true},"Data":{"AssetBundles":{},)"
    R"("Version":null,"UpdateWholeGroup":false}},"UniqueID":"id","EngineVersion":null,)"
    R"("ResPublicLibraryCommits":[]})";

using VersionFileTest = WorldTest;

TEST_F(VersionFileTest, ReadAndWrittenAgainItIsTheSameText) {
    const auto version = VersionInfo::Parse(written);
    ASSERT_TRUE(version);
    EXPECT_EQ(version->Text(), written);

    std::string blank = written;
    blank.replace(blank.find(R"("h")"), 3, R"(" h\n")");
    EXPECT_EQ(VersionInfo::Parse(blank)->Text(), written) << "blanks around a digest are none of it";
}

TEST_F(VersionFileTest, BadVersionFilesAreRefusedAndKeysStayInTheFolder) {
    const std::string whole = written;
    // Text cut short, empty, not JSON, or with a list where an object belongs is refused whole,
    // whereas a bad key below costs just its own entry.
    for (const std::string& text : {whole.substr(0, 200), std::string(), std::string("<html>"),
                                    std::string(R"({"ResGroups": {"UI": {"AssetBundles": []}}})")})
        EXPECT_FALSE(VersionInfo::Parse(text)) << text;
    // The four backslashes in this literal are two in the JSON, which stand for one in the key.
    for (const char* key : {"../b.ab", "/b.ab", "ui//b.ab", "ui\\\\b.ab", ""}) {
        std::string text = whole;
        const auto at = text.find("\"ui/b.ab\":{");
        EXPECT_THAT(VersionInfo::Parse(text.replace(at + 1, 7, key))->GetAllBundles(), ElementsAre()) << key;
        Forgive(HasSubstr("left out"));
    }
}

TEST_F(VersionFileTest, ANewGroupComesWithAllThatIsSaidOfIt) {
    VersionInfo version;
    version.Refresh("Rooms",
                    {.AssetBundles = {{"a.ab", {.Md5 = "old"}}}, .Version = "v2", .UpdateWholeGroup = true});
    // Refreshing an existing group takes over the bundles but not the group's own fields: v3 is
    // dropped and the flag stays set.
    version.Refresh("Rooms", {.AssetBundles = {{"a.ab", {.Md5 = "new"}}}, .Version = "v3"});
    const VersionItemInfo& group = *version.GetVersionItemInfo("Rooms");
    EXPECT_EQ(group.Version, "v2");
    EXPECT_TRUE(group.UpdateWholeGroup);
    EXPECT_EQ(group.Find("a.ab")->Md5, "new");
}

TEST_F(VersionFileTest, OfTwoEntriesWithOneNameTheFirstCounts) {
    VersionItemInfo rooms;
    rooms.Add("a.ab", {.FromOutside = true, .AssetBundleNameOutside = "Shared"});
    rooms.Add("a.ab", {.AssetBundleNameOutside = "Another"});
    VersionInfo version;
    version.Add("Rooms", rooms);
    // Were this empty group to replace the first, the lookup would go on to a.ab in UI, which is
    // not from outside.
    version.Add("Rooms", {});
    version.Add("UI", {.AssetBundles = {{"a.ab", {}}, {"b.ab", {}}}});
    EXPECT_TRUE(version.GetAssetBundleFromOutside("a.ab"));
    EXPECT_EQ(version.GetAssetBundleNameOutside("a.ab"), "Shared");
    EXPECT_FALSE(version.GetAssetBundleFromOutside("b.ab") || version.GetAssetBundleFromOutside("c.ab"));
    // Asking whether an unknown bundle is from outside is no error, but asking for its name there
    // is, so the log is checked in between.
    EXPECT_EQ(Errors(), "");
    EXPECT_EQ(version.GetAssetBundleNameOutside("c.ab"), "");
    Forgive(HasSubstr("can not find : c.ab"));
}

TEST(AssetConfigTest, GroupsTellWhereTheirBundlesComeFrom) {
    const BundleState own{.Path = "Configs/Home", .InInitialPacket = true}, fetched{.Path = "Rooms/Blue"},
        shared{.Path = "Fonts", .InInitialPacket = true, .FromOutside = true, .PathOutside = "Lib/Fonts"},
        rare{.Path = "Icons", .FromOutside = true, .PathOutside = "Lib/Icons"};
    const BundleGroup group{.Paths = {own, fetched, shared, rare}};
    // The flag picks the group's own bundles when true and those from outside when false. Paths
    // for the initial packet come in lower case, while GetBundlePaths keeps them as written.
    EXPECT_THAT(group.GetInInitialPacketPaths(true), ElementsAre("configs/home"));
    EXPECT_THAT(group.GetInInitialPacketPaths(false), ElementsAre("fonts"));
    EXPECT_THAT(group.GetBundlePaths(true), ElementsAre("Configs/Home", "Rooms/Blue"));
    EXPECT_THAT(group.GetBundlePaths(false), ElementsAre("Fonts", "Icons"));
    EXPECT_EQ(group.GetOutsideBundles().size(), 2u);
    EXPECT_EQ(group.GetInInitialPacketOutsideBundles().front().Path, "Fonts");
    EXPECT_EQ(group.GetBundleByPathOutside("lib/icons.ab")->Path, "Icons");
    EXPECT_EQ(group.GetBundleByPathOutside("icons.ab"), nullptr);
    for (const char* key : {"configs/home.ab", "fonts.ab"}) EXPECT_TRUE(group.IsInInitialPacket(key)) << key;
    for (const char* key : {"Configs/Home.ab", "rooms/blue.ab", "unknown.ab", ""})
        EXPECT_FALSE(group.IsInInitialPacket(key)) << key;

    AssetConfigController config;
    // The group's own fonts beside the Fonts from outside is no repetition, but a second
    // Rooms/Blue is, even in another group.
    config.Groups = {group, {.Paths = {{.Path = "fonts"}}}};
    EXPECT_TRUE(config.IsPathsNoRepetition());
    config.Groups.push_back({.Paths = {fetched}});
    EXPECT_FALSE(config.IsPathsNoRepetition());
}

TEST(BundleKeyTest, AssetsLieInTheBundleOfTheirFolder) {
    EXPECT_EQ(BundleKey::OfAsset("Activity/Easter/EasterRewardItemSmall"), "activity/easter.ab");
    EXPECT_EQ(BundleKey::OfAsset("Activity\\Easter\\Egg"), "activity/easter.ab");
    EXPECT_EQ(BundleKey::OfAsset("alone"), ".ab");
    // The second argument is the part of the path inside the bundle: a/b/c/d less C/D, whatever
    // its case, leaves a/b. A part that does not end the path throws.
    EXPECT_EQ(BundleKey::OfAsset("a/b/c/d", "C/D"), "a/b.ab");
    EXPECT_THROW(BundleKey::OfAsset("a/b/c/d", "x"), std::invalid_argument);
}

// What the player has and what the server offers, for both kinds of groups.
class UpdateTest : public PackedWorldTest {
protected:
    // An empty name leaves the group out, so that having no group can be told from having an empty
    // one; hashes must then be empty too, or they would create a nameless group. The Md5 is made
    // from the hash, so hash 2 shows up as md5 2.
    static VersionInfo Version(const std::string& group, bool isWhole,
                               const std::map<std::string, std::string>& hashes) {
        VersionInfo version{.Version = "v1_2"};
        if (!group.empty()) version.ResGroups[group].UpdateWholeGroup = isWhole;
        for (const auto& [key, hash] : hashes)
            version.ResGroups[group].Refresh(
                key, {.AssetBundleName = key, .HashString = hash, .Md5 = "md5 " + hash});
        return version;
    }

    static VersionManager& Manager() { return VersionManager::Instance(); }

    // Takes this for the player's own record.
    void Have(const VersionInfo& version) {
        // The record has to be loaded by the time Start returns, since tests query it without
        // running a frame.
        WriteWhole(Mine("Version.txt"), version.Text());
        Manager().Start(Manager().LoadLocalVersionFile([] {}));
    }
    static void Offer(const VersionInfo& version) {
        EXPECT_TRUE(Manager().TakeRemoteVersionFile("", {200, version.Text()}));
    }
    // An empty key asks about the whole group. The result is empty when nothing is to be fetched.
    static std::string Updates(const std::string& key = {}) {
        std::string files;
        for (const auto& [file, md5] : Manager().GetUpdateFilesDict("G", key))
            files += file + "=" + md5 + " ";
        return files;
    }
};

TEST_F(UpdateTest, OnlyWhatIsMissingOrDifferentIsFetched) {
    Build("", {});
    // There is no file for lost.ab, though the record below lists it with the server's hash: it
    // must be fetched all the same. The blank in the hash of same.ab must not count as a
    // difference.
    WriteWhole(Mine("same.ab"), "");
    WriteWhole(Mine("old.ab"), "");
    const std::map<std::string, std::string> mine = {{"same.ab", "1 "}, {"old.ab", "1"}, {"lost.ab", "1"}};
    const std::map<std::string, std::string> offered = {
        {"same.ab", "1"}, {"old.ab", "2"}, {"lost.ab", "1"}, {"new.ab", "3"}};
    // The player's flag decides whether the group goes as a whole; the server's counts when the
    // player has no such group. So the first case lists what is outdated, while the third, with
    // the flags reversed, yields nothing without a key. In the last two same.ab is fetched
    // although its file exists, for the player has no record of it.
    const struct {
        VersionInfo mine, offered;
        std::string key, updates;
    } cases[] = {
        {Version("G", true, mine), Version("G", false, offered), "",
         "lost.ab=md5 1 new.ab=md5 3 old.ab=md5 2 "},
        {Version("G", true, mine), Version("Other", false, {}), "", ""},
        {Version("G", false, mine), Version("G", true, offered), "", ""},
        {Version("G", false, mine), Version("G", true, offered), "same.ab", ""},
        {Version("G", false, mine), Version("G", true, offered), "old.ab", "old.ab=md5 2 "},
        {Version("G", false, mine), Version("G", true, offered), "new.ab", "new.ab=md5 3 "},
        {Version("", false, {}), Version("G", true, {{"same.ab", "1"}}), "", "same.ab=md5 1 "},
        {Version("", false, {}), Version("G", false, offered), "same.ab", "same.ab=md5 1 "},
    };
    for (const auto& [mine, offered, key, updates] : cases) {
        Have(mine);
        Offer(offered);
        EXPECT_EQ(Updates(key), updates);
    }
    EXPECT_EQ(Errors(), "");
    EXPECT_EQ(Updates("nowhere.ab"), "");
    Forgive(HasSubstr("error"));
    // Now neither side knows G, which is reported; in the second case above the player had it and
    // nothing was said.
    Offer(Version("Other", false, {}));
    Have(Version("", false, {}));
    EXPECT_EQ(Updates(), "");
    Forgive(HasSubstr(":G"));
}

TEST_F(UpdateTest, OfflineNothingThatThePlayerHasCountsAsOutdated) {
    Build("built", {{"Room", {{"a.json", "1"}}}});
    Install();
    auto version = VersionInfo::Parse(ReadWhole(Mine("Version.txt"))).value();
    // No server answer is taken here, so a hash unlike the built-in one is no reason to fetch. A
    // missing file still is, as the removal below shows.
    version.ResGroups["All"].Refresh("room.ab", {.AssetBundleName = "room.ab", .HashString = "newer"});
    Have(version);
    EXPECT_TRUE(Manager().GetUpdateFilesDict("All", "room.ab").empty());
    std::filesystem::remove(Mine("room.ab"));
    EXPECT_EQ(Manager().GetUpdateFilesDict("All", "room.ab").size(), 1u);
}

TEST_F(UpdateTest, EachAnswerOfTheServerHasItsConsequence) {
    Build("built", {});
    Frame(1);
    // No answer, an error status, a page that is not JSON and an empty object are refused alike,
    // so status 200 alone does not make a version valid.
    for (const VersionManager::Response& response :
         {VersionManager::Response{0, ""}, {404, "{}"}, {200, "<html>"}, {200, "{}"}}) {
        EXPECT_FALSE(Manager().TakeRemoteVersionFile("there", response));
        EXPECT_FALSE(Manager().IsVersionInfoValid());
        EXPECT_EQ(Manager().GetResDesplayVersion(), "v1.0.0") << "the built-in file stands in";
    }
    Forgive(HasSubstr("StatusCode = 404"));
    Offer(Version("G", true, {{"a.ab", "1"}}));
    Have({});
    EXPECT_TRUE(Manager().IsVersionInfoValid());
    EXPECT_EQ(Manager().GetResDesplayVersion(), "v1.2");
    EXPECT_EQ(Manager().GetResRootVersion(), "v1_2");
    EXPECT_EQ(Manager().GetRemoteAssetBundleUrl("a.ab"), "android/v1_2/a.ab");
    EXPECT_EQ(Manager().GetRemoteAssetBundleUrl("b.ab"), "");
    Manager().RefreshRemoteToLocal({"a.ab"});
    EXPECT_TRUE(VersionInfo::Parse(ReadWhole(Mine("Version.txt")))->ResGroups["G"].UpdateWholeGroup);
    // One second at this speed is a million, about 11.6 days. The speed is put back because it
    // belongs to the clock as a whole.
    Clock::SetSpeed(1e6);
    Frame(1);
    Clock::SetSpeed(1);
    EXPECT_FALSE(Manager().IsVersionInfoValid()) << "a day later it is asked for again";
}

TEST_F(UpdateTest, AGroupIsTakenOverBundleByBundleOrAsAWhole) {
    Build("built", {});
    // Reads the record back from disk, so a change made just in memory would not show.
    const auto record = [] {
        std::string hashes;
        const VersionInfo record = Manager().LoadVersionFileInDownloadPath().value_or(VersionInfo());
        for (const std::string& key : record.GetAllBundles())
            hashes += key + "=" + record.FindBundle(key)->HashString + " ";
        return hashes;
    };
    const std::map<std::string, std::string> mine = {{"a.ab", "1"}, {"b.ab", "1"}, {"old.ab", "1"}};
    const VersionInfo offered = Version("G", false, {{"a.ab", "2"}, {"b.ab", "2"}});
    // Bundle by bundle, a.ab alone moves to hash 2. As a whole, the server's list replaces the
    // group, so old.ab disappears. If the server lacks the group or the bundle, the record stays
    // as it was, and this is an error unless the player lacks the group too.
    const struct {
        bool isWhole;
        VersionInfo offered;
        std::string group, key, record, error;
    } cases[] = {
        {false, offered, "G", "a.ab", "a.ab=2 b.ab=1 old.ab=1 ", ""},
        {false, offered, "G", "old.ab", "a.ab=1 b.ab=1 old.ab=1 ",
         "远端没有资源:old.ab, the server has no such bundle in G"},
        {false, offered, "Other", "a.ab", "a.ab=1 b.ab=1 old.ab=1 ", ""},
        {true, offered, "G", "", "a.ab=2 b.ab=2 ", ""},
        {true, Version("Other", true, {}), "G", "", "a.ab=1 b.ab=1 old.ab=1 ",
         "远端没有资源:, the server has no such bundle in G"},
    };
    for (const auto& [isWhole, offered, group, key, expected, error] : cases) {
        Have(Version("G", isWhole, mine));
        Offer(offered);
        Manager().RefreshRemoteToLocal(group, key);
        EXPECT_EQ(record(), expected) << group << key;
        EXPECT_EQ(Errors(), error);
    }
    // The last case offered no G. The player's record still lists old.ab, so it belongs to the
    // group, but it is not to be fetched, as the server has none.
    Offer(offered);
    EXPECT_THAT(Manager().GetFilesInGroup("G"), ElementsAre("a.ab", "b.ab", "old.ab"));
    EXPECT_THAT(Manager().GetUpdateFiles("G", ""), ElementsAre("a.ab", "b.ab"));
}

TEST_F(UpdateTest, TheFirstRecordIsTheOneThatCameWithTheGame) {
    Build("built", {});
    const auto& manager = Manager();
    EXPECT_TRUE(manager.IsFirstInstall() && manager.IsNeedCopyFilesToDownloadPath());
    EXPECT_FALSE(manager.LoadVersionFileInDownloadPath());
    manager.SaveInitialVersionFileToDownloadPath();
    EXPECT_FALSE(manager.IsFirstInstall() || manager.IsNeedCopyFilesToDownloadPath());
    EXPECT_EQ(manager.LoadVersionFileInDownloadPath()->UniqueID, "built");
    // This record has no UniqueID and says v1_2, so it does not match the built-in one.
    Have(Version("G", true, {}));
    EXPECT_TRUE(manager.IsNeedCopyFilesToDownloadPath()) << "it is of another version";
}

// Of the server's own bundles, and of those in a library that several games share.
TEST_F(UpdateTest, AddressesHoldWhatNamesMayHold) {
    Build("built", {});
    // The blank and the # have to be escaped, since a bare # would end the path of an address, but
    // the slash must stay.
    VersionInfo version = Version("G", true, {{"ui/a b#1.ab", "1"}});
    version.ResPublicLibraryCommits = {
        {.CustomName = "Shared", .Res_Server_URL_Release = "there", .Commit = "c1"}};
    // Release and beta get the same address, so the result does not depend on which is chosen.
    version.ResPublicLibraryCommits[0].Res_Server_URL_Beta = "there";
    // The library name has to match the CustomName of a commit: Shared leads to c1, while Nobody's
    // matches none and gives an empty address. The path comes from AssetBundlePathOutside, not
    // from the key, and its % becomes %25 so that it is not taken for an escape.
    const auto fromLibrary = [&](const char* key, const char* library) {
        version.ResGroups["G"].Refresh(key, {.AssetBundleName = key,
                                             .FromOutside = true,
                                             .AssetBundleNameOutside = library,
                                             .AssetBundlePathOutside = "ui/50% ?.ab"});
    };
    fromLibrary("shared.ab", "Shared");
    fromLibrary("lost.ab", "Nobody's");
    Offer(version);
    EXPECT_EQ(Manager().GetRemoteAssetBundleUrl("ui/a b#1.ab"), "android/v1_2/ui/a%20b%231.ab");
    EXPECT_EQ(Manager().GetRemoteAssetBundleUrl("shared.ab"),
              "there/android/c1/v10000_0_1/ui/50%25%20%3F.ab");
    EXPECT_EQ(Manager().GetRemoteAssetBundleUrl("lost.ab"), "");
}

}  // namespace
