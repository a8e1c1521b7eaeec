#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "activity/ActivitySubSystem.h"
#include "assets/DownloadManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/AssetUtils.h"
#include "assets/formats/BundleKey.h"
#include "assets/formats/VersionInfo.h"
#include "engine/data/Json.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "game/loading/ResourceUpdateSubSystem.h"
#include "game/loading/UIDownLoadFinishController.h"
#include "game/scenes/ClientMgr.h"
#include "game/scenes/SceneFsm.h"
#include "gameserver/ResourceServer.h"
#include "home/rooms/RoomManager.h"
#include "support/Gallery.h"
#include "support/PackedWorld.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace fs = std::filesystem;

namespace {

using testing::Each;
using testing::HasSubstr;
using testing::Not;

// The real game of a player who lacks some bundles, and a server that has them all.
class NewContentTest : public testing::Test {
protected:
    NewContentTest() {
        for (const auto& entry : fs::directory_iterator(pack))
            if (entry.path().filename() != "android" && entry.path().filename() != "Settings")
                Link(entry.path(), content / entry.path().filename());
        fs::copy(pack / "Settings", content / "Settings");
        fs::create_directories((folder / "server") / "android");
        Link(pack / "versionfile/Version.json", (folder / "server") / "android/Version.1.txt");
        Link(pack / "android", (folder / "server") / "android" / version.Version);
        WriteWhole(folder / "settings", R"({"Res_Server_URL_Release": ")" + server.Address() + "\"}");
    }
    ~NewContentTest() override { fs::remove_all(folder); }

    static void Link(const fs::path& to, const fs::path& from) {
        fs::create_directories(from.parent_path());
        fs::create_symlink(fs::absolute(to), from);
    }

    // Whatever has these letters in its path doesn't come with the game.
    void KeepOut(const std::string& part) {
        const fs::path file = content / "Settings/AssetConfigController.json";
        auto config = Json::Read<AssetConfigController>(ReadWhole(file));
        for (BundleGroup& group : config.Groups)
            for (BundleState& bundle : group.Paths) {
                const std::string key = BundleKey::OfFolder(bundle.Path);
                bundle.InInitialPacket = key.find(part) == key.npos;
                if (bundle.InInitialPacket)
                    Link(pack / "android" / key, content / "android" / key);
                else
                    keptOut.push_back(key);
            }
        WriteWhole(file, Json::Write(config));
    }

    void Play(const std::string& steps, const std::function<Routine()>& look) {
        Gallery::Visit(steps, look, {"--content", content, "--settings", folder / "settings"});
    }

    const fs::path pack = fs::absolute("build/pack");
    const fs::path folder = testing::TempDir() + "newcontent" + std::to_string(getpid());
    const fs::path content = folder / "content";
    const VersionInfo version = VersionInfo::Parse(ReadWhole(pack / "versionfile/Version.json")).value();
    ResourceServer server{folder / "server"};
    std::vector<std::string> keptOut;
};

// A bad line costs patience only.
TEST_F(NewContentTest, AServerThatDropsRequestsStillGivesEverything) {
    KeepOut("prefabs/ui/");
    server.DropEach(3);
    Play("tap AgreeButton\nwait 900\n", [&]() -> Routine {
        EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILogin));
        EXPECT_FALSE(ResourceUpdateSubSystem::Instance().IsBasicResourceNeedUpdate());
        co_return;
    });
    EXPECT_GT(server.Requests().size(), 2 * keptOut.size());
}

TEST_F(NewContentTest, ARoomArrivesWhileThePlayerIsAtHome) {
    KeepOut("4002");
    const std::string steps = R"(tap AgreeButton
tap ButtonGroup/PlayButton
tap SkipButton
wait 240
tap Root/MaskButton
wait 120
furnish
tap MsgUI/ButtonDownLoad
tap Middle/DownLoadButton
tap UIDownLoadFinish/Root/ButtonOk
wait 300
)";
    Play(steps, [&]() -> Routine {
        EXPECT_EQ(RoomManager::Instance().CurrentInRoom()->Id(), 2);
        Gallery::Take("a room that has arrived");
        co_return;
    });
    EXPECT_THAT(server.Requests(), Each(Not(HasSubstr("/sd.ab"))));
}

// Other progress may come while the files of an event are on their way; then it is asked for anew.
TEST_F(NewContentTest, AnEventOpensOnceHoweverOftenItIsAskedFor) {
    KeepOut("summerbeach");
    Play(std::string(Gallery::WayHome) + "wins 30\ndate 2027-7-1\n", []() -> Routine {
        auto& events = ActivitySubSystem::Instance();
        events.Init();
        events.Init();
        EXPECT_FALSE(events.HasActivity()) << "its files are still to come";
        co_await Seconds(5);
        EXPECT_EQ(events.GetOpeningActivities().size(), 1u);
    });
}

TEST_F(NewContentTest, ANewPictureIsSeenAfterTheNextCurtain) {
    KeepOut("nothing");
    const auto publishSmaller = [this](const std::string& atlas) {
        VersionInfo next = version;
        next.Version = "v2";
        AssetBundleInfo info = *next.FindBundle(atlas + "/sd.ab");
        info.AssetBundleName = atlas + "/hd.ab";
        next.ResGroups["LocalSpriteAtlas"].Refresh(info.AssetBundleName, info);
        const fs::path files = folder / "server/android";
        WriteWhole(files / "v2" / info.AssetBundleName, ReadWhole(pack / "android" / atlas / "sd.ab"));
        WriteWhole(files / "Version.1.txt", next.Text());
    };
    const auto width = [] { return Atlases::Find("UIShopAtlas/awning")->texture->Width(); };
    Play(Gallery::WayHome, [&]() -> Routine {
        const int before = width();
        publishSmaller("spriteatlas/local/uishopatlas");
        VersionManager::Instance().ForgetRemoteVersionTime();  // A day goes by.
        ClientMgr::Instance().GoNextLevelDirectly(std::make_shared<EnterWorldParm>());
        co_await Seconds(5);
        EXPECT_LT(width(), before);
    });
}

// Rooms on their way, and one that has come.
Routine LookAtDownloads() {
    auto& windows = UIManager::Instance();
    windows.OpenWindow(UINameConst::UIDownLoading);
    co_await Seconds(0.5f);
    Gallery::Take("rooms wait");
    ResourceUpdateSubSystem::Instance().DownloadRoomRes();
    co_await Seconds(1.5f);
    Gallery::Take("rooms are on their way");
    DownloadManager::Instance().AbortAllDownloadTask();
    windows.CloseWindow(UINameConst::UIDownLoading, true);
    UIDownLoadFinishController::Show(1);
    co_await Seconds(0.5f);
    Gallery::Take("a room has come");
    windows.CloseWindow(UINameConst::UIDownLoadFinish, true);
}

TEST_F(NewContentTest, PicturesAreTaken) {
    KeepOut("4002");
    server.SetFault("/android/v1_0_0/spriteatlas/remote/room/ui4002/hd.ab", {.cutAfter = 9, .stalls = true});
    Play(Gallery::WayHome, LookAtDownloads);
}

}  // namespace
