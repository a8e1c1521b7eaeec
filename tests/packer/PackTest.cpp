/*
 * Packs small folders of content and checks what comes out: atlases, bundles, version files, room
 * tables, and the lines that name a fault. The fixture writes a minimal valid content, and a test
 * adds or breaks files with Write. Run then packs, or Refusals packs and returns the lines of a
 * Refused exception, where an empty set means that it went through. Results are read back from the
 * pack folder. Most tests pack repeatedly into the same folders, so what an earlier run left there
 * is part of what they check.
 */
#include "packer/Pack.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <fstream>
#include <nlohmann/json.hpp>

#include "assets/formats/AssetUtils.h"
#include "assets/formats/VersionInfo.h"
#include "engine/data/Bundle.h"
#include "engine/draw/PictureFile.h"
#include "packer/Sources.h"

namespace fs = std::filesystem;

namespace packer {

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::Ge;
using testing::HasSubstr;
using testing::Le;
using testing::UnorderedElementsAre;

// The patterns overlap on purpose at Configs/Both, which both Tables and UI claim; one of the
// refusals below needs that. Atlases leaves out updateWholeGroup, which then has to read as false.
constexpr const char* table = R"({"builtIn": ["Atlases", "Plain", "Settings"], "groups": {
    "Tables": {"updateWholeGroup": true, "folders": ["Configs/**"]},
    "UI": {"updateWholeGroup": true, "folders": ["UI/*", "Configs/Both"]},
    "Atlases": {"folders": ["SpriteAtlas/**"]}}})";

class PackTest : public testing::Test {
protected:
    // Leaves a content that packs without a refusal. Tests rely on this: they expect exactly one
    // line after they have added one fault.
    PackTest() {
        fs::create_directories(folder_);
        // No test fetches anything.
        setenv("XDG_CACHE_HOME", (folder_ / "cache").c_str(), 1);
        // With an empty PATH no command is found. The case that expects "npm" in its refusal
        // depends on it.
        setenv("PATH", "", 1);
        // Says which fields of a component name a sprite or a style. Through this the packer can
        // tell that "Small/none" or "Loud" leads nowhere.
        std::ofstream(components_)
            << R"({"Image": {"fields": {"sprite": "sprite"}}, "Label": {"fields": {"style": "style"}}})";
        Write("drawings/sheet.svg", Sheet("#ff0000"));
        Write("atlases/Small.json", R"({"sprites": {"dot": {"svg": "sheet.svg#dot"}}})");
        // Everything is built in at first. Tests that are about bundles write another table over
        // this one.
        Write("bundles.json", R"({"builtIn": ["**"]})");
    }
    ~PackTest() override { fs::remove_all(folder_); }

    // A sheet with a coloured square of 10 units inside an empty edge.
    static std::string Sheet(const std::string& colour) {
        // The drawing "dot" is 20 by 16, and its square starts 4 to the right and 3 down. These
        // numbers come back as size and trim in the atlas.
        return R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100">
            <svg id="dot" x="50" y="30" width="20" height="16">
            <rect x="4" y="3" width="10" height="10" fill=")" +
               colour + R"("/></svg></svg>)";
    }

    // Replaces a file that is there already, which is how tests change a source between two runs.
    // Missing folders are made first, because ofstream would fail silently without them.
    void Write(const std::string& file, const std::string& text) const {
        fs::create_directories((content_ / file).parent_path());
        std::ofstream(content_ / file) << text;
    }

    // A file of texts that say the same in all languages.
    void WriteTexts(const std::string& file, const std::vector<std::string>& keys) const {
        // The texts are complete in ten languages, so that a refusal in a test comes from what it
        // left out on purpose.
        nlohmann::json texts;
        for (const std::string& key : keys)
            for (const char* language : {"en", "de", "fr", "pt", "es", "it", "ru", "kr", "jp", "zht"})
                texts[key][language] = "Word";
        Write("texts/" + file, texts.dump());
    }

    void Run() const { Pack(content_, pack_, components_); }

    // Catches Refused alone. Another exception passes through and fails the test. The lines form a
    // set and are therefore sorted and without repetitions, which matters where a test looks at
    // the first or the last.
    std::set<std::string> Refusals() const {
        try {
            Run();
        } catch (const Refused& refused) {
            return refused.lines;
        }
        return {};
    }

    // All files below a folder of the pack.
    std::map<std::string, std::string> Bytes(const std::string& folder) const {
        // Keyed by path relative to the folder, so comparing two such maps finds missing,
        // additional and changed files at once.
        std::map<std::string, std::string> files;
        for (const auto& entry : fs::recursive_directory_iterator(pack_ / folder))
            if (entry.is_regular_file())
                files[fs::relative(entry.path(), pack_ / folder)] = ReadFile(entry.path());
        return files;
    }

    nlohmann::json Read(const std::string& file) const {
        return nlohmann::json::parse(ReadFile(pack_ / file));
    }

    // The process id keeps test programs that run at the same time out of each other's folders.
    const fs::path folder_ = fs::temp_directory_path() / ("packer" + std::to_string(getpid()));
    // Members are built in the order they are declared, so folder_ has to stay above these. Pack
    // is never told of assets_; the drawn files are expected beside the pack, under its name with
    // ".assets" behind it.
    const fs::path content_ = folder_ / "content", pack_ = folder_ / "pack",
                   assets_ = folder_ / "pack.assets";
    const fs::path components_ = folder_ / "components.json";
};

TEST_F(PackTest, SpritesAreTrimmedAndBleedTheirColourIntoTheirPadding) {
    Run();
    // The square of 10 lies behind a padding of 2, which gives the rect and a page of 2 + 10 + 2 =
    // 14. The empty edge that was cut off is remembered as trim, 4 from the left and 3 from the
    // top, within the size of 20 by 16.
    EXPECT_EQ(Read("Atlases/Small.atlas.json"), nlohmann::json::parse(R"({"pages": ["Small.0.webp"],
        "sprites": {"dot": {"page": 0, "rect": [2, 2, 10, 10], "size": [20, 16], "trim": [4, 3]}}})"));

    const Pixels page = PictureFile::Decode(ReadFile(pack_ / "Atlases/Small.0.webp"));
    ASSERT_EQ(std::pair(page.width, page.height), std::pair(14, 14));
    for (int y = 0; y < page.height; ++y) {
        for (int x = 0; x < page.width; ++x) {
            const auto* pixel = &page.rgba[std::size_t(y * page.width + x) * 4];
            // The square covers 2 to 11 in both directions. The padding around it is fully
            // transparent and yet red, so that smoothing at the edge of the sprite mixes in no
            // foreign colour.
            const bool isInside = std::min(x, y) >= 2 && std::max(x, y) < 12;
            // The file keeps colours as well as eyes can tell, and how solid they are exactly.
            EXPECT_THAT(std::vector<int>(pixel, pixel + 4),
                        ElementsAre(Ge(253), Le(2), Le(2), isInside ? 255 : 0))
                << x << ", " << y;
        }
    }
}

