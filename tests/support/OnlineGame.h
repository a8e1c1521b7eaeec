#pragma once

#include <unistd.h>

#include <filesystem>
#include <optional>

#include "engine/system/Http.h"
#include "gameserver/GameServer.h"
#include "support/Levels.h"
#include "support/Server.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"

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
class OnlineGameTest : public ServerInSettings, public LevelTest {
protected:
    static void TapPlay() { Opened(UINameConst::UILogin)->SimulateButtonClick("ButtonGroup/PlayButton"); }
};
