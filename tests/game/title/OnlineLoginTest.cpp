#include <optional>
#include <thread>

#include "engine/system/Http.h"
#include "gameserver/GameServer.h"
#include "network/account/AccountManager.h"
#include "support/Levels.h"
#include "support/Server.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A game server that stands in the settings before the game begins.
class ServerInSettings {
protected:
    ServerInSettings() {
        server.emplace(folder_, "a secret");
        NameServer(server->Address());
    }
    ~ServerInSettings() {
        Http::Close();
        std::filesystem::remove_all(folder_);
    }

    std::optional<GameServer> server;

private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("title server" + std::to_string(getpid()));
};

// A new player on the title, with a server.
class OnlineLoginTest : public ServerInSettings, public LevelTest {
protected:
    static void TapPlay() {
        UIManager::Instance()
            .GetOpenedWindowByPath(UINameConst::UILogin)
            ->SimulateButtonClick("ButtonGroup/PlayButton");
    }
    // How many seconds he waits on the title. Frames follow the server's clock only as long as that matters.
    static float SecondsOnTitle(int millisecondsPerFrame) {
        int frames = 0;
        for (; frames < 6000 && Place() == "Login LoginScene"; ++frames) {
            Play(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(millisecondsPerFrame));
        }
        return float(frames) / 60;
    }
};

TEST_F(OnlineLoginTest, ASilentServerKeepsNobodyOnTheTitle) {
    server->Misbehave({.delay = LocalServer::forEver}, 10);
    TapPlay();
    EXPECT_NEAR(SecondsOnTitle(0), 20, 1);
    EXPECT_EQ(Journey(3).substr(0, 7), "Loading");
}

TEST_F(OnlineLoginTest, WhereNoServerIsNobodyWaits) {
    server.reset();
    TapPlay();
    EXPECT_LT(SecondsOnTitle(5), 1);
}

}  // namespace