TEST_F(PackTest, DrawsOnlyWhatChanged) {
    Write("drawings/other.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)");
    Write("atlases/Other.json", R"({"sprites": {"other": {"svg": "other.svg"}}})");
    // A comment is dropped, quotes and all, but the two slashes inside the name "c//" stay. The
    // number loses its needless zero.
    Write("settings/AppInfo.json", "{\"a\": 1.50, // \"b\"\n \"c//\": [1, 2]}");
    Run();
    EXPECT_EQ(ReadFile(pack_ / "Settings/AppInfo.json"), R"({"a":1.50,"c//":[1,2]})");

    // What is drawn anew loses these marks.
    const fs::path small = assets_ / "Atlases/Small.0.webp", other = assets_ / "Atlases/Other.0.webp";
    const std::string drawn = ReadFile(small);
    // The marks are as long as the real files. A file of another length could be taken for a
    // damaged one and be drawn anew, as a later test expects of files cut in half.
    const std::string kept(drawn.size(), 'k'), otherKept(fs::file_size(other), 'k');
    WriteFile(small, kept), WriteFile(other, otherKept);
    Run();
    EXPECT_EQ(ReadFile(small), kept);

    // The changed sheet concerns one atlas. That one is drawn again and differs from both the mark
    // and the red picture, while the other keeps its mark.
    Write("drawings/sheet.svg", Sheet("#00ff00"));
    Run();
    EXPECT_NE(ReadFile(small), kept);
    EXPECT_NE(ReadFile(small), drawn);
    EXPECT_EQ(ReadFile(other), otherKept);

    // Going back to the old colour must give the old bytes exactly. The atlas whose source is gone
    // has to vanish from both folders, or a stale picture would stay in the pack.
    Write("drawings/sheet.svg", Sheet("#ff0000"));
    fs::remove(content_ / "atlases/Other.json");
    Run();
    EXPECT_EQ(ReadFile(small), drawn);
    EXPECT_EQ(ReadFile(pack_ / "Atlases/Small.0.webp"), drawn);
    EXPECT_FALSE(fs::exists(other) || fs::exists(pack_ / "Atlases/Other.0.webp"));
}

TEST_F(PackTest, EachFolderOfAssetsBecomesABundle) {
    Write("bundles.json", table);
    Write("tables/Configs/Home/Prices.json", "[1]");
    Write("tables/Configs/Home/levels.json", "[2]");
    // One part lies in another bundle and one is built in. Only the first becomes a dependency of
    // ui/shop.ab, because the second is there without loading anything.
    Write("templates/UI/Shop/Shop.json",
          R"({"children": [{"use": "UI/Parts/Button"}, {"use": "Plain/Frame"}]})");
    Write("templates/UI/Parts/Button.json", "{}");
    Write("templates/Plain/Frame.json", "{}");
    Write("atlases/Local/Toys.json", R"({"scale": 2, "sprites": {"dot": {"svg": "sheet.svg#dot"}}})");
    Run();

    const auto version = VersionInfo::Parse(ReadFile(pack_ / "versionfile/Version.json"));
    ASSERT_TRUE(version);
    // A folder gives its bundle the name in lower case, so Configs/Home becomes configs/home.ab.
    // The atlas gives two, hd and sd. Groups that are built in appear in no bundle.
    EXPECT_THAT(version->GetAllBundles(),
                ElementsAre("configs/home.ab", "ui/parts.ab", "ui/shop.ab", "spriteatlas/local/toys/hd.ab",
                            "spriteatlas/local/toys/sd.ab"));
    EXPECT_THAT(version->FindBundle("ui/shop.ab")->DependenciesBundleNames, ElementsAre("ui/parts.ab"));
    // The sum in the version file has to be that of the file as it was written, since it is what a
    // download can be compared with.
    EXPECT_EQ(version->FindBundle("ui/shop.ab")->Md5, AssetUtils::BuildFileMd5(pack_ / "android/ui/shop.ab"));
    EXPECT_TRUE(version->GetVersionItemInfo("UI")->UpdateWholeGroup);
    EXPECT_FALSE(version->GetVersionItemInfo("Atlases")->UpdateWholeGroup);
    // What is built in lies in the pack as a loose file. What is in a bundle does not lie there a
    // second time.
    EXPECT_TRUE(fs::exists(pack_ / "Plain/Frame.template.json"));
    EXPECT_FALSE(fs::exists(pack_ / "Configs"));
    // The entry is found as "prices" although its source is called Prices.json.
    EXPECT_EQ(Bundle::Open(pack_ / "android/configs/home.ab")->Read("prices", ResourceKind::Table), "[1]");

    // Both forms of an atlas show the same size on the canvas.
    const auto size = [&](const char* form) {
        // Gives the whole entry of the sprite in one of the two forms, from which the checks below
        // pick size and rect.
        const auto bundle = Bundle::Open(pack_ / "android/spriteatlas/local/toys" / form);
        return nlohmann::json::parse(bundle->Read("Toys", ResourceKind::Atlas).value())["sprites"]["dot"];
    };
    EXPECT_EQ(size("hd.ab")["size"], size("sd.ab")["size"]);
    // With a scale of 2 the square of 10 is drawn 20 wide, and the sd form has half of that. The
    // size above is the same in both, so a window needs no knowledge of which one was loaded.
    EXPECT_EQ(size("hd.ab")["rect"][2], 20);
    EXPECT_EQ(size("sd.ab")["rect"][2], 10);
}

TEST_F(PackTest, WhatSomebodyHasDamagedIsMadeAnew) {
    Write("bundles.json", table);
    Write("tables/Configs/a.json", "[1]");
    Run();
    // One file for each stage: a bundle, the atlas picture in the pack, and the drawn picture it
    // is taken from. Each is halved by itself, and the next run must restore it byte for byte
    // although no source has changed.
    for (const fs::path& file :
         {pack_ / "android/configs.ab", pack_ / "Atlases/Small.0.webp", assets_ / "Atlases/Small.0.webp"}) {
        const std::string whole = ReadFile(file);
        fs::resize_file(file, whole.size() / 2);
        Run();
        EXPECT_EQ(ReadFile(file), whole) << file;
    }
}

TEST_F(PackTest, TheSameSourcesGiveTheSameBundles) {
    Write("bundles.json", table);
    Write("tables/Configs/a.json", "[1]");
    Write("tables/Configs/Home/b.json", "[2]");
    Run();
    const auto before = Bytes("android"), version = Bytes("versionfile");
    // Both folders go, so that nothing can be taken over from the first run and the bundles are
    // truly built twice.
    fs::remove_all(pack_), fs::remove_all(assets_);
    Run();
    EXPECT_EQ(Bytes("android"), before);
    EXPECT_EQ(Bytes("versionfile"), version);

    Write("tables/Configs/a.json", "[3]");
    Run();
    auto changed = Bytes("android");
    EXPECT_NE(changed["configs.ab"], before.at("configs.ab"));
    // Once the one changed bundle has its old bytes back, the maps must be equal. This shows that
    // no other bundle changed, was added or went missing. The version file has to differ, or
    // players would not learn of the change.
    changed["configs.ab"] = before.at("configs.ab");
    EXPECT_EQ(changed, before);
    EXPECT_NE(Bytes("versionfile"), version);
}

// Players read from the server at any moment, also while something new is on its way there.
TEST_F(PackTest, PublishingShowsEitherTheOldContentOrTheNew) {
    const fs::path server = folder_ / "server/android", versionFile = server / "Version.1.txt";
    // The doubled braces are single ones in the result, as the text goes through fmt. "Room" is
    // declared as coming later, so its bundle must reach the server and be absent from the pack.
    const auto publish = [&](const std::string& version, const std::string& text) {
        Write("bundles.json", fmt::format(R"({{"version": "{}", "versionCode": "1", "later": ["Room"],
            "groups": {{"All": {{"folders": ["**"]}}}}}})",
                                          version));
        Write("tables/Room/a.json", R"({"is": ")" + text + R"("})");
        Pack(content_, pack_, components_, folder_ / "server");
    };
    // Reads as a player would: first the version file, then the folder that it names. Each listed
    // bundle must be there with the right sum at any time, also after a failed publishing.
    const auto seen = [&]() -> std::string {
        const auto version = VersionInfo::Parse(ReadFile(versionFile)).value();
        for (const std::string& key : version.GetAllBundles())
            EXPECT_EQ(AssetUtils::BuildFileMd5(server / version.Version / key), version.FindBundle(key)->Md5);
        return Bundle::Open(server / version.Version / "room.ab")->Read("a", ResourceKind::Table).value();
    };
    publish("v1", "old");
    EXPECT_EQ(seen(), R"({"is":"old"})");
    EXPECT_FALSE(fs::exists(pack_ / "android/room.ab"));

    // A version that is published can't be given other content. New content needs a new version,
    // because its bundles go into a folder of that name.
    EXPECT_THROW(publish("v1", "new"), Refused);
    EXPECT_EQ(seen(), R"({"is":"old"})");

    fs::create_directories(server / "v2/room.ab.new");  // In the way of a bundle.
    // This attempt fails while bundles are being written. The version file still names v1
    // afterwards, which shows that it is changed only after the bundles are in place.
    EXPECT_ANY_THROW(publish("v2", "new"));
    EXPECT_EQ(seen(), R"({"is":"old"})");
    fs::remove_all(server / "v2/room.ab.new");
    publish("v2", "new");
    EXPECT_EQ(seen(), R"({"is":"new"})");
    // The old bundles remain, for players who read the version file just before it changed.
    EXPECT_TRUE(fs::exists(server / "v1/room.ab"));
}

