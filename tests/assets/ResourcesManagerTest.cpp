/*
 * Checks how a path leads to an asset, how long bundles stay open and assets stay cached, how bad
 * files are replaced, and which form of an atlas is shown. Build makes the packed bundles and
 * Install brings them to the player's folder; Packed and Mine name the two copies of one bundle.
 * Tests change files on disk without telling the manager, so the text that comes back shows
 * whether it was read anew or remembered. Answers that come later gather in one string, which is
 * emptied when it is read.
 */
#include <gmock/gmock.h>

#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/formats/AtlasConfigController.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Json.h"
#include "engine/draw/Texture.h"
#include "support/PackedWorld.h"

namespace fs = std::filesystem;

namespace {

using testing::HasSubstr;

class ResourcesManagerTest : public PackedWorldTest {
protected:
    // One frame more than the seconds need, so that rounding can't leave the sum just short:
    // Play(19) is 191 frames, or 19.1 seconds.
    static void Play(int seconds) {
        for (int i = 0; i < seconds * 10 + 1; ++i) Frame(0.1);
    }
    static ResourcesManager& Manager() { return ResourcesManager::Instance(); }
    static bool IsOpen(const std::string& key) {
        return Manager().AssetBundleCache.CheckAssetBundleExists(key);
    }

    // Plays the part of the downloader. The event carries no file, so a test writes the new bundle
    // itself beforehand.
    static void TellOfDownload(const std::string& bundleKey, const char* stage) {
        EventManager::Instance().Trigger<DownloadFileEvent>().Data(bundleKey, stage, "", 0).Trigger();
    }

    static std::string Load(const std::string& path) {
        const auto text = Manager().LoadResource<std::string>(path);
        return text ? *text : "none";
    }
    // Writes the answer down when it comes.
    void Ask(const std::string& path) {
        // The callback keeps a pointer to the test, so frames must bring the answer before the
        // test ends.
        Manager().LoadResourceAsync<std::string>(
            path, [this](const std::shared_ptr<const std::string>& text) {
                answers += (answers.empty() ? "" : " ") + (text ? *text : "none");
            });
    }
    std::string Answers() { return std::exchange(answers, {}); }

