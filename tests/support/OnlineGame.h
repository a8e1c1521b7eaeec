#pragma once

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <thread>

#include "engine/system/Http.h"
#include "gameserver/GameServer.h"
#include "support/Levels.h"
#include "support/Server.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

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
    static void TapPlay() {
        UIManager::Instance()
            .GetOpenedWindowByPath(UINameConst::UILogin)
            ->SimulateButtonClick("ButtonGroup/PlayButton");
    }
    // Plays on, with time for the server, until it holds.
    static bool IsAnswered(const std::function<bool()>& moment) {
        for (int frames = 0; frames < 3000 && !moment(); ++frames) {
            Play(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return moment();
    }
};