TEST_F(PackTest, RefusesWhatTheGameCouldNotLoadOrUpdate) {
    const auto use = [](const std::string& part) { return R"({"use": ")" + part + R"("})"; };
    // A chain of eight templates: UI/0/A uses UI/1/A and so on, up to UI/7/A, which is empty. Each
    // has its own folder and so its own bundle, which makes the chain deeper than the 6 levels
    // that the refusal speaks of.
    std::map<std::string, std::string> deep;
    for (int i = 0; i < 8; ++i)
        deep[fmt::format("templates/UI/{}/A.json", i)] = i < 7 ? use(fmt::format("UI/{}/A", i + 1)) : "{}";
    // In the third case the names differ only in case, and bundle entries are found in lower case.
    // In the case with four templates none of them refers back to itself: A/A uses B/B, and B/C
    // uses A/D. The circle arises between the two bundles they fall into.
    const struct {
        std::map<std::string, std::string> files;
        std::vector<std::string> named;
    } cases[] = {
        {{{"tables/Odd/a.json", "1"}}, {"bundles.json", "Odd", "no group"}},
        {{{"tables/Configs/Both/a.json", "1"}}, {"Configs/Both", "Tables", "UI"}},
        {{{"tables/Configs/a.json", "1"}, {"tables/Configs/A.json", "1"}},
         {"Configs/a.json", "Configs/A.json"}},
        {{{"atlases/Local/TilesDark.json", R"({"sprites": {}})"}}, {"TilesDark", "sd"}},
        {{{"templates/UI/A/A.json", use("UI/B/B")},
          {"templates/UI/B/B.json", "{}"},
          {"templates/UI/B/C.json", use("UI/A/D")},
          {"templates/UI/A/D.json", "{}"}},
         {"ui/a.ab needs ui/b.ab needs ui/a.ab"}},
        {deep, {"UI/0/A", "6 levels"}},
    };
    Write("bundles.json", table);
    for (const auto& [files, named] : cases) {
        SCOPED_TRACE(named.back());
        for (const auto& [file, text] : files) Write(file, text);
        const auto refusals = Refusals();
        ASSERT_EQ(refusals.size(), 1u);
        for (const std::string& word : named) EXPECT_THAT(*refusals.begin(), HasSubstr(word));
        EXPECT_EQ(Refusals(), refusals) << "a second run must refuse it as well";
        // The faulty files go before the next case, so that each one stands alone. The line after
        // the loop makes sure that nothing of them has stayed behind.
        for (const auto& [file, text] : files) fs::remove(content_ / file);
    }
    EXPECT_TRUE(Refusals().empty());
}