    std::string answers;
};

TEST_F(ResourcesManagerTest, AnAssetLiesInItsFoldersBundleOrIsBuiltIn) {
    Build("first", {{"Configs/Home", {{"Level.json", "bundled"}}}});
    WriteWhole(content / "Loading/tips.json", "built in");
    EXPECT_EQ(Load("Configs/Home/Level"), "none") << "it isn't installed yet";
    EXPECT_EQ(Load("Loading/tips"), "built in");
    EXPECT_FALSE(fs::exists(data / "DownLoad")) << "that is no reason to repair anything";
    // Just the bundled asset is complained of; the built in one was found without a bundle.
    EXPECT_EQ(Errors(), "Asset not found at path:Configs/Home/Level");

    Install();
    EXPECT_EQ(Load("Configs/Home/Level"), "bundled");
    EXPECT_EQ(Load("configs\\home\\level"), "bundled");
    EXPECT_EQ(Manager().LoadTemplate("Configs/Home/Level"), nullptr) << "a text is no template";
    Forgive(HasSubstr("Configs/Home/Level"));
    // Without this the first of the requests below would be answered from the cache, inside the
    // call.
    Manager().Clear();
    for (const char* path : {"Configs/Home/Level", "Loading/tips", "Configs/Home/b", "Nowhere/c"}) Ask(path);
    EXPECT_EQ(Answers(), "");
    Frame();
    // The answers go by bundle and not by the order of asking: the first and third paths share
    // Configs/Home, so the third is answered before the tips.
    EXPECT_EQ(Answers(), "bundled none built in none");
    Forgive(HasSubstr("Asset not found at path:"));
    Ask("Loading/tips");
    EXPECT_EQ(Answers(), "built in") << "it is in the cache";
}

TEST_F(ResourcesManagerTest, WhoeverMakesAssetsCanDoWithoutBundles) {
    Build("first", {{"Configs/Home", {{"Level.json", "bundled"}}}});
    // The plain files lie beside the content folder and not inside it, so the test removes them
    // itself at the end.
    const fs::path plain = content.string() + ".assets";
    // There is no such folder yet, so the manager complains and stays with the bundles. The same
    // call works further down, once the files have been written.
    Manager().SetUseAssetBundle(false);
    Forgive(HasSubstr("no plain files"));
    WriteWhole(plain / "Configs/Home/Level.json", "plain");
    WriteWhole(plain / "Configs/Home/Notes.text", "plain, too");
    Install();
    EXPECT_EQ(Load("Configs/Home/Level"), "bundled");
    EXPECT_EQ(FilePathTools::AssetBundleLoadPath(), Mine("").parent_path());
    Manager().SetUseAssetBundle(false);
    EXPECT_EQ(FilePathTools::AssetBundleLoadPath(), plain);
    // Notes.text can't be found without this. The suffix is added to the known ones, as Level.json
    // is still found.
    ResourcesManager::RegisterTypeSuffix(ResourceKind::Table, {".text"});
    EXPECT_EQ(Load("Configs/Home/Level"), "plain");
    EXPECT_EQ(Load("Configs/Home/Notes"), "plain, too");
    Manager().SetUseAssetBundle(true);
    // The plain text of the same path was cached a moment ago, so the switch must have dropped it.
    EXPECT_EQ(Load("Configs/Home/Level"), "bundled");
    fs::remove_all(plain);
}

TEST_F(ResourcesManagerTest, AnAssetCanLieDeeperOrInABundleThatSomebodyHolds) {
    Build("first", {{"Rooms", {{"sofa.json", "a sofa"}}}});
    Install();
    // By the rule of folders this asset would lie in a bundle for Rooms/Blue. The last argument
    // says how much of the path is inside the bundle, which leaves Rooms.
    const auto deep = Manager().LoadResource<std::string>("Rooms/Blue/Sofa", true, "Blue/Sofa");
    EXPECT_EQ(deep ? *deep : "none", "a sofa");
    const auto answered = [this](const std::shared_ptr<const std::string>& text) {
        answers += text ? *text : "none";
    };
    // The caller hands over an open bundle, so no path is looked up. The answer still comes frames
    // later.
    Manager().LoadFromAssetBundle<std::string>(Bundle::Open(Packed("rooms.ab")), "Sofa", answered);
    EXPECT_EQ(Answers(), "");
    Frame();
    Frame();
    EXPECT_EQ(Answers(), "a sofa");
}

TEST_F(ResourcesManagerTest, BundlesAreClosedAfterAWhileAndAssetsForgottenLater) {
    Build("first", {{"A", {{"1.json", "1"}, {"2.json", "2"}, {"3.json", "3"}, {"4.json", "4"}}}});
    Install();
    // Held until the end of the test, to see that clearing the cache doesn't touch what somebody
    // still has.
    const auto kept = Manager().LoadResource<std::string>("A/1");
    EXPECT_EQ(Load("A/2"), "2");
    Play(19);
    EXPECT_TRUE(IsOpen("a.ab"));
    // 19.1 and 1.1 seconds make 20.2, just beyond the 20 that an open bundle stays.
    Play(1);
    EXPECT_FALSE(IsOpen("a.ab"));

    WriteWhole(Mine("a.ab"), Bundle::Pack({{"1.json", "new"}, {"4.json", "4"}}));
    // Together with the time before, A/1 has now been cached for more than 120 seconds and is old
    // enough to be forgotten.
    Play(101);
    EXPECT_EQ(Load("A/1"), "1") << "only a search for something else clears the cache";
    // Not in the cache, so it is searched for. That search clears out what is too old and opens
    // the new file, from which A/1 comes next.
    EXPECT_EQ(Load("A/4"), "4");
    EXPECT_EQ(Load("A/1"), "new");
    EXPECT_EQ(*kept, "1");

    // Makes the next load go to the open bundle again, which counts as another use and lengthens
    // its stay beyond 20 seconds.
    Manager().RemoveCacheByPath("A/4");
    EXPECT_EQ(Load("A/4"), "4");
    Play(21);
    EXPECT_TRUE(IsOpen("a.ab")) << "it was found twice since it was opened";
}

TEST_F(ResourcesManagerTest, HowLongThingsStayCanBeChosen) {
    Build("first", {{"A", {{"1.json", "1"}, {"2.json", "2"}}}, {"B", {{"1.json", "b"}}}});
    Install();
    Manager().SetBundleCacheDuration(5);
    Manager().SetObjectCacheDuration(10);
    EXPECT_EQ(Load("A/1"), "1");
    // Gives back the names that aren't open, in the order of asking, whether such a bundle exists
    // or not.
    EXPECT_THAT(Manager().AssetBundleCache.GetNoOnMemoryNames({"b.ab", "a.ab", "c.ab"}),
                testing::ElementsAre("b.ab", "c.ab"));
    Play(5);
    EXPECT_FALSE(IsOpen("a.ab"));
    WriteWhole(Mine("a.ab"), Bundle::Pack({{"1.json", "new"}}));
    // 5.1 and 5.1 seconds make 10.2, more than the 10 chosen for assets. B/1 is loaded first
    // because it takes a search to clear the old A/1.
    Play(5);
    EXPECT_EQ(Load("B/1"), "b");
    EXPECT_EQ(Load("A/1"), "new");

    Play(5);
    Manager().Clear();
    Manager().SetAlwaysCache(true);
    EXPECT_EQ(Load("A/1"), "new");
    WriteWhole(Mine("a.ab"), Bundle::Pack({{"1.json", "newer"}}));
    // Far beyond both durations, and B/1 gives the search that would clear the cache. Still the
    // asset and its bundle stay.
    Play(200);
    EXPECT_EQ(Load("B/1"), "b");
    EXPECT_EQ(Load("A/1"), "new");
    EXPECT_TRUE(IsOpen("a.ab"));
    // Forgets the asset and closes its bundle as well, even while things are to be kept; otherwise
    // the changed file would not be read.
    Manager().ReleaseRes("A/1");
    EXPECT_FALSE(IsOpen("a.ab"));
    EXPECT_EQ(Load("A/1"), "newer");
}

TEST_F(ResourcesManagerTest, ATemplateFindsItsPartsInOtherBundles) {
    const Assets assets = {{"Windows", {{"Shop.template.json", R"({"use": "Parts/Panel", "name": "Shop"})"}}},
                           {"Parts", {{"Panel.template.json", R"({"children": [{"use": "Icons/Coin"}]})"}}},
                           {"Icons", {{"Coin.template.json", "{}"}}}};
    // Windows names Parts but not Icons, so the manager has to follow the chain to the end to find
    // the coin.
    Build("first", assets, {{"Windows", {"Parts"}}, {"Parts", {"Icons"}}});
    Install();
    const SceneObject* shop = Manager().LoadTemplate("Windows/Shop");
    ASSERT_TRUE(shop);
    EXPECT_TRUE(shop->Find("Coin"));
    Manager().Clear();
    // Both calls are made so that the request below starts with nothing loaded or open.
    Manager().UnLoadAllCache();
    Manager().LoadResourceAsync<SceneObject>("Windows/Shop",
                                             [this](const std::shared_ptr<const SceneObject>& tree) {
                                                 // The whole chain must be open before the callback
                                                 // runs, down to the bundle that Windows doesn't
                                                 // name.
                                                 EXPECT_TRUE(IsOpen("icons.ab"));
                                                 answers = tree->name;
                                             });
    Frame();
    EXPECT_EQ(Answers(), "Shop");
}

TEST_F(ResourcesManagerTest, BundlesThatNeedEachOtherHoldUpNobody) {
    const Assets assets = {{"A", {{"1.json", "a"}}}, {"B", {{"1.json", "b"}}}, {"C", {{"1.json", "c"}}}};
    // A needs B, B needs C and C needs A again; A also names itself, and C a bundle that doesn't
    // exist. Whoever waited for all of his bundles to be ready would wait forever.
    Build("first", assets, {{"A", {"B", "A"}}, {"B", {"C"}}, {"C", {"A", "Unknown"}}});
    Install();
    for (const char* path : {"A/1", "B/1", "C/1"}) Ask(path);
    Frame();
    // Three letters and two spaces make 5, so nobody is answered twice. The order is left open.
    EXPECT_THAT(Answers(),
                testing::AllOf(HasSubstr("a"), HasSubstr("b"), HasSubstr("c"), testing::SizeIs(5)));
    Manager().Clear();
    EXPECT_EQ(Load("A/1") + Load("B/1") + Load("C/1"), "abc");
}

TEST_F(ResourcesManagerTest, AMissingOrDamagedBundleIsPutRight) {
    const Assets assets = {{"A", {{"a.json", "whole"}}}};
    Build("first", assets);
    const std::string whole = ReadWhole(Packed("a.ab"));
    std::string changed = whole;
    // Flips one bit a little behind the name in the file. The size stays right, so the damage
    // shows in the contents alone.
    changed[whole.find("a.json") + 8] ^= 1;
    // Two times three times two rounds: with and without a packed copy to repair from, three kinds
    // of damage, and both ways of loading.
    for (const bool isPackaged : {true, false}) {
        // The first of the three becomes a missing file below, the second is cut in half, the
        // third has the changed bit.
        for (const std::string& damaged : {std::string(), whole.substr(0, whole.size() / 2), changed}) {
            for (const bool isAsked : {true, false}) {
                SCOPED_TRACE(std::to_string(damaged.size()) + (isPackaged ? " packaged" : "") +
                             (isAsked ? " asked" : ""));
                Build("first", assets);
                // The files must be whole before the restart and the installation. The damage is
                // done after both, so it meets a game that believes in its bundle.
                Restart();
                Install();
                WriteWhole(Mine("a.ab"), damaged);
                if (damaged.empty()) fs::remove(Mine("a.ab"));
                if (!isPackaged) fs::remove(Packed("a.ab"));
                if (isAsked) {
                    Ask("A/a");
                    Frame();
                } else {
                    answers = Load("A/a");
                }
                EXPECT_EQ(Answers(), isPackaged ? "whole" : "none");
                // With a packed copy the repair is silent and the list names the whole bundle
                // again. Without one the bad bundle is struck off the list and the asset is
                // reported as not found.
                EXPECT_EQ(Bundles(), isPackaged ? "a=whole" : "");
                EXPECT_EQ(Errors(), isPackaged ? "" : "Asset not found at path:A/a");
                // So that this round's damage isn't there when the next one restarts the game.
                WriteWhole(Mine("a.ab"), whole);
            }
        }
    }
}

TEST_F(ResourcesManagerTest, ADownloadTakesThePlaceOfWhatWasLoaded) {
    // All three assets carry the age, so any of them tells which file it was read from.
    const auto entries = [](const std::string& age) {
        return Bundle::Entries{{"1.json", age},
                               {"2.json", age},
                               {"Panel.template.json", R"({"children": [{"name": ")" + age + "\"}]}"}};
    };
    Build("first", {{"A", entries("old")}, {"B", {{"Shop.template.json", R"({"use": "A/Panel"})"}}}},
          {{"B", {"A"}}});
    Install();
    EXPECT_EQ(Load("A/1"), "old");
    const SceneObject* onScreen = Manager().LoadTemplate("B/Shop");
    WriteWhole(Mine("a.ab"), Bundle::Pack(entries("new")));
    TellOfDownload("a.ab", "start");
    // A/2 hasn't been loaded before, and the new file already lies on disk. The bundle that is
    // still open serves until the download is finished.
    EXPECT_EQ(Load("A/2"), "old");
    TellOfDownload("a.ab", "finish");
    EXPECT_EQ(Load("A/1"), "new");
    EXPECT_TRUE(Manager().LoadTemplate("B/Shop")->Find("new")) << "its part lies in the changed bundle";
    // A bare pointer to a template that has been replaced. The manager must keep the old tree
    // alive for windows that were made from it.
    EXPECT_TRUE(onScreen->Find("old"));
}

