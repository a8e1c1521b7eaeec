/*
 * Takes the loading screen through what a server can do to it: fall silent, demand a newer
 * program, publish changed files, or stall. ServerInSettings runs a server on a folder of its own,
 * and Publish puts new versions of bundles there. A test sets a fault or publishes, sends SceneFsm
 * to Loading, waits with Arrives or until Said names a notice, and answers with Tap. Where the
 * target is the scene that is open already, a short Play must come before Arrives, or the wait
 * could be over before loading has begun.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "engine/data/Settings.h"
#include "engine/draw/Label.h"
#include "engine/system/Program.h"
#include "engine/ui/Slider.h"
#include "game/title/LoginController.h"
#include "gameserver/ResourceServer.h"
#include "home/rooms/RoomManager.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Game.h"
#include "support/PackedWorld.h"
#include "tilegame/GameApp.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UITransitionController.h"

namespace {

namespace fs = std::filesystem;

// A server that offers what the game has already, named in the settings before the game begins.
class ServerInSettings {
protected:
    ServerInSettings() {
        fs::create_directories(folder_ / "android");
        // Only the version file is copied, without a bundle, since the game has them all until
        // Publish changes one. The leading slash is cut off because joining an absolute path would
        // discard the folder.
        fs::copy_file("build/pack/versionfile/Version.json", folder_ / versionFile.substr(1));
        std::ofstream(folder_ / "settings.json")
            << R"({"Res_Server_URL_Release": ")" + server.Address() + "\"}";
        Settings::SetFiles({folder_ / "settings.json"});
    }
    ~ServerInSettings() { fs::remove_all(folder_); }

    // Publishes other versions of these bundles, and of nothing else.
    void Publish(const std::vector<std::string>& bundles) {
        ++published_;
        auto version = VersionInfo::Parse(ReadWhole(folder_ / versionFile.substr(1))).value();
        version.Version = "v" + std::to_string(published_);
        for (const std::string& bundle : bundles) {
            // The copy remains a proper zip archive with another checksum and another size each
            // time. In round 2 the low byte of the comment length becomes 2 and two exclamation
            // marks follow. This holds for archives without a comment of their own, and for round
            // numbers up to 255.
            std::string bytes = ReadWhole("build/pack/android/" + bundle);
            bytes.end()[-2] = char(published_);  // The length of the comment that a zip file ends with.
            bytes += std::string(published_, '!');
            WriteWhole(folder_ / "android" / version.Version / bundle, bytes);
            // A bundle may stand in more than one group, so each that lists it gets the new
            // checksum; the others stay as they were.
            for (auto group = version.ResGroups.begin(); group != version.ResGroups.end(); ++group) {
                if (!group->second.Find(bundle)) continue;
                AssetBundleInfo changed = *group->second.Find(bundle);
                changed.Md5 = changed.HashString = AssetUtils::CreateMD5(bytes);
                group.value().Refresh(bundle, changed);
            }
        }
        // Written last, when the changed bundles that it names lie in their place.
        WriteWhole(folder_ / versionFile.substr(1), version.Text());
    }
    // Whether the player has the bundle as it was published last.
    bool HasArrived(const std::string& bundle) const {
        return ReadWhole(Program::Started().data / "DownLoad/android" / bundle) ==
               ReadWhole(folder_ / (PathOf(bundle).substr(1)));
    }
    // After the first Publish configs/home.ab becomes /android/v2/configs/home.ab, as published_
    // starts at 1.
    std::string PathOf(const std::string& bundle) const {
        return "/android/v" + std::to_string(published_) + "/" + bundle;
    }

private:
    int published_ = 1;
    // The server is built from this path, and members are made in the order of their declaration,
    // so it has to stand above the server.
    const fs::path folder_ = fs::temp_directory_path() / ("server" + std::to_string(getpid()));

protected:
    const std::string versionFile = PacksVersionFile();
    ResourceServer server{folder_};
};

// Bases are made in the order in which they are named, so the server and the settings exist before
// GameTest begins the game. They are destroyed in reverse: the game is gone before its server and
// the folder.
class OnlineLoadingTest : protected ServerInSettings, public GameTest {
protected:
    OnlineLoadingTest() {
        SceneObject& tip = SceneObject::Make("loadingtips", UIRoot::Instance().mUILoading->Find("Slider"));
        tip.Add<Label>();
        tip.Add<LocalizeRichText>();
    }

    static bool Arrives(SceneType scene) {
        return Comes([&] { return SceneFsm::Instance().GetCurrSceneType() == scene; });
    }

    static UIWindow* Notice() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINotice); }
    // The key of what the notice says; empty without one.
    static std::string Said() {
        if (!Notice()) return {};
        const std::string words = Notice()->Owner().GetAt<Label>("Root/Text")->text;
        // The notice holds translated words, so the search goes backwards from the words to the
        // key. Words that fit none are returned as they are, which makes a failed expectation tell
        // what was shown.
        for (const char* key : {"UI_download_resources_error", "UI_update_app_desc_text",
                                "UI_storage_full_notice_text", "UI_quit_game_tips_text"})
            if (LocalizationManager::Instance().GetLocalizedString(std::string("&key.") + key) == words)
                return key;
        return words;
    }
    static void Tap(const std::string& button) {
        Notice()->SimulateButtonClick("Root/ButtonObject/" + button);
    }
    static void PressBack() {
        Program::PressBack();
        Play(0.1f);
    }
    static std::string Tip() {
        return UIRoot::Instance().mUILoading->GetAt<Label>("Slider/loadingtips")->text;
    }
    static VersionManager& Version() { return VersionManager::Instance(); }
};

TEST_F(OnlineLoadingTest, ASilentServerIsTheEndOfNoWay) {
    ASSERT_TRUE(Arrives(SceneType::Login)) << Said();
    const ResourceServer::Fault faults[] = {{.drops = true}, {.status = 404}, {.cutAfter = 100}};
    for (const SceneType target : {SceneType::Login, SceneType::Home, SceneType::TileGame}) {
        // Each target is tried with both ways out of the notice. RetryButton leads to the target
        // once the server answers, MapButton to the title without a server, and from there home
        // must open although the fault is still set.
        for (const bool isRetried : {true, false}) {
            SCOPED_TRACE(std::to_string(int(target)) + (isRetried ? " again" : " offline"));
            Version().EndProtect();
            server.SetFault(versionFile, faults[int(target) % 3]);
            SceneFsm::Instance().ChangeScene(SceneType::Loading, {target});
            ASSERT_TRUE(Comes([] { return !Said().empty(); }));
            EXPECT_EQ(Said(), "UI_download_resources_error");
            PressBack();
            EXPECT_EQ(Said(), "UI_download_resources_error");

            if (isRetried) {
                Tap("RetryButton");
                // The old notice gets time to go, or the wait below could find it instead of the
                // new one.
                Play(0.1f);
                ASSERT_TRUE(Comes([] { return !Said().empty(); })) << "the server is still silent";
                server.SetFault(versionFile, {});
                Tap("RetryButton");
                ASSERT_TRUE(Arrives(target)) << Said();
            } else {
                Tap("MapButton");
                ASSERT_TRUE(Arrives(SceneType::Login)) << Said();
                SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
                ASSERT_TRUE(Arrives(SceneType::Home)) << Said();
            }
            EXPECT_EQ(Said(), "");
            EXPECT_EQ(Version().OfflineMode, !isRetried);
        }
    }
    Forgive(testing::HasSubstr("StatusCode = 404"));
    Forgive(testing::HasSubstr("Can't find m3 level 0"));  // Each error page is one.
}

TEST_F(OnlineLoadingTest, AForcedUpdateStaysUntilItIsThere) {
    ASSERT_TRUE(Arrives(SceneType::Login));
    Version().TakeAppVersion(R"({"google": 1000, "force": {"google": true}})");
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
    ASSERT_TRUE(Comes([] { return !Said().empty(); }));
    // Nothing takes this notice away: neither its button nor the back key nor a failed download.
    // The second round repeats all three against the notice that the first has left, and the bar
    // still stands at a tenth.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Said(), "UI_update_app_desc_text");
        Tap("RetryButton");
        PressBack();
        EventDispatcher::Instance().DispatchEvent("DOWNLOAD_ERROR");
        Play(2);
    }
    EXPECT_EQ(Said(), "UI_update_app_desc_text");
    EXPECT_NEAR(UIRoot::Instance().mUILoading->GetAt<Slider>("Slider")->Value(), 0.1, 0.01);
}

// What has changed arrives before the game goes on: tables, which are read anew, and the only room.
TEST_F(OnlineLoadingTest, ChangedFilesComeFirst) {
    ASSERT_TRUE(Arrives(SceneType::Login));
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
    ASSERT_TRUE(Arrives(SceneType::Home));
    // GameApp is made anew just in the cases that publish configs/home.ab. With isFirstOneMissing
    // the server drops the requests for the first bundle until the notice has appeared.
    const struct {
        std::vector<std::string> bundles;
        bool isFirstOneMissing;
        bool areTablesNew;
    } cases[] = {
        {{"configs/home.ab"}, false, true},
        {{"prefabs/ui.ab"}, false, false},
        {{"prefabs/ui.ab"}, true, false},
        {{"prefabs/ui.ab", "configs/home.ab"}, true, true},
        {{"roomres/prefabs/room/room4001.ab"}, false, false},
        {{"roomres/prefabs/room/room4001.ab"}, true, false},
    };
    for (const auto& [bundles, isFirstOneMissing, areTablesNew] : cases) {
        SCOPED_TRACE(bundles.front() + (isFirstOneMissing ? " missing" : ""));
        Publish(bundles);
        server.SetFault(PathOf(bundles.front()), {.drops = isFirstOneMissing});
        // The requests so far are taken out here, so that the three below are those of this round;
        // each round that counts them has published one bundle.
        server.Requests();
        Version().ForgetRemoteVersionTime();
        // Only compared, never followed, since new tables replace the object.
        const GameApp* before = GameApp::Current.get();
        UIManager::Instance().SaveExistWindows();  // As all do who leave a place.
        SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
        Play(0.1f);
        if (isFirstOneMissing) {
            ASSERT_TRUE(Comes([] { return !Said().empty(); }));
            EXPECT_EQ(Said(), "UI_download_resources_error");
            server.SetFault(PathOf(bundles.front()), {});
            Tap("RetryButton");
            Play(0.1f);
        }
        ASSERT_TRUE(Arrives(SceneType::Home)) << Said();
        for (const std::string& bundle : bundles) EXPECT_TRUE(HasArrived(bundle)) << bundle;
        EXPECT_EQ(GameApp::Current.get() != before, areTablesNew);
        if (!isFirstOneMissing) EXPECT_EQ(server.Requests().size(), 3u) << "it wants more than has changed";
        Play(1);
    }
}

// The server has newer files, and falls silent before they have come.
TEST_F(OnlineLoadingTest, AnOutdatedRoomIsOpenAllTheSame) {
    ASSERT_TRUE(Arrives(SceneType::Login));
    LoginController::DoSomeInit();
    RoomManager::Instance().UnLockRoom(2);
    for (const char* bundle : {"roomres/prefabs/room/room4002.ab", "roomres/configs/room/room4002.ab",
                               "spriteatlas/remote/room/4002/hd.ab"}) {
        for (const bool isCut : {true, false}) {
            SCOPED_TRACE(std::string(bundle) + (isCut ? " cut" : " online"));
            // The round with the cut network comes first, and this undoes it for the next.
            Program::SetNetwork(Program::Reachability::LocalNetwork);
            Version().EndOfflineMode();
            Publish({bundle});
            Version().ForgetRemoteVersionTime();
            // The first trip goes to the title and lets the game learn what has been published.
            // The network is cut only then, so home is entered with files known to be outdated and
            // no way to get new ones.
            SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Login});
            Play(0.1f);
            ASSERT_TRUE(Arrives(SceneType::Login));
            if (isCut) Program::SetNetwork(Program::Reachability::None);
            SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
            ASSERT_TRUE(Comes([] { return RoomManager::Instance().CurrentInRoom(); })) << Said();
            EXPECT_EQ(RoomManager::Instance().CurrentInRoom()->Id(), 2);
            Play(1);
        }
    }
    Program::SetNetwork(Program::Reachability::None);
}

TEST_F(OnlineLoadingTest, WithoutAnyRoomHeIsAsked) {
    ASSERT_TRUE(Arrives(SceneType::Login));
    LoginController::DoSomeInit();
    // A reference into the stored data, so writing to it changes which files the room wants: 4999
    // finds nothing, and 4001 mends it before the tap.
    auto& look = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.Get(1)->RoomResID;
    for (const bool isOffline : {false, true}) {
        look = 4999;  // Nobody has its files.
        // The second round starts in offline mode, and the tap on RetryButton has to end it.
        if (isOffline) Version().StartOfflineMode(true);
        SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
        ASSERT_TRUE(Comes([] { return !Said().empty(); }));
        EXPECT_EQ(Said(), "UI_download_resources_error");
        look = 4001;
        Tap("RetryButton");
        ASSERT_TRUE(Comes([] { return RoomManager::Instance().CurrentInRoom(); })) << Said();
        EXPECT_FALSE(Version().OfflineMode) << "he wants the server to be asked";
        Play(1);
    }
    Forgive(testing::HasSubstr("Can't find a good room"));
}

// On the way home from a level a curtain covers everything.
TEST_F(OnlineLoadingTest, WhoeverWaitsSeesWhyAndCanBeAskedMeanwhile) {
    ASSERT_TRUE(Arrives(SceneType::Login));
    Version().ForgetRemoteVersionTime();
    // The server sends nothing and doesn't hang up either, so loading waits without an error for
    // as long as the test wants.
    server.SetFault(versionFile, {.cutAfter = 0, .stalls = true});
    const auto trip = std::make_shared<EnterWorldParm>(EnterWorldParm{.UseMiddleTransition = true});
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home, trip});
    const auto& texts = LocalizationManager::Instance();
    const std::string why = texts.GetLocalizedString("&key.UI_loading_server_text");
    ASSERT_TRUE(Comes([&] { return Tip() == why; }));
    // By the end of these seconds the curtain has to be gone, so that the reason on the loading
    // screen can be read.
    Play(6);
    EXPECT_EQ(Tip(), why);
    EXPECT_FALSE(UITransitionController::CurInstance());
    EXPECT_TRUE(UIRoot::Instance().mUILoading->IsActive());

    PressBack();
    EXPECT_EQ(Said(), "UI_quit_game_tips_text");
    // The error comes while the player is asked whether to quit. That question must stay, and the
    // error must be kept until MapButton has closed it, when its own notice appears.
    EventDispatcher::Instance().DispatchEvent("DOWNLOAD_ERROR");
    Play(1);
    EXPECT_EQ(Said(), "UI_quit_game_tips_text") << "no other question takes its place";
    Tap("MapButton");
    EXPECT_TRUE(Comes([] { return Said() == "UI_download_resources_error"; }))
        << "the first question has swallowed the second: " << Said();
    EXPECT_NE(Tip(), why);
    server.SetFault(versionFile, {});
    Tap("RetryButton");
    ASSERT_TRUE(Arrives(SceneType::Home));
    Play(2);
    EXPECT_FALSE(UIRoot::Instance().mUILoading->IsActive());
    EXPECT_FALSE(UITransitionController::CurInstance());
}

}  // namespace