TEST_F(PackTest, NamesFileAndPlaceOfWhatItRefuses) {
    // Wraps a source into an atlas with the single sprite "apple", so that the cases differ in
    // nothing but that source.
    const auto sprite = [](const std::string& source) { return R"({"sprites": {"apple": )" + source + "}}"; };
    // Each case gives the words that one line must contain, so that an author finds the place. The
    // sheet is 100 wide, so a scale of 30 would make it 3000, beyond the 2048 in the refusal. In
    // the second shop.json the "id" within "price" is no clash; the refused one stands twice in
    // the same object.
    const struct {
        std::string file, text;
        std::vector<std::string> named;
    } cases[] = {
        {"atlases/A.json", sprite(R"({"svg": "none.svg"})"), {"none.svg"}},
        {"atlases/A.json", sprite(R"({"svg": "sheet.svg#none"})"), {"sheet.svg", "none"}},
        {"atlases/A.json", sprite(R"({"svg": "sheet.svg", "colour": 1})"), {"A.json", "apple", "colour"}},
        {"atlases/A.json", sprite(R"({"svg": "sheet.svg", "scale": "big"})"), {"A.json", "apple", "scale"}},
        {"atlases/A.json", sprite(R"({"svg": "sheet.svg", "scale": 30})"), {"A.json", "apple", "2048"}},
        {"atlases/A.json", sprite(R"({"like": "pear"})"), {"A.json", "apple", "pear"}},
        {"atlases/A.json", sprite(R"({"like": "apple"})"), {"A.json", "apple", "like"}},
        {"atlases/A.json", sprite(R"({"thing": "1f34e"})"), {"A.json", "apple", "size"}},
        {"atlases/A.json", sprite(R"({"thing": "1f34e", "size": 9})"), {"npm"}},
        {"atlases/A.json", "{\n\n\"sprites\" 1}", {"A.json", "line 3"}},
        {"tables/Configs/shop.json", "[1, 2", {"shop.json", "line 1"}},
        {"tables/Configs/shop.json",
         R"([{"id": 1}, {"id": 2, "price": {"id": 3}, "id": 4}])",
         {"shop.json", "id"}},
        {"templates/UI/Win.json",
         R"({"children": [{"name": "Ok", "Image": {"sprite": "Small/none"}}]})",
         {"UI/Win.json", "Win/Ok", "Small/none"}},
        {"templates/UI/Win.json", R"({"use": "Parts/None"})", {"UI/Win.json", "Parts/None"}},
        {"templates/UI/Win.json", R"({"Label": {"style": "Loud"}})", {"UI/Win.json", "Label", "Loud"}},
        {"styles.json", R"({"Loud": {"sise": 40}})", {"styles.json", "Loud", "sise"}},
        {"levels/01-odd.layout", "no board", {"01-odd.layout", "line 1"}},
        {"tiles/hats.json",
         R"({"id": 100199, "type": 1, "things": ["1f3a9", "1f3a9"]})",
         {"hats.json", "20"}},
        {"tiles/hats.json", R"({"id": 101, "type": 1})", {"hats.json", "100101"}},
        {"drawings/sheet.svg", "<svg", {"sheet.svg"}},
        {"drawings/sheet.svg",
         R"(<svg width="1" height="1"><filter><feDropShadow/></filter></svg>)",
         {"sheet.svg", "feDropShadow"}},
    };
    for (const auto& [file, text, named] : cases) {
        SCOPED_TRACE(text);
        Write(file, text);
        const auto refusals = Refusals();
        ASSERT_EQ(refusals.size(), 1u);
        for (const std::string& word : named) EXPECT_THAT(*refusals.begin(), HasSubstr(word));
        EXPECT_EQ(Refusals(), refusals) << "a second run must refuse it as well";
        fs::remove(content_ / file);
        // The last cases write over the sheet itself, and the line above has then removed it. The
        // atlas Small needs it again in the next round.
        Write("drawings/sheet.svg", Sheet("#ff0000"));
    }
}

// A place for furniture, and a room with such places.
std::string Node(int id, const std::string& more) { return fmt::format(R"({{"id": {}, {}}})", id, more); }
// The text `more` stands between two fields, so it has to end with its own comma, as in "first": 4
// followed by one. The ids of places begin with the resource, 4001 here.
std::string RoomOf(const std::string& nodes, const std::string& more = "") {
    return fmt::format(R"({{"room": 1, "resource": 4001, {} "nodes": {{{}}}}})", more, nodes);
}

TEST_F(PackTest, ARoomIsMadeFromItsFile) {
    // A square of 20 inside an empty edge of 10.
    Write("drawings/rooms/parts.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60">
        <svg id="shadow" width="10" height="10"/>
        <svg id="box" x="20" y="20" width="40" height="40"><rect x="10" y="10" width="20" height="20"/></svg>
        </svg>)");
    const std::string box = R"({"svg": "rooms/parts.svg#box"})";
    // The places are chosen for the positions checked below: the sofa 10 to the right of 845, the
    // wall 200 above 511. The blue piece has no drawing of its own but takes the red one in
    // another hue.
    Write(
        "rooms/living.json",
        RoomOf(R"("sofa": )" + Node(400101, R"("place": [855, 511], "old": )" + box + R"(,
                 "pieces": {"red": )" + box + R"(, "blue": {"like": "red", "hue": [0, 60, 200]}})") +
               R"(, "wall": )" + Node(400102, R"("after": ["sofa"], "price": 50, "way": "covers", "across": 2,
                 "place": [845, 311], "lights": {"sofa": {"svg": "rooms/parts.svg#box", "place": [945, 411]}},
                 "pieces": {"plain": )" + box + "}")));
    Write("atlases/Local/UIRoomIconAtlas.json", R"({"sprites": {}})");
    Write("atlases/Local/UICommonAtlas.json", R"({"sprites": {"kind_sofa": {"svg": "sheet.svg#dot"}}})");
    Write("tables/Configs/Home/homedata.json", R"({"levelchest": [], "tile": [{"id": 1}]})");
    WriteTexts("kinds.json", {"UI_kind_wall", "UI_kind_parasol", "UI_kind_castle"});
    // All five gaps are told in one run, not just the first. Two kinds differ: the sofa has its
    // icon but no text, and the wall has its text but no icon.
    EXPECT_THAT(Refusals(),
                UnorderedElementsAre(HasSubstr("UIRoomIconAtlas/room_1"), HasSubstr("UI_room_1"),
                                     HasSubstr("UI_room_1_text"), HasSubstr("sofa: there is no text"),
                                     HasSubstr("wall: there is no sprite")));
    // A room that belongs to an event, with its own currency. One piece is bought with that, and
    // the other is "given" and is sold in the shop table below.
    Write("rooms/beach.json",
          R"({"room": 901, "resource": 4991, "after": -2, "currency": 49903, "nodes": {"parasol": )" +
              Node(499101, R"("price": 5, "place": [845, 511], "pieces": {"red": )" + box + "}") +
              R"(, "castle": )" +
              Node(499102, R"("won": "given", "place": [900, 511], "pieces": {"red": )" + box + "}") + "}}");
    // The row has to fit on both sides: the castle's resource and id come from the room's file,
    // and purchase_item is the id of a product in "all".
    Write("tables/Configs/Home/iapdata.json", R"({"all": [{"id": 7, "product_id": "a"}], "furnitureshop": [
        {"room_res_id": 4991, "node_id": 499102, "purchase_item": 7}]})");
    // The event names its entrance, "Valentine", and this is the child of the main window that it
    // leads to.
    Write("templates/Prefabs/UI/Home/UIMainGroup.json", R"({"children": [{"name": "Valentine"}]})");
    Write("tables/ActivityConfig/activitydata.json", R"({"activity_valentine2022": [
        {"roomID": 901, "uiEntranceMain": "Valentine", "levelFlower": 1}]})");
    Write("atlases/Local/UIRoomIconAtlas.json",
          R"({"sprites": {"room_1": {"svg": "sheet.svg#dot"}, "room_901": {"like": "room_1"}}})");
    Write("atlases/Local/UICommonAtlas.json", R"({"sprites": {"kind_sofa": {"svg": "sheet.svg#dot"},
        "kind_wall": {"like": "kind_sofa"}, "kind_parasol": {"like": "kind_sofa"},
        "kind_castle": {"like": "kind_sofa"}}})");
    WriteTexts("rooms.json",
               {"UI_room_1", "UI_room_1_text", "UI_room_901", "UI_room_901_text", "UI_kind_sofa"});
    Run();

    // The box stands on its place with its feet, not with the empty edge of its picture.
    const auto sofa = Read("RoomRes/Prefabs/Room/Room4001/400101_blue.template.json")["children"][0];
    // Positions are counted from (845, 511), a hundred to one: 855 - 845 = 10 gives 0.1, and 511 -
    // 511 gives 0.
    EXPECT_EQ(sofa["at"].dump(), "[0.1,0.0]");
    // The square is 20 high, so its middle is 10 above its feet, which is 0.1. Had the feet of the
    // whole picture counted, its empty 10 below would have been added.
    EXPECT_EQ(sofa["children"][1]["children"][0]["at"].dump(), "[0.0,0.1]");
    // Two pictures side by side, with a little overlap, the second one mirrored.
    const auto wall = Read("RoomRes/Prefabs/Room/Room4001/400102_plain.template.json")["children"];
    // The picture is 40 wide and overlaps by 2, so the two stand 38 apart, 0.19 to either side.
    // The height is 511 - 311 = 200, which is 2.0.
    EXPECT_EQ(wall[0]["at"].dump() + wall[1]["at"].dump(), "[-0.19,2.0][0.19,2.0]");
    EXPECT_TRUE(wall[1]["children"][1]["SpriteRenderer"]["flipX"]);
    // The wall has a light that comes with the sofa.
    EXPECT_EQ(wall[2]["name"], "light_sofa");
    // The light has its own place: 945 - 845 and 511 - 411 are both 100. It starts hidden, and the
    // column partShowByOtherNode further down ties it to the sofa, 400101.
    EXPECT_EQ(wall[2]["at"].dump(), "[1.0,1.0]");
    EXPECT_FALSE(wall[2]["active"]);

    const auto home = Read("Configs/Home/homedata.json"), rows = home["room_node"];
    // A place that waits for nothing gets [0]. The wall is "after" the sofa and gets the sofa's
    // id.
    EXPECT_EQ(rows[0]["node_Constraint"].dump() + rows[1]["node_Constraint"].dump(), "[0][400101]");
    EXPECT_EQ(rows[1]["price"], 50);
    EXPECT_EQ(rows[1]["partShowByOtherNode"], "light_sofa#400101");
    const auto old = Read("RoomRes/Configs/Room/Room4001/OldFur_tile2.json")["nodes"][0]["items"];
    EXPECT_EQ(old.dump(), R"([{"id":"400101_old","isOld":true}])");
    EXPECT_TRUE(Read("SpriteAtlas/Remote/Room/Icon4001/Hd/Icon4001.atlas.json")["sprites"].contains(
        "400101_red_2d_256"));

    // A room of an event is in no list; those who have been there find its picture among what they have won.
    EXPECT_EQ(home["world"][0]["roomID"].dump(), "[1]");
    // The rows run on over the rooms: after the sofa and the wall come the parasol, which asks for
    // the event's currency, and the castle.
    EXPECT_EQ(rows[2]["openResource"], 49903);
    EXPECT_EQ(rows[3]["node_Type"], 1) << "what is won there completes the room";
    EXPECT_TRUE(Read("SpriteAtlas/Local/UIRoomIconAtlas/Hd/UIRoomIconAtlas.atlas.json")["sprites"].contains(
        "ui_Thumbnail_4991"));
}