TEST_F(ResourcesManagerTest, EveryRequestIsAnsweredOnce) {
    Assets assets;
    std::string expected;
    // Numbers of three digits sort as text in the same way as they count, so the expected order is
    // that in which the folders are walked below.
    for (int i = 100; i < 160; ++i) {
        const std::string number = std::to_string(i);
        assets["Rooms/" + number] = {{"a.json", number}, {"b.json", "b"}};
        expected += (expected.empty() ? "" : " ") + number;
    }
    Build("first", assets);
    Install();
    for (const auto& [folder, entries] : assets) Ask(folder + "/a");
    Frame();
    EXPECT_EQ(Answers(), expected);

    Manager().Clear();
    Ask("Rooms/100/a");
    Ask("Rooms/100/a");
    // This must neither swallow the two waiting requests nor answer them twice.
    EXPECT_EQ(Load("Rooms/100/b"), "b") << "the same bundle is opened at once, meanwhile";
    Frame();
    EXPECT_EQ(Answers(), "100 100");

    int given = 0;
    // A missing bundle counts 100, so the sum tells both kinds apart: three found give 3, and one
    // missing after them gives 103.
    const auto count = [&](const std::shared_ptr<const Bundle>& bundle) { given += bundle ? 1 : 100; };
    // The first round opens the bundle, the second finds it open, and the third has to open it
    // again after the Clear.
    for (int i = 0; i < 3; ++i) {
        Manager().LoadAssetBundleAsync("Rooms/100.ab", count);
        Frame();
        if (i == 1) Manager().Clear();
    }
    EXPECT_EQ(given, 3);
    Manager().LoadAssetBundleAsync("rooms/unknown.ab", count);
    // No frame has passed: an unknown bundle is answered inside the call.
    EXPECT_EQ(given, 103);
    Forgive(HasSubstr("rooms/unknown.ab"));
}

