/*
 * Plays a decoration loader against a local server and checks what it fetches, keeps and refuses.
 * The fixture names the server in the settings, installs a build without bundles and lays out
 * files with their checksums. A test reads the table of paths first, since pieces are asked for by
 * the names in it, and Get then waits for the loader's callback. The list of requests tells
 * whether something came over the network or was already there. The last test needs no server: it
 * feeds a group of downloads by hand.
 */
#include <gmock/gmock.h>

#include "assets/DownloadInfo.h"
#include "assets/ResourcesManager.h"
#include "assets/formats/AssetUtils.h"
#include "assets/spare/MapDownloadMgr.h"
#include "assets/spare/NewDecoAssetManager.h"
#include "engine/draw/Texture.h"
#include "gameserver/ResourceServer.h"
#include "support/PackedWorld.h"

namespace {

using testing::HasSubstr;
using testing::IsEmpty;

// A server with a lamp, two pictures, and a table that also names files that it lacks or nobody may have.
class DecoAssetTest : public PackedWorldTest {
protected:
    DecoAssetTest() {
        WriteWhole(content / "Settings/ConfigurationController.json",
                   R"({"version": "RELEASE", "Res_Server_URL_Release": ")" + server.Address() + "\"}");
        Build("built", {});
        Install();
        // Names are found whatever their case: "lamp" is asked for as "Lamp" below. "lost" has a
        // path but no file behind it, and the path of "thief" climbs out of the folder.
        Offer("pathfile.json", R"({"DicPathFile": {
            "lamp": {"path": "scene/remotedyn/lamp.ab"}, "sea": {"path": "ui/remotedyn/blue sea.jpg"},
            "dummymaterial": {"path": "scene/remotedyn/dummyMaterial.ab"},
            "sky": {"path": "ui/remotedyn/sky.ab"},
            "lost": {"path": "ui/remotedyn/lost.ab"}, "thief": {"path": "../../thief.ab"}}})");
        Offer("scene/remotedyn/lamp.ab", Bundle::Pack({{"lamp.template.json", R"({"name": "Lamp"})"}}));
        // 3 x 2 pixels of 4 bytes each make the 24 bytes.
        const Pixels picture{3, 2, std::vector<std::uint8_t>(24, 255)};
        Offer("ui/remotedyn/blue sea.jpg", picture.ToJpeg());
        Offer("scene/remotedyn/dummyMaterial.ab", Bundle::Pack({{"gold.json", "{}"}}));
        Offer("ui/remotedyn/sky.ab", Bundle::Pack({{"sky.png", picture.ToPng()}}));
    }

    void Offer(const std::string& file, const std::string& bytes) const {
        const auto path = content / "server/android/DynRes" / file;
        WriteWhole(path, bytes);
        // The checksum takes the place of the ending, so "lamp.ab" has its own in "lamp.txt". Two
        // files that differ only in their endings would share one.
        WriteWhole(std::filesystem::path(path).replace_extension(".txt"),
                   AssetUtils::CreateMD5(bytes) + "\n");
    }

    template <class T>
    T Await(const std::optional<T>& answer) {
        // Without an answer the test fails but goes on with T(), which is false or a null pointer,
        // so callers need no case of their own.
        EXPECT_TRUE(Comes([&] { return answer.has_value(); })) << "nobody answers";
        return answer.value_or(T());
    }
    bool ReadTable() {
        std::optional<bool> isRead;
        Manager().DownPathFile([&](bool ok) { isRead = ok; });
        return Await(isRead);
    }
    using Load = decltype(&NewDecoAssetManager::Load);
    // Returns the handle only if the callback brought an object. The optional around the pointer
    // tells "no answer yet" from "answered with null".
    std::shared_ptr<ResObject> Get(const std::string& name, Load load = &NewDecoAssetManager::Load) {
        std::optional<ResObject*> given;
        auto handle = (Manager().*load)(name, [&](ResObject* object) { given = object; });
        return Await(given) ? handle : nullptr;
    }
    static NewDecoAssetManager& Manager() { return NewDecoAssetManager::Instance(); }

    ResourceServer server{content / "server"};
};