TEST_F(PackTest, RefusesRoomsThatNobodyCouldFurnish) {
    // Two different spots, so that a clash of places arises only in the case that gives `here` to
    // both.
    const std::string here = R"("place": [1, 1])", there = R"("place": [2, 2])";
    const std::string sofa = R"("sofa": )" + Node(400101, here), piece = R"({"svg": "sheet.svg"})";
    // Several of them are pieces that nobody could ever reach: two places that wait for each
    // other, one that waits for a place that isn't there, and one that waits for the organ, which
    // comes from a chest and thus perhaps never. Others break a count or a number, such as five
    // pieces where 4 is the limit, or the id 400201 in a room with the resource 4001.
    const struct {
        std::string room;
        std::vector<std::string> named;
    } cases[] = {
        {RoomOf(R"("sofa": )" + Node(400101, here + R"(, "after": ["rug"])") + R"(, "rug": )" +
                Node(400102, there + R"(, "after": ["sofa"])")),
         {"sofa", "never"}},
        {RoomOf(R"("sofa": )" + Node(400101, here + R"(, "after": ["lamp"])")), {"sofa", "never"}},
        {RoomOf(sofa + R"(, "rug": )" + Node(400102, here)), {"rug", "sofa"}},
        {RoomOf(sofa + R"(, "rug": )" + Node(400101, there)), {"rug", "twice"}},
        {RoomOf(R"("rug": )" + Node(400201, here)), {"rug", "resource"}},
        {RoomOf(R"("organ": )" + Node(400101, here + R"(, "won": "given", "price": 5)")), {"organ", "price"}},
        {RoomOf(R"("organ": )" + Node(400101, here + R"(, "won": "chest")") + R"(, "stool": )" +
                Node(400102, there + R"(, "after": ["organ"])")),
         {"stool", "never"}},
        {RoomOf(sofa + R"(, "stool": )" +
                Node(400102, there + R"(, "with": "organ", "pieces": {"a": {"svg": "sheet.svg"}})")),
         {"stool", "never"}},
        {RoomOf(sofa + R"(, "stool": )" + Node(400102, there + R"(, "with": "sofa")")),
         {"stool", "one piece"}},
        {RoomOf(sofa + R"(, "rug": )" + Node(400102, there + R"(, "price": 5, "pay": "diamonds")")),
         {"rug", "there is none"}},
        {RoomOf(sofa + R"(, "rug": )" + Node(400102, there + R"(, "hides": ["sofa"])")), {"rug", "later"}},
        {RoomOf(R"("sofa": )" + Node(400101, here + R"(, "matches": {"rug/red": {"svg": "sheet.svg"}})")),
         {"sofa", "rug/red"}},
        {RoomOf(R"("rug": )" + Node(400101, here + fmt::format(R"(, "pieces": {{"a": {0}, "b": {0}, "c": {0},
                "d": {0}, "e": {0}}})",
                                                               piece))),
         {"rug", "4 pieces"}},
        {RoomOf(R"("rug": )" + Node(400101, here + R"(, "pieces": {"old": {"svg": "sheet.svg"}})")),
         {"rug", "old"}},
        {RoomOf(R"("sofa": )" + Node(400101, here + R"(, "lights": {"lamp": {"svg": "sheet.svg"}})")),
         {"sofa", "lamp"}},
        {RoomOf(sofa, R"("rewards": [{"after": 1}, {"after": 1}],)"), {"rewards", "1"}},
        {RoomOf(sofa, R"("rewards": [{"after": 9}],)"), {"rewards", "9"}},
        {RoomOf(sofa, R"("first": 4,)"), {"first", "4"}},
        {RoomOf(sofa, R"("after": 1,)"), {"after: 1", "would end"}},
        {RoomOf(R"("sofa": )" + Node(400101, here + R"(, "price": -5)")), {"sofa", "price"}},
        {RoomOf(R"("hammock": )" + Node(400101, here + R"(, "inside": 1)")), {"hammock", "get in"}},
        {RoomOf(R"("sofa": )" + Node(400101, here + R"(, "colour": 1)")), {"sofa", "colour"}},
        {RoomOf(R"("sofa": )" +
                Node(400101,
                     here + R"(, "pieces": {"a": {"svg": "sheet.svg", "effects": [{"name": "rain"}]}})")),
         {"sofa", "rain"}},
    };
    for (const auto& [room, named] : cases) {
        SCOPED_TRACE(room);
        Write("rooms/living.json", room);
        const auto refusals = Refusals();
        ASSERT_FALSE(refusals.empty());
        // A case may bring more than one line here. The set is sorted, and the words are looked
        // for in the last line.
        for (const std::string& word : named) EXPECT_THAT(*refusals.rbegin(), HasSubstr(word));
    }
}

