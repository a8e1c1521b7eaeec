/*
 * Photographs the loading screen in the situations that hold a player up: a silent server, a full
 * disk, a program that is too old, and a server that keeps him waiting. Gallery runs LookAround as
 * a routine inside the visit, and each Meet starts loading afresh, so the server's fault must be
 * set before the Meet that is to show it.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "assets/VersionManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "gameserver/ResourceServer.h"
#include "scenes/SceneFsm.h"
#include "support/Gallery.h"
#include "support/PackedWorld.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Loading begins anew, and meets what happens a moment later.
Routine Meet(std::string name, std::function<void()> happens = {}) {
    // A notice left from the last picture would stand in the next one too.
    UIManager::Instance().CloseWindow(UINameConst::UINotice, true);
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Login});
    co_await RealSeconds(0.07f);
    if (happens) happens();
    co_await RealSeconds(1.5f);
    Gallery::Take("loading " + name);
}

// All that keeps the player from going on.
Routine LookAround(ResourceServer* server) {
    co_await Meet("silent server");
    co_await Meet("full disk", [] {
        EventManager::Instance().Trigger<DownloadFileEvent>().Data("", "DiskFullException", "", 0).Trigger();
    });
    VersionManager::Instance().TakeAppVersion(R"({"google": 1000, "force": {"google": true}})");
    co_await Meet("old program");
    VersionManager::Instance().TakeAppVersion("");
    server->SetFault(PacksVersionFile(), {.cutAfter = 0, .stalls = true});
    co_await Meet("waiting");
    server->SetFault(PacksVersionFile(), {.drops = true});
}

TEST(LoadingPictures, AreTaken) {
    // The process number keeps runs at the same time out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + "loading" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    ResourceServer server(folder);
    server.SetFault(PacksVersionFile(), {.drops = true});
    std::ofstream(folder / "settings") << R"({"Res_Server_URL_Release": ")" << server.Address() << "\"}";
    Gallery::Visit("tap AgreeButton\nwait 30\n", [&] { return LookAround(&server); },
                   {"--settings", folder / "settings"});
    std::filesystem::remove_all(folder);
}

}  // namespace