class AtlasFormTest : public ResourcesManagerTest {
protected:
    // The settings give the atlas Toys two paths, first the full form of 4 pixels and then the
    // small one of 2. They are written before the manager is used.
    AtlasFormTest() {
        Build("first", {{"Atlas/Toys/Hd", Form(4)}, {"Atlas/Toys/Sd", Form(2)}});
        AtlasConfigController config;
        config.AtlasPathNodeList = {{"Toys", "Atlas/Toys/Hd/Toys", "Atlas/Toys/Sd/Toys"}};
        WriteWhole(content / "Settings/AtlasConfigController.json", Json::Write(config));
        Install();
    }
    // Loaded atlases are kept outside the fixture, and the next test would find this one.
    ~AtlasFormTest() override { Atlases::Unload("Toys"); }

    // An atlas of one sprite with so many pixels each way.
    static Bundle::Entries Form(int size) {
        // The size of the sprite is 4 by 4 in either form, while its rectangle and texture follow
        // the pixels. So the width of the texture names the form.
        const std::string edge = std::to_string(size);
        const Pixels pixels{size, size, std::vector<std::uint8_t>(std::size_t(size * size) * 4)};
        return {{"Toys.0.png", pixels.ToPng()},
                {"Toys.atlas.json",
                 R"({"pages": ["Toys.0.png"], "sprites": {"ball": {"size": [4, 4], "rect": [0, 0, )" + edge +
                     ", " + edge + "]}}}"}};
    }
    // Asks the manager, which loads the atlas when needed. Atlases::Find, which some tests use
    // instead, looks at what is loaded already. 0 means that there is no sprite.
    static int PixelsOfBall() {
        const Sprite* ball = Manager().GetSpriteVariant("Toys", "ball");
        return ball ? ball->texture->Width() : 0;
    }
};