// A room whose places use the words that few need, and whatever its icons and names want.
class RoomRulesTest : public PackTest {
protected:
    // Runs after the constructor of PackTest and adds what this room asks for. Together with
    // goodChests and level it packs without a refusal, and the tests below first rely on that and
    // then add a single fault.
    RoomRulesTest() {
        Write("drawings/rooms/parts.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10">
            <svg id="shadow" width="10" height="10"/></svg>)");
        Write("atlases/Local/UIRoomIconAtlas.json", R"({"sprites": {"room_1": {"svg": "sheet.svg#dot"}}})");
        std::string icons;
        std::vector<std::string> words{"UI_room_1", "UI_room_1_text"};
        // Five kinds for six places. The owl needs neither icon nor text, because it comes with
        // the bed and is never chosen by itself.
        for (const char* kind : {"bed", "boxes", "organ", "flute", "swan"}) {
            icons +=
                fmt::format(R"({}"kind_{}": {{"svg": "sheet.svg#dot"}})", icons.empty() ? "" : ", ", kind);
            words.push_back(fmt::format("UI_kind_{}", kind));
        }
        Write("atlases/Local/UICommonAtlas.json", R"({"sprites": {)" + icons + "}}");
        WriteTexts("rooms.json", words);
        Write("atlases/Local/UITileAtlas.json", R"({"sprites": {"chest": {"svg": "sheet.svg#dot"}}})");
        Write("rooms/living.json", RoomOf(places));
    }
    // Both arguments are rows joined by commas, without the brackets around them, so a test can
    // append a row to goodChests or to level.
    void WriteChests(const std::string& rows, const std::string& levels) const {
        Write("tables/Configs/Home/homedata.json",
              fmt::format(R"({{"tile": [{{"id": 1}}], "levelchest": [{}], "levelcount2chest": [{}]}})", rows,
                          levels));
    }

    const std::string dot = R"({"svg": "sheet.svg#dot"})";
    const std::string places = fmt::format(
        R"("boxes": {{"id": 400101, "place": [1, 1], "old": {0}}},
           "bed": {{"id": 400102, "place": [2, 2], "after": ["boxes"], "hides": ["boxes"], "pieces": {{"red": {0}, "blue": {0}}}}},
           "owl": {{"id": 400103, "place": [3, 3], "with": "bed", "pieces": {{"brown": {0}}}, "matches": {{"bed/blue": {0}}}}},
           "swan": {{"id": 400104, "place": [4, 4], "price": 60, "pay": "diamonds", "prices": {{"200": {{"price": 500}}}},
                     "row": {{"hideWhenChoose": "{{bed}}|{{owl}}", "firstConfirmAlong": ["{{bed}}"]}}, "pieces": {{"white": {0}}}}},
           "organ": {{"id": 400105, "place": [5, 5], "won": "chest", "after": ["bed"], "pieces": {{"big": {0}}}}},
           "flute": {{"id": 400106, "place": [6, 6], "won": "pieces", "pieces": {{"long": {0}}}}})",
        dot);
    // Between them these chests bring what is won: the first the organ, the second the long flute.
    // The third is brought by no level, but the first falls back on it.
    const std::string goodChests =
        R"({"id": 1, "type": 1, "resourceID": "400105", "amount": "1", "chestRoom": 1, "fallback": 3, "pic": "chest"},
           {"id": 2, "type": 3, "resourceID": "400106_long", "amount": "1", "chestRoom": 1, "pic": "chest"},
           {"id": 3, "type": 2, "resourceID": "201", "amount": "0,5", "pic": "chest"})";
    const std::string level = R"({"levelCount": 1, "levelChestID": 1}, {"levelCount": 5, "levelChestID": 2})";
};

TEST_F(RoomRulesTest, BecomeColumnsOfTheTables) {
    WriteChests(goodChests, level);
    EXPECT_THAT(Refusals(), testing::IsEmpty());
    const auto home = Read("Configs/Home/homedata.json"), rows = home["room_node"];
    const auto column = [&](int row, const char* name) { return rows[std::size_t(row)][name].dump(); };
    // The bed hides the boxes, so its row has their id, 400101. The owl is written with "with":
    // "bed" in its own place, but the table lists it in the row of the bed.
    EXPECT_EQ(column(1, "hideNode") + column(1, "addition_nodes"), R"([400101]"400103")");
    EXPECT_EQ(column(2, "node_Constraint") + column(2, "node_Type"), "[-3]0");
    // Each piece of the bed says which picture of the owl goes with it. The red one shows the
    // owl's usual picture, and the blue one has a match and shows that instead.
    EXPECT_EQ(column(2, "showAlongWithNodeItem"),
              R"("400102_red,01/Thing/Picture|400102_blue,01/Thing/400103_with_blue")");
    EXPECT_EQ(column(3, "node_Constraint") + column(3, "openResource"), "[-6]400104");
    // The names in braces have become ids here, in a text and in a list alike.
    EXPECT_EQ(column(3, "hideWhenChoose") + column(3, "firstConfirmAlong"), R"("400102|400103"[400102])");
    // The organ has both conditions in one list: the number for its chest first, and then the bed
    // that it comes after.
    EXPECT_EQ(column(4, "node_Constraint") + column(5, "node_Constraint"), "[-1,400102][-2]");
    // A price becomes a currency and an amount in one text. The swan's 60 diamonds are "2,60", and
    // the other price, kept under "200", gets a column of its own.
    EXPECT_EQ(home["nodeprice"].dump(), R"([{"id":"400104","price":"2,60","price_200":"3,500"}])");
}

TEST_F(RoomRulesTest, NothingLeadsNowhere) {
    // The ways to break the path from a level to a chest to a piece: a piece that no chest holds,
    // a level with a chest that doesn't exist, a chest that no level brings, and a chest with the
    // bed, which isn't to be won.
    const struct {
        std::string chests, levels;
        std::vector<std::string> named;
    } cases[] = {
        {R"({"id": 1, "type": 1, "resourceID": "400105", "amount": "1", "chestRoom": 1, "pic": "chest"})",
         R"({"levelCount": 1, "levelChestID": 1})",
         {"living.json", "flute", "400106_long"}},
        {goodChests,
         R"({"levelCount": 1, "levelChestID": 4})",
         {"homedata.json", "levelChestID: there is no row 4"}},
        {goodChests,
         R"({"levelCount": 1, "levelChestID": 2})",
         {"homedata.json", "levelchest, row 1", "no level brings"}},
        {goodChests + R"(, {"id": 4, "type": 1, "resourceID": "400102", "amount": "1", "chestRoom": 1})",
         level + R"(, {"levelCount": 2, "levelChestID": 4})",
         {"homedata.json", "levelchest, row 4", "400102"}},
        {goodChests + R"(, {"id": 4, "type": 2, "resourceID": "201", "amount": "1", "fallback": 2})",
         level + R"(, {"levelCount": 2, "levelChestID": 4})",
         {"homedata.json", "levelchest, row 4", "fallback"}},
    };
    for (const auto& [chests, levels, named] : cases) {
        SCOPED_TRACE(named.back());
        WriteChests(chests, levels);
        const auto refusals = Refusals();
        // One line must contain all the words of the case. Further lines are allowed, because a
        // broken path can be noticed from both of its ends.
        const bool isNamed = std::ranges::any_of(refusals, [&](const std::string& line) {
            return std::ranges::all_of(named,
                                       [&](const std::string& word) { return line.find(word) != line.npos; });
        });
        EXPECT_TRUE(isNamed) << testing::PrintToString(refusals);
    }
    WriteChests(goodChests, level);
    // The same extra room is refused for two reasons. As room 1 it is a second look and has to say
    // its priority; as room 2 it has to say which room it comes after.
    for (const auto& [room, column] : {std::pair(1, "priority"), std::pair(2, "after")}) {
        Write("rooms/other.json", fmt::format(R"({{"room": {}, "resource": 4012, "nodes": {{}}}})", room));
        EXPECT_THAT(Refusals(), ElementsAre(AllOf(HasSubstr("other.json"), HasSubstr(column))));
    }
}

TEST_F(RoomRulesTest, WhatARoomNamesIsThere) {
    WriteChests(goodChests, level);
    // Must match the text in `places` to the letter. If it didn't, find would give npos, and
    // replace would throw.
    const std::string bed = R"("bed": {"id": 400102,)";
    const auto withRow = [&](const std::string& row) {
        // A copy, since replace changes the text in place and `places` serves the other tests too.
        std::string changed = places;
        return RoomOf(changed.replace(changed.find(bed), bed.size(), bed + R"("row": {)" + row + "},"));
    };
    // Names in a row are checked after the braces are filled in. That is why the third refusal
    // speaks of 400102_none and not of the bed.
    const std::pair<std::string, const char*> cases[] = {
        {RoomOf(places, R"("music": "none",)"), "music: there is no sound"},
        {RoomOf(places, R"("currency": 777,)"), "currency: nothing brings this currency 777 for room 1"},
        {withRow(R"("autoInstallItem": "{bed}_none")"), "there is no piece 400102_none"},
        {withRow(R"("hideOnSelect": "01/fringe")"), "there is no part 01/fringe"},
    };
    for (const auto& [room, fault] : cases) {
        Write("rooms/living.json", room);
        EXPECT_THAT(Refusals(), testing::Contains(AllOf(HasSubstr("living.json"), HasSubstr(fault))));
    }
}

// Lines that only follow from it would lead whoever reads them astray.
TEST_F(RoomRulesTest, ASlipIsToldOnce) {
    // The counts have to begin with 1. With 2 as the first, the first level would have no row.
    const auto levels = [](int first) {
        return fmt::format(R"({{"global": [{{"LevelDiff_Lowest": 3, "Revive_Back_Number": 2,
            "FastCrashAddTimeAtTimeUp": 30}}], "level_config": [{{"id": 1, "layout": 1, "difficulty": 3}}],
            "level_group": [{{"id": 1, "groupLevel": "1"}}],
            "level_count": [{{"levelCount": {}, "level_group": 1}}, {{"levelCount": 9, "level_group": 1}}]}})",
                           first);
    };
    // A reward after the first place is done. "201,5" gives five of 201, and the slip gives 0 of
    // it. Its letter needs the texts written below, where 40011 is the resource 4001 with the 1
    // behind it.
    const auto letter = [&](const char* gives) {
        return RoomOf(places, fmt::format(R"("rewards": [{{"after": 1, "gives": "{}"}}],)", gives));
    };
    WriteChests(goodChests, level);
    WriteTexts("letters.json", {"UI_letter_40011", "UI_letter_40011_text"});
    // The level with "layout": 1 needs a board with that number, which is the beginning of this
    // file's name.
    Write("levels/01-cup.layout", "[  ][  ][  ]\n[__][__][__]\n");
    const struct {
        std::string file, good, slip, told;
    } cases[] = {
        {"tables/Configs/Home/leveldata.json", levels(1), levels(2), "level_count, row 1: levelCount: 2"},
        {"rooms/living.json", letter("201,5"), letter("201,0"),
         "living.json: rewards, row 1: gives: 0 of 201"},
        {"texts/letters.json", ReadFile(content_ / "texts/letters.json"), "{", "letters.json: parse error"}};
    // All three files are good before the first slip, so the one line that ElementsAre allows
    // belongs to that slip alone.
    for (const auto& [file, good, slip, told] : cases) Write(file, good);
    EXPECT_THAT(Refusals(), testing::IsEmpty());
    for (const auto& [file, good, slip, told] : cases) {
        // The unreadable letters.json shows the point best: the texts of the reward can't be found
        // either then, but the line about the parse error must be the only one.
        Write(file, slip);
        EXPECT_THAT(Refusals(), ElementsAre(HasSubstr(told)));
        // Mends the file, or its fault would be told again in the next round.
        Write(file, good);
    }
}

