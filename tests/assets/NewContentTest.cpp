/*
 * Plays the whole game against a local server, with some bundles held back from the pack so that
 * they have to come over the network. A test first says what is missing and how the server
 * misbehaves, then hands over the steps of a player and a coroutine that looks at the result and
 * can let time pass with co_await. The last test has no steps of its own beyond the way home and
 * takes pictures of the download windows.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <algorithm>
#include <vector>

#include "activity/ActivitySubSystem.h"
#include "assets/DownloadManager.h"
#include "assets/VersionManager.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/system/Program.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/HomeChecks.h"
#include "scenes/ClientMgr.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "support/Gallery.h"
#include "support/NewContent.h"
#include "support/PackedWorld.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"

namespace {

using testing::Each;
using testing::HasSubstr;
using testing::Not;

class NewContentTest : public testing::Test {
protected:
    void Play(const std::string& steps, const std::function<Routine()>& look) {
        Gallery::Visit(steps, look, content.Options());
    }

    // The process id in the name lets several runs of the tests go on at the same time.
    NewContent content{testing::TempDir() + "newcontent" + std::to_string(getpid())};
};

// A bad line costs patience only.
TEST_F(NewContentTest, AServerThatDropsRequestsStillGivesEverything) {
    content.KeepOut("prefabs/ui/");
    content.server.DropEach(3);
    Play("tap AgreeButton\nwait 900\n", [&]() -> Routine {
        EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILogin));
        EXPECT_FALSE(ResourceUpdateSubSystem::Instance().IsBasicResourceNeedUpdate());
        co_return;
    });
    // With 10 bundles kept out, 21 requests are the least that passes: dropped ones must have been
    // sent again.
    EXPECT_GT(content.server.Requests().size(), 2u * content.KeptOut());
}

TEST_F(NewContentTest, ARoomArrivesWhileThePlayerIsAtHome) {
    content.KeepOut("4002");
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
    // The small form of an atlas must not be fetched beside the full one.
    EXPECT_THAT(content.server.Requests(), Each(Not(HasSubstr("/sd.ab"))));
}

// Other progress may come while the files of an event are on their way; then it is asked for anew.
TEST_F(NewContentTest, AnEventOpensOnceHoweverOftenItIsAskedFor) {
    content.KeepOut("summerbeach");
    Play(std::string(Gallery::WayHome) + "wins 30\ndate 2027-7-1\n", []() -> Routine {
        auto& events = ActivitySubSystem::Instance();
        // The first call sends for the files and the second comes while they are on their way.
        // Both must lead to one opening, which is counted below.
        events.Init();
        events.Init();
        EXPECT_FALSE(events.HasActivity()) << "its files are still to come";
        co_await Seconds(5);
        EXPECT_EQ(events.GetOpeningActivities().size(), 1u);
    });
}

TEST_F(NewContentTest, ANewPictureIsSeenAfterTheNextCurtain) {
    content.KeepOut("nothing");
    // Makes a version "v2" in which the full form of the atlas has the contents of the small one.
    // The smaller width then tells that the new file is shown.
    const auto publishSmaller = [this](const std::string& atlas) {
        VersionInfo next = content.version;
        next.Version = "v2";
        // A copy of the small form's entry under the other name, so that what the version says
        // about the file fits the bytes written below.
        AssetBundleInfo info = *next.FindBundle(atlas + "/sd.ab");
        info.AssetBundleName = atlas + "/hd.ab";
        next.ResGroups["LocalSpriteAtlas"].Refresh(info.AssetBundleName, info);
        WriteWhole(content.files / "v2" / info.AssetBundleName,
                   ReadWhole("build/pack/android/" + atlas + "/sd.ab"));
        // The version file goes last, so that it doesn't name a bundle that isn't there yet.
        WriteWhole(content.files / std::filesystem::path(PacksVersionFile()).filename(), next.Text());
    };
    // Looks the sprite up at each call, since the texture is exchanged in between.
    const auto width = [] { return Atlases::Find("UIShopAtlas/awning")->texture->Width(); };
    Play(Gallery::WayHome, [&]() -> Routine {
        const int before = width();
        publishSmaller("spriteatlas/local/uishopatlas");
        VersionManager::Instance().ForgetRemoteVersionTime();  // A day goes by.
        // The way to the next level is the curtain behind which pictures may change.
        ClientMgr::Instance().GoNextLevelDirectly();
        co_await Seconds(5);
        EXPECT_LT(width(), before);
    });
}

// Whoever has won so much that he needs his new room hears why it doesn't come, and so does he who asks for
// it.
Routine LookWithoutNetwork() {
    auto& windows = UIManager::Instance();
    // The state of the network is shared by the whole program. It is put back at the end, as the
    // downloads that are looked at afterwards need it.
    const auto online = Program::Network();
    Program::SetNetwork(Program::Reachability::None);
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 100;
    const std::vector<HomeCheck> checks = HomeChecks();
    // show() tells whether the check applies and opens its window as well, the hint that is closed
    // below.
    EXPECT_TRUE(std::ranges::find(checks, "Downloads", &HomeCheck::tag)->show());
    co_await Seconds(0.5f);
    Gallery::Take("rooms need a network");
    windows.CloseWindow(UINameConst::UINoInternetHint, true);
    // The second way to the same trouble: the player presses the button himself and gets a notice.
    windows.OpenWindow(UINameConst::UIDownLoading)->SimulateButtonClick("Root/Middle/DownLoadButton");
    co_await Seconds(1);
    EXPECT_TRUE(NoticeController::IsOpen());
    Gallery::Take("rooms can't be sent for");
    windows.CloseWindow(UINameConst::UINotice, true);
    Program::SetNetwork(online);
}

// Rooms on their way, and one that has come.
Routine LookAtDownloads() {
    auto& windows = UIManager::Instance();
    co_await LookWithoutNetwork();
    windows.OpenWindow(UINameConst::UIDownLoading);
    co_await Seconds(0.5f);
    Gallery::Take("rooms wait");
    ResourceUpdateSubSystem::Instance().DownloadRoomRes();
    co_await Seconds(1.5f);
    Gallery::Take("rooms are on their way");
    // The held up file would not come to an end, so the downloads are given up before the windows
    // change.
    DownloadManager::Instance().AbortAllDownloadTask();
    windows.CloseWindow(UINameConst::UIDownLoading, true);
    // Opened by hand, so this picture doesn't depend on a finished download.
    windows.OpenWindow(UINameConst::UIDownLoadFinish);
    co_await Seconds(0.5f);
    Gallery::Take("a room has come");
    windows.CloseWindow(UINameConst::UIDownLoadFinish, true);
}

TEST_F(NewContentTest, PicturesAreTaken) {
    content.KeepOut("4002");
    // The answer breaks off early and then hangs. That keeps the download unfinished while its
    // picture is taken, however fast the machine is.
    content.server.SetFault("/android/v1_0_0/spriteatlas/remote/room/ui4002/hd.ab",
                            {.cutAfter = 9, .stalls = true});
    Play(Gallery::WayHome, LookAtDownloads);
}

}  // namespace