TEST_F(AtlasFormTest, WeakDevicesGetTheSmallForm) {
    EXPECT_EQ(PixelsOfBall(), 4);
    Manager().UseSDAtlas(true);
    EXPECT_EQ(PixelsOfBall(), 2);
    Manager().UseSDAtlas(false);
    EXPECT_EQ(PixelsOfBall(), 4);
    Manager().AddAtlasPrefix("Atlas/");
    // The prefix completes the path to Atlas/Toys/Sd/Toys. A path that names its form gets that
    // form, although the full one is in use.
    EXPECT_EQ(Manager().GetSprite("Toys/Sd/Toys", "ball")->texture->Width(), 2);
}

TEST_F(AtlasFormTest, AnAtlasThatNoSettingsKnowComesByItsPath) {
    constexpr const char* path = "Toys/Hd/Toys";
    Manager().AddAtlasPrefix("Atlas/");
    const auto answered = [this](bool isHere) { answers += isHere ? "here" : "none"; };
    Manager().LoadSpriteAtlasAsync(path, answered);
    EXPECT_EQ(Answers(), "");
    // An atlas takes several frames, where a text came after one.
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_EQ(Answers(), "here");
    EXPECT_EQ(Atlases::Find("Toys/ball")->texture->Width(), 4);

    // Drops the atlas but leaves its bundle open. The two immediate ways below must close the
    // bundle too.
    Manager().UnloadSpriteAtlas(path);
    EXPECT_FALSE(Atlases::IsLoaded("Toys"));
    EXPECT_TRUE(IsOpen("atlas/toys/hd.ab"));
    Manager().AssetBundleCache.Clear();
    for (const auto unload : {&ResourcesManager::UnloadSpriteAtlasImmediate,
                              &ResourcesManager::UnloadSpriteAtlasImmediateExist}) {
        // Three requests in a row must not keep the bundle open when it is unloaded at once.
        for (int i = 0; i < 3; ++i) EXPECT_TRUE(Manager().GetSprite(path, "ball"));
        EXPECT_TRUE(IsOpen("atlas/toys/hd.ab"));
        (Manager().*unload)(path);
        EXPECT_FALSE(Atlases::IsLoaded("Toys"));
        EXPECT_FALSE(IsOpen("atlas/toys/hd.ab"));
    }
    Manager().LoadSpriteAtlasAsync("Nowhere/Toys", answered);
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_EQ(Answers(), "none");
    Forgive(HasSubstr("Nowhere/Toys"));
}