// Whoever opens the room gets the newest look of it.
TEST_F(RoomRulesTest, ARoomCanHaveSeveralLooks) {
    WriteChests(goodChests, level);
    // The same room 1 with another resource and a higher priority than the first look. Its "small"
    // and "first" turn up in the table as resolutionType and defaultSelection.
    Write("rooms/other.json",
          fmt::format(R"({{"room": 1, "resource": 4012, "priority": 2, "small": true, "first": 1,
          "nodes": {{"bed": {{"id": 401201, "place": [812, 483], "pieces": {{"red": {0}, "blue": {0}}}}}}}}})",
                      dot));
    EXPECT_THAT(Refusals(), testing::IsEmpty());
    const auto home = Read("Configs/Home/homedata.json");
    // The room stands in the list of the world once, although it has two rows of its own.
    EXPECT_EQ(home["world"][0]["roomID"].dump(), "[1]");
    ASSERT_EQ(home["room"].size(), 2u);
    // Three columns in one text: priority 2, resolutionType 1 and defaultSelection 1.
    EXPECT_EQ(home["room"][1]["priority"].dump() + home["room"][1]["resolutionType"].dump() +
                  home["room"][1]["defaultSelection"].dump(),
              "211");
}

TEST_F(PackTest, ThePicturesOfThingsAreFetchedIntoAnyFolder) {
    // The space and the apostrophe are there for a shell, which would split or misread the path if
    // it weren't quoted properly.
    const fs::path cache = folder_ / "it's here", tools = folder_ / "bin";
    Write("atlases/A.json", R"({"sprites": {"apple": {"thing": "1f34e", "size": 9}}})");
    fs::create_directories(tools);
    // Stands in for npm and creates an empty file in the folder it is run in, which proves where
    // that was. It gets by with what the shell has built in, because PATH holds no other command.
    std::ofstream(tools / "npm") << "#!/bin/sh\n: >fetched\n";
    fs::permissions(tools / "npm", fs::perms::owner_all);
    setenv("XDG_CACHE_HOME", cache.c_str(), 1);
    setenv("PATH", tools.c_str(), 1);
    EXPECT_EQ(Refusals().size(), 1u);  // This one brings nothing.
    EXPECT_TRUE(fs::exists(cache / "rovanti/fetched"));
}

TEST_F(PackTest, RefusesLessonsThatPointNowhere) {
    // Replaces the usual list of components. The lesson may call "Buy" because the controller of
    // the window has that method.
    std::ofstream(components_) << R"({"UIShopController": {"fields": {}, "methods": ["Buy"]}})";
    // The camera that objectCamera names in each lesson. Without it the good cases would be
    // refused as well.
    Write("templates/Scenes/TileGameScene.json", R"({"children": [{"name": "GameCamera"}]})");
    Write("templates/UI/UIShop.json", R"({"children": [{"name": "Card"}]})");
    // An empty `named` means that the lesson must pass. A target may have a number behind its
    // name, as in Card_12, though the template has just Card, and a lesson may go without a
    // method.
    const struct {
        const char *window, *target, *method, *named;
    } cases[] = {{"UIShop", "Card", "Buy", ""},
                 {"UIShop", "Card_12", "", ""},
                 {"UIShop", "%GameObject/2002", "Buy", ""},
                 {"UIShip", "Card", "Buy", "UIShip"},
                 {"UIShop", "Cart", "Buy", "Cart"},
                 {"UIShop", "Card", "Destroy", "Destroy"}};
    for (const auto& [window, target, method, named] : cases) {
        SCOPED_TRACE(testing::Message() << window << " " << target << " " << method);
        Write("tables/Configs/Home/guidedata.json",
              fmt::format(
                  R"({{"step": [{{"id": 7, "hasMask": true, "holeRadius": 60, "objectCamera": "GameCamera",
                          "actionParam1": "{}", "actionParam2": "{}", "actionParam3": "{}"}}]}})",
                  window, target, method));
        const auto refusals = Refusals();
        ASSERT_EQ(refusals.size(), *named ? 1u : 0u);
        if (*named) EXPECT_THAT(*refusals.begin(), AllOf(HasSubstr("step, row 1 (id 7)"), HasSubstr(named)));
    }
}

// Who has all of his energy would get nothing.
TEST_F(PackTest, NoPresentHoldsPlainEnergy) {
    // Two resources that differ in nothing but their ids, so a difference in the outcome comes
    // from the rule about 301 and not from the row.
    Write("tables/Configs/Home/globaldata.json", R"({"global": [{}], "boosts": [],
          "resource": [{"id": 301, "image": "Small#dot"}, {"id": 302, "image": "Small#dot"}]})");
    const std::string ads = "Configs/Home/addata", levels = "Configs/Home/leveldata",
                      home = "Configs/Home/homedata", shop = "Configs/Home/iapdata",
                      events = "ActivityConfig/activitydata", pass = "Configs/Home/battlepass";
    // The tables that can give something, each with its own way of writing it: as a number, as
    // "RES#1", as "RES,1" or in a list. RES is replaced below. A new column that gives things
    // belongs here too.
    const std::pair<std::string, std::string> places[] = {
        {ads, R"("bonus": [{"id": 1, "rewardid": RES, "num": 1}])"},
        {ads, R"("spinreward": [{"id": 1, "reward_id": RES, "num": 1, "atlas": "Small", "icon": "dot"}])"},
        {ads, R"("rvmarketbonus": [{"id": 1, "rewards": "RES#1"}])"},
        {ads, R"("rvshopresource": [{"id": 1, "rewardID": "RES", "amount": 1}])"},
        {ads, R"("leveltrain": [{"id": 1, "start_date": "2030-1-1", "end_date": "2031-1-1",
                 "bonus": "RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,#RES,1,"}])"},
        {events, R"("bonus": [{"id": 1, "rewardid": RES, "num": 1}])"},
        {pass, R"("bonus": [{"id": 1, "rewardid": RES, "num": 1}])"},
        {levels, R"("balloonbonus": [{"id": 1, "rewardid": RES, "num": 1}])"},
        {levels, R"("levelitems": [{"type": 2, "param": 1, "res": "RES,1"}])"},
        {levels, R"("levelrush": [{"levelActive": 9, "count1": 1, "count2": 1, "count3": 1, "count4": 1,
                    "bonus1": "302,1", "bonus2": "302,1", "bonus3": "302,1", "bonus4": "302,1#RES,1"}])"},
        {home, R"("levelchest": [{"id": 1, "type": 2, "resourceID": "302,RES", "amount": "1#1"}])"},
        {home, R"("room_reward": [{"id": 1, "content": "RES,1"}])"},
        {shop, R"("all": [{"id": 1, "bundleItemList": [RES], "bundleItemCountList": [1]}])"},
    };
    for (const auto& [table, section] : places) {
        SCOPED_TRACE(section);
        // 302 is the counter-check. It shows that the row itself is sound and that 301 is refused
        // for what it is.
        for (const char* resource : {"301", "302"}) {
            std::string text = section;
            // Ends because the ids that are put in don't contain "RES".
            for (std::size_t at; (at = text.find("RES")) != text.npos;) text.replace(at, 3, resource);
            Write("tables/" + table + ".json", "{" + text + "}");
            // These tables are mere fragments, so other refusals can occur and are passed over.
            // The search stops at "30", so it would notice a wrongly refused 302 as well.
            const bool isRefused = std::ranges::any_of(Refusals(), [](const std::string& line) {
                return line.find("there is no present 30") != line.npos ||
                       line.find("there is no resource 30") != line.npos;
            });
            EXPECT_EQ(isRefused, resource == std::string("301"));
        }
        fs::remove(content_ / ("tables/" + table + ".json"));
    }
}

