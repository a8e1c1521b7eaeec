#pragma once

#include <sys/types.h>

#include <filesystem>
#include <string>

#include "gameserver/GameServer.h"
#include "support/Saves.h"

// Names a server of the game that answers. To be called before the settings are read; there may be more of
// them: R"(, "Socket_IO_Enabled": true)".
void NameServer(const std::string& address, const std::string& more = {});

// The game's server as a process of its own: it stays when a game is killed.
class ServerProcess {
public:
    explicit ServerProcess(const std::filesystem::path& folder);
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;
    const std::string& Address() const { return address_; }
    // For the option --settings: leads a game there, and to a store and advertising for trial.
    const std::filesystem::path& Settings() const { return settings_; }

private:
    const std::filesystem::path settings_;
    pid_t process_ = 0;
    std::string address_;
};

// A game whose settings name a server of its own, and that server.
class ServerTest : public SaveTest {
protected:
    ServerTest();
    ~ServerTest() override;

    GameServer server{folder / "server", "a secret"};
};
