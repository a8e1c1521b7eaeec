/*
 * Takes a picture of the room list while the second room is still being downloaded. A server
 * started by the test offers changed packs of that room from a temporary folder and holds some of
 * them back, and a settings file points the visited game to it. The folder has to be filled before
 * the visit, and the server has to live until the visit is over.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "assets/formats/AssetUtils.h"
#include "assets/formats/VersionInfo.h"
#include "engine/ui/Button.h"
#include "gameserver/ResourceServer.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/RoomManager.h"
#include "support/Gallery.h"
#include "support/PackedWorld.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

namespace fs = std::filesystem;

// Offers a newer second room. Its pictures keep the player waiting.
void Publish(ResourceServer& server, const fs::path& folder) {
    auto version = VersionInfo::Parse(ReadWhole("build/pack/versionfile/Version.json")).value();
    for (auto group = version.ResGroups.begin(); group != version.ResGroups.end(); ++group) {
        auto& bundles = group.value().AssetBundles;
        for (auto bundle = bundles.begin(); bundle != bundles.end(); ++bundle) {
            const std::string path = "android/" + version.Version + "/" + bundle.key();
            if (path.find("4002") == path.npos) continue;
            std::string bytes = ReadWhole("build/pack/android/" + bundle.key());
            // With no comment in the pack yet, the last two bytes are its length, low byte first.
            // Setting that byte to 1 and adding one character leaves a valid zip file whose
            // checksum is new.
            bytes.end()[-2] = 1;  // The length of the comment that a zip file ends with.
            bytes += '!';
            WriteWhole(folder / path, bytes);
            // Both fields must fit the changed bytes, as the version file has to describe what the
            // server really hands out.
            bundle.value().Md5 = bundle.value().HashString = AssetUtils::CreateMD5(bytes);
            // Five minutes far outlast the three seconds that LookAround waits, so the room is
            // still on its way in the picture.
            if (path.find("atlas") != path.npos)
                server.SetFault("/" + path, {.delay = std::chrono::minutes(5)});
        }
    }
    // The first character is cut off because a path that begins with a slash would replace the
    // folder instead of being added to it.
    WriteWhole(folder / PacksVersionFile().substr(1), version.Text());
}

// The list of rooms while the next one is on its way.
Routine LookAround() {
    RoomManager::Instance().UnLockRoom(2);
    auto& updates = ResourceUpdateSubSystem::Instance();
    updates.CheckAllRoomRes(2);
    updates.DownloadRoomRes();
    const UIWindow* list = UIManager::Instance().OpenWindow(UINameConst::UIChoseRoom);
    list->Owner().GetAt<Button>("Root/Scroll View/Viewport/Content/Room 2")->Tap();
    co_await RealSeconds(3);
    Gallery::Take("room on its way");
    UIManager::Instance().CloseWindow(UINameConst::UIChoseRoom, true);
}

TEST(RoomListPictures, AreTaken) {
    // The process id keeps test runs that go on side by side out of each other's folder.
    const fs::path folder = testing::TempDir() + "rooms" + std::to_string(getpid());
    ResourceServer server(folder);
    Publish(server, folder);
    WriteWhole(folder / "settings", R"({"Res_Server_URL_Release": ")" + server.Address() + "\"}");
    Gallery::Visit(Gallery::WayHome, LookAround, {"--settings", folder / "settings"});
    fs::remove_all(folder);
}

}  // namespace