TEST_F(PackTest, OnlyExtrasAreSoldForMoney) {
    Write("drawings/rooms/parts.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10">
        <svg id="shadow" width="10" height="10"/></svg>)");
    // The sofa belongs to the normal course of the room, while the organ is "given" and so is an
    // extra. This bare room passes here, as the last of the three sales shows.
    Write("rooms/living.json", RoomOf(R"("sofa": )" + Node(400101, R"("place": [1, 1])") + R"(, "organ": )" +
                                      Node(400102, R"("place": [2, 2], "won": "given")")));
    const auto sell = [&](int node, int product) {
        Write("tables/Configs/Home/iapdata.json",
              fmt::format(R"({{"all": [{{"id": 7, "product_id": "a"}}], "furnitureshop": [
                  {{"room_res_id": 4001, "node_id": {}, "purchase_item": {}}}]}})",
                          node, product));
        return Refusals();
    };
    // The three sales in turn: a good product with a place that isn't an extra, an extra with a
    // product that doesn't exist, and one where both fit.
    EXPECT_THAT(sell(400101, 7), ElementsAre(AllOf(HasSubstr("iapdata.json"), HasSubstr("400101"))));
    EXPECT_THAT(sell(400102, 8), ElementsAre(AllOf(HasSubstr("iapdata.json"), HasSubstr("purchase_item"))));
    EXPECT_THAT(sell(400102, 7), testing::IsEmpty());
}

TEST_F(PackTest, WhatIsSoldBringsSomething) {
    // What is wrong with a product, or names none.
    const auto shop = [&](const char* products, int sold, int card) {
        Write("tables/Configs/Home/iapdata.json",
              fmt::format(R"({{"all": [{}], "shopmain": [{{"bundleId": 1, "shopItemId": {}}}]}})", products,
                          sold));
        Write(
            "tables/Configs/Home/addata.json",
            fmt::format(R"({{"global": [{{"MasterCard_7_Days_PurchaseItem": {0}, "MasterCard_7_Days_First": 8,
                  "MasterCard_30_Days_PurchaseItem": 8, "MasterCard_30_Days_First": 8}}]}})",
                        card));
        // Keeps the lines about products and drops the rest, as these short tables lack much else.
        // The words here must fit the messages, or a fault would be filtered out and go unseen.
        std::set<std::string> faults = Refusals();
        std::erase_if(faults, [](const std::string& fault) {
            return fault.find("product") == fault.npos && fault.find("shopItemId") == fault.npos &&
                   fault.find("already exists") == fault.npos;
        });
        return faults;
    };
    // Product 7 gives five of 101, and product 8 gives nothing. For the cards 8 will do, as the
    // first check shows, but it can't be sold in the shop.
    constexpr const char* both =
        R"({"id": 7, "product_id": "a", "bundleItemList": [101], "bundleItemCountList": [5]},
                                    {"id": 8, "product_id": "b"})";
    constexpr const char* twice =
        R"({"id": 7, "product_id": "a", "bundleItemList": [101], "bundleItemCountList": [5]},
                                     {"id": 8, "product_id": "b"}, {"id": 9, "product_id": "b"})";
    EXPECT_THAT(shop(both, 7, 8), testing::IsEmpty());
    EXPECT_THAT(shop(both, 6, 8), ElementsAre(HasSubstr("shopItemId: there is no row 6")));
    EXPECT_THAT(shop(both, 8, 8), ElementsAre(HasSubstr("this product gives nothing")));
    // Products 8 and 9 share the product_id "b". The rows have different ids, so only the name in
    // the store clashes.
    EXPECT_THAT(shop(twice, 7, 8), ElementsAre(HasSubstr("already exists")));
    EXPECT_THAT(shop(both, 7, 6), ElementsAre(HasSubstr("there is no repeatable product 6")));
}

TEST_F(PackTest, AnEffectOfTheTilesHasAllThatShowsIt) {
    // The three things that the row below refers to: a template for res and preview_res, a sprite
    // for the icon and a text for the name.
    Write("templates/Prefabs/UI/Effect/Hearts.json", "{}");
    Write("atlases/UICommonAtlas.json", R"({"sprites": {"dot": {"svg": "sheet.svg#dot"}}})");
    WriteTexts("effects.json", {"UI_hearts"});
    const nlohmann::json row = {{"id", 1},         {"type", 1},
                                {"res", "Hearts"}, {"preview_res", "Hearts"},
                                {"icon", "dot"},   {"name", "UI_hearts"}};
    const auto refusals = [&](const nlohmann::json& effect) {
        // The other tables get one empty row each, so that the effect is the only row with
        // something in it to refuse.
        const nlohmann::json rows = nlohmann::json::array({nlohmann::json::object()});
        Write(
            "tables/Configs/Home/homedata.json",
            nlohmann::json{{"world", rows}, {"room", rows}, {"tile", rows}, {"tileeffect", {effect}}}.dump());
        return Refusals();
    };
    EXPECT_THAT(refusals(row), testing::IsEmpty());
    // Each of the four columns fails both when it is empty and when it names something that isn't
    // there. Exactly one line has to come each time, so a gap isn't passed over and isn't told
    // twice.
    for (const char* column : {"res", "preview_res", "icon", "name"})
        for (const char* value : {"", "None"}) {
            nlohmann::json faulty = row;
            faulty[column] = value;
            EXPECT_THAT(refusals(faulty), ElementsAre(HasSubstr("tileeffect, row 1"))) << column;
        }
}

TEST_F(PackTest, ANewPlayerCanPayForHisFirstPiece) {
    Write("rooms/living.json", RoomOf(R"("sofa": )" + Node(400101, R"("place": [1, 1], "price": 100)")));
    // The two sides of the limit for a piece that costs 100: 99 coins are refused, and exactly 100
    // are enough.
    for (const int coins : {99, 100}) {
        Write("tables/Configs/Home/globaldata.json",
              fmt::format(R"({{"global": [{{"InitCoin": {}}}], "resource": [], "boosts": []}})", coins));
        const auto refusals = Refusals();
        // Looks for the column and not for a number of lines, as this small table could be refused
        // for other reasons too.
        const bool isNamed = std::ranges::any_of(
            refusals, [](const std::string& line) { return line.find("InitCoin") != line.npos; });
        EXPECT_EQ(isNamed, coins < 100);
    }
}

}  // namespace

}  // namespace packer
