#include "packer/Pack.h"

#include <SDL_image.h>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <fstream>
#include <nlohmann/json.hpp>

#include "assets/formats/AssetUtils.h"
#include "assets/formats/VersionInfo.h"
#include "engine/data/Bundle.h"
#include "packer/Sources.h"

namespace fs = std::filesystem;

namespace packer {

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* table = R"({"builtIn": ["Atlases", "Plain", "Settings"], "groups": {
    "Tables": {"updateWholeGroup": true, "folders": ["Configs/**"]},
    "UI": {"updateWholeGroup": true, "folders": ["UI/*", "Configs/Both"]},
    "Atlases": {"folders": ["SpriteAtlas/**"]}}})";

class PackTest : public testing::Test {
protected:
    PackTest() {
        fs::create_directories(folder_);
        // No test fetches anything.
        setenv("XDG_CACHE_HOME", (folder_ / "cache").c_str(), 1);
        setenv("PATH", "", 1);
        std::ofstream(components_)
            << R"({"Image": {"fields": {"sprite": "sprite"}}, "Label": {"fields": {"style": "style"}}})";
        Write("drawings/sheet.svg", Sheet("#ff0000"));
        Write("atlases/Small.json", R"({"sprites": {"dot": {"svg": "sheet.svg#dot"}}})");
        Write("bundles.json", R"({"builtIn": ["**"]})");
    }
    ~PackTest() override { fs::remove_all(folder_); }

    // A sheet with a coloured square of 10 units inside an empty edge.
    static std::string Sheet(const std::string& colour) {
        return R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100">
            <svg id="dot" x="50" y="30" width="20" height="16">
            <rect x="4" y="3" width="10" height="10" fill=")" +
               colour + R"("/></svg></svg>)";
    }

    void Write(const std::string& file, const std::string& text) const {
        fs::create_directories((content_ / file).parent_path());
        std::ofstream(content_ / file) << text;
    }

    void Run() const { Pack(content_, pack_, components_); }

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
        std::map<std::string, std::string> files;
        for (const auto& entry : fs::recursive_directory_iterator(pack_ / folder))
            if (entry.is_regular_file())
                files[fs::relative(entry.path(), pack_ / folder)] = ReadFile(entry.path());
        return files;
    }

    nlohmann::json Read(const std::string& file) const {
        return nlohmann::json::parse(ReadFile(pack_ / file));
    }

    const fs::path folder_ = fs::temp_directory_path() / ("packer" + std::to_string(getpid()));
    const fs::path content_ = folder_ / "content", pack_ = folder_ / "pack",
                   assets_ = folder_ / "pack.assets";
    const fs::path components_ = folder_ / "components.json";
};

TEST_F(PackTest, SpritesAreTrimmedAndBleedTheirColourIntoTheirPadding) {
    Run();
    EXPECT_EQ(Read("Atlases/Small.atlas.json"), nlohmann::json::parse(R"({"pages": ["Small.0.png"], "sprites":
        {"dot": {"page": 0, "rect": [2, 2, 10, 10], "size": [20, 16], "trim": [4, 3]}}})"));

    SDL_Surface* page = IMG_Load((pack_ / "Atlases/Small.0.png").c_str());
    ASSERT_TRUE(page);
    ASSERT_EQ(std::pair(page->w, page->h), std::pair(14, 14));
    for (int y = 0; y < page->h; ++y) {
        for (int x = 0; x < page->w; ++x) {
            const auto* pixel = static_cast<const Uint8*>(page->pixels) + y * page->pitch + x * 4;
            const bool isInside = std::min(x, y) >= 2 && std::max(x, y) < 12;
            EXPECT_THAT(std::vector(pixel, pixel + 4), ElementsAre(255, 0, 0, isInside ? 255 : 0))
                << x << ", " << y;
        }
    }
    SDL_FreeSurface(page);
}