// Every tile on a board asks, long after the bundle has been closed.
TEST_F(AtlasFormTest, AskingForALoadedAtlasOpensNothing) {
    EXPECT_TRUE(Manager().IsAtlasHere("Toys"));
    EXPECT_EQ(PixelsOfBall(), 4);
    // If these questions counted as uses, the bundle would still be open after the 20 seconds
    // below.
    for (int tile = 0; tile < 100; ++tile) EXPECT_TRUE(Manager().IsAtlasHere("Toys"));
    Play(20);
    EXPECT_FALSE(IsOpen("atlas/toys/hd.ab"));
    EXPECT_TRUE(Manager().IsAtlasHere("Toys"));
    // The question before this was answered from the loaded atlas and didn't open the bundle
    // again.
    EXPECT_FALSE(IsOpen("atlas/toys/hd.ab"));
    EXPECT_FALSE(Manager().IsAtlasHere("Nowhere"));
}

TEST_F(AtlasFormTest, ANewerFileIsShownFromTheNextLoadOn) {
    EXPECT_EQ(PixelsOfBall(), 4);
    WriteWhole(Mine("atlas/toys/hd.ab"), Bundle::Pack(Form(8)));
    // The event doesn't exchange the texture by itself. It makes the next request through the
    // manager load the file again.
    TellOfDownload("atlas/toys/hd.ab", "finish");
    EXPECT_EQ(Atlases::Find("Toys/ball")->texture->Width(), 4) << "what is on screen stays";
    EXPECT_EQ(PixelsOfBall(), 8);
}

TEST_F(AtlasFormTest, TheFullFormStandsInOnAWeakDevice) {
    fs::remove(Mine("atlas/toys/sd.ab"));
    // The packed copy has to go as well, or the missing file would be repaired from it.
    fs::remove(Packed("atlas/toys/sd.ab"));
    Manager().UseSDAtlas(true);
    EXPECT_EQ(PixelsOfBall(), 4);
}

TEST_F(AtlasFormTest, TheSmallFormStandsInUntilTheFullOneHasCome) {
    const std::string full = ReadWhole(Mine("atlas/toys/hd.ab"));
    fs::remove(Mine("atlas/toys/hd.ab"));
    fs::remove(Packed("atlas/toys/hd.ab"));
    EXPECT_EQ(PixelsOfBall(), 2);
    // No event tells of this file. The manager must look for the full form again whenever the
    // small one stands in.
    WriteWhole(Mine("atlas/toys/hd.ab"), full);
    EXPECT_EQ(PixelsOfBall(), 4);

    // One name, although both forms have been loaded in turn.
    EXPECT_THAT(Manager().GetAllCachedAtlasName(), testing::ElementsAre("Toys"));
    // The folder before the name doesn't matter here. The bundles of both forms have to be closed,
    // not just that of the form in use.
    Manager().UnloadSpriteAtlasImmediateVariant("Local/Toys");
    EXPECT_FALSE(Atlases::IsLoaded("Toys"));
    EXPECT_FALSE(IsOpen("atlas/toys/hd.ab") || IsOpen("atlas/toys/sd.ab"));
    EXPECT_THAT(Manager().GetAllCachedAtlasName(), testing::IsEmpty());
}

}  // namespace