TEST_F(DecoAssetTest, FurnitureComesFromTheServerWhenItIsWanted) {
    ASSERT_TRUE(ReadTable());
    // Asking for the requests also empties the list, so the next count holds only what came after
    // this line.
    server.Requests();
    ASSERT_TRUE(ReadTable());
    EXPECT_EQ(server.Requests().size(), 1u) << "the same table was fetched again";

    const auto lamp = Get("Lamp");
    ASSERT_TRUE(lamp);
    EXPECT_EQ(lamp->GetInstance()->name, "Lamp");
    auto sea = Get("sea", &NewDecoAssetManager::LoadJpeg);
    ASSERT_TRUE(sea);
    EXPECT_EQ(sea->GetPicture()->size, Vec2(3, 2));
    server.Requests();
    // The first lamp is still held here, and a second request for it needs nothing from the
    // server.
    EXPECT_TRUE(Get("Lamp"));
    EXPECT_THAT(server.Requests(), IsEmpty());

    std::optional<bool> isHere;
    // Before the file is there this call opens nothing, and the download doesn't open it either.
    // Only the call after the download puts the bundle into the cache.
    Manager().LoadDummyMaterialAssetBundle();
    Manager().Download("dummyMaterial", [&](bool ok) { isHere = ok; });
    EXPECT_TRUE(Await(isHere));
    const auto& open = ResourcesManager::Instance().AssetBundleCache;
    EXPECT_FALSE(open.CheckAssetBundleExists("scene/remotedyn/dummymaterial.ab"));
    Manager().LoadDummyMaterialAssetBundle();
    EXPECT_TRUE(open.CheckAssetBundleExists("scene/remotedyn/dummymaterial.ab"));

    // Of what nobody shows any more, the piece that was released last stays.
    auto sky = Get("sky", &NewDecoAssetManager::LoadJpeg);
    // Weak pointers watch the pictures without keeping them alive.
    const std::weak_ptr<const Sprite> first = sea->GetPicture(), last = sky->GetPicture();
    sea = nullptr;
    // Time must pass between the two releases, or neither would be the later one. The 1 below is
    // how many unused pieces may stay.
    Frame(0.1);
    sky = nullptr;
    Manager().CleanUnusedAsset(1);
    EXPECT_TRUE(first.expired());
    EXPECT_FALSE(last.expired());

    EXPECT_FALSE(Get("lost"));
    EXPECT_FALSE(Get("unknown"));
    Forgive(HasSubstr("StatusCode = 404"));
    server.Requests();
    // The path is refused before anything is sent, which the empty list of requests shows.
    EXPECT_FALSE(Get("thief"));
    Forgive(HasSubstr("leaves its folder"));
    EXPECT_THAT(server.Requests(), IsEmpty());
}

using DownloadGroupTest = WorldTest;

TEST_F(DownloadGroupTest, AGroupOfDownloadsGoesWhenAllHaveEnded) {
    const auto half = std::make_shared<DownloadInfo>(), whole = std::make_shared<DownloadInfo>();
    half->downloadSize = 10;
    half->downloadedSize = 5;
    whole->result = DownloadResult::Success;
    whole->isFinished = true;
    float progress = 0;
    MapDownloadMgr& list = MapDownloadMgr::Instance();
    // Half of the first file and all of the second give (0.5 + 1) / 2 = 0.75.
    list.AddTask("map", {half, whole}, [&](float now) { progress = now; });
    // A group whose name is already in the list is dropped, and its callback never runs.
    list.AddTask("map", {whole}, [&](float now) { ADD_FAILURE() << "the first group stays"; });
    Frame();
    EXPECT_EQ(progress, 0.75f);
    EXPECT_TRUE(list.HaveTask());
    half->result = DownloadResult::Success;
    half->isFinished = true;
    Frame();
    EXPECT_EQ(progress, 1);
    EXPECT_FALSE(list.HaveTask());
    EXPECT_EQ(SceneObject::FindActive("map"), nullptr);
}

}  // namespace