TEST_F(PackTest, DrawsOnlyWhatChanged) {
    Write("drawings/other.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)");
    Write("atlases/Other.json", R"({"sprites": {"other": {"svg": "other.svg"}}})");
    Write("settings/AppInfo.json", "{\"a\": 1.50, // \"b\"\n \"c//\": [1, 2]}");
    Run();
    EXPECT_EQ(ReadFile(pack_ / "Settings/AppInfo.json"), R"({"a":1.50,"c//":[1,2]})");

    // What is drawn anew loses these marks.
    const fs::path small = assets_ / "Atlases/Small.0.png", other = assets_ / "Atlases/Other.0.png";
    const std::string drawn = ReadFile(small);
    WriteFile(small, "kept"), WriteFile(other, "kept");
    Run();
    EXPECT_EQ(ReadFile(small), "kept");

    Write("drawings/sheet.svg", Sheet("#00ff00"));
    Run();
    EXPECT_NE(ReadFile(small), "kept");
    EXPECT_NE(ReadFile(small), drawn);
    EXPECT_EQ(ReadFile(other), "kept");

    Write("drawings/sheet.svg", Sheet("#ff0000"));
    fs::remove(content_ / "atlases/Other.json");
    Run();
    EXPECT_EQ(ReadFile(small), drawn);
    EXPECT_EQ(ReadFile(pack_ / "Atlases/Small.0.png"), drawn);
    EXPECT_FALSE(fs::exists(other) || fs::exists(pack_ / "Atlases/Other.0.png"));
}

TEST_F(PackTest, EachFolderOfAssetsBecomesABundle) {
    Write("bundles.json", table);
    Write("tables/Configs/Home/Prices.json", "[1]");
    Write("tables/Configs/Home/levels.json", "[2]");
    Write("templates/UI/Shop/Shop.json",
          R"({"children": [{"use": "UI/Parts/Button"}, {"use": "Plain/Frame"}]})");
    Write("templates/UI/Parts/Button.json", "{}");
    Write("templates/Plain/Frame.json", "{}");
    Write("atlases/Local/Toys.json", R"({"scale": 2, "sprites": {"dot": {"svg": "sheet.svg#dot"}}})");
    Run();

    const auto version = VersionInfo::Parse(ReadFile(pack_ / "versionfile/Version.json"));
    ASSERT_TRUE(version);
    EXPECT_THAT(version->GetAllBundles(),
                ElementsAre("configs/home.ab", "ui/parts.ab", "ui/shop.ab", "spriteatlas/local/toys/hd.ab",
                            "spriteatlas/local/toys/sd.ab"));
    EXPECT_THAT(version->FindBundle("ui/shop.ab")->DependenciesBundleNames, ElementsAre("ui/parts.ab"));
    EXPECT_EQ(version->FindBundle("ui/shop.ab")->Md5, AssetUtils::BuildFileMd5(pack_ / "android/ui/shop.ab"));
    EXPECT_TRUE(version->GetVersionItemInfo("UI")->UpdateWholeGroup);
    EXPECT_FALSE(version->GetVersionItemInfo("Atlases")->UpdateWholeGroup);
    EXPECT_TRUE(fs::exists(pack_ / "Plain/Frame.template.json"));
    EXPECT_FALSE(fs::exists(pack_ / "Configs"));
    EXPECT_EQ(Bundle::Open(pack_ / "android/configs/home.ab")->Read("prices", ResourceKind::Table), "[1]");

    // Both forms of an atlas show the same size on the canvas.
    const auto size = [&](const char* form) {
        const auto bundle = Bundle::Open(pack_ / "android/spriteatlas/local/toys" / form);
        return nlohmann::json::parse(bundle->Read("Toys", ResourceKind::Atlas).value())["sprites"]["dot"];
    };
    EXPECT_EQ(size("hd.ab")["size"], size("sd.ab")["size"]);
    EXPECT_EQ(size("hd.ab")["rect"][2], 20);
    EXPECT_EQ(size("sd.ab")["rect"][2], 10);
}

TEST_F(PackTest, TheSameSourcesGiveTheSameBundles) {
    Write("bundles.json", table);
    Write("tables/Configs/a.json", "[1]");
    Write("tables/Configs/Home/b.json", "[2]");
    Run();
    const auto before = Bytes("android"), version = Bytes("versionfile");
    fs::remove_all(pack_), fs::remove_all(assets_);
    Run();
    EXPECT_EQ(Bytes("android"), before);
    EXPECT_EQ(Bytes("versionfile"), version);

    Write("tables/Configs/a.json", "[3]");
    Run();
    auto changed = Bytes("android");
    EXPECT_NE(changed["configs.ab"], before.at("configs.ab"));
    changed["configs.ab"] = before.at("configs.ab");
    EXPECT_EQ(changed, before);
    EXPECT_NE(Bytes("versionfile"), version);
}

TEST_F(PackTest, RefusesWhatTheGameCouldNotLoadOrUpdate) {
    const auto use = [](const std::string& part) { return R"({"use": ")" + part + R"("})"; };
    std::map<std::string, std::string> deep;
    for (int i = 0; i < 8; ++i)
        deep[fmt::format("templates/UI/{}/A.json", i)] = i < 7 ? use(fmt::format("UI/{}/A", i + 1)) : "{}";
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
        for (const auto& [file, text] : files) fs::remove(content_ / file);
    }
    EXPECT_TRUE(Refusals().empty());
}

TEST_F(PackTest, NamesFileAndPlaceOfWhatItRefuses) {
    const auto sprite = [](const std::string& source) { return R"({"sprites": {"apple": )" + source + "}}"; };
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
        Write("drawings/sheet.svg", Sheet("#ff0000"));
    }
}

}  // namespace

}  // namespace packer
