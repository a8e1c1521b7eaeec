#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "assets/formats/VersionInfo.h"
#include "gameserver/ResourceServer.h"

// The real game of a player who lacks some bundles, and a server that has them all.
class NewContent {
public:
    explicit NewContent(std::filesystem::path folder);
    ~NewContent();
    NewContent(const NewContent&) = delete;
    NewContent& operator=(const NewContent&) = delete;

    // Whatever has these letters in its path doesn't come with the game.
    void KeepOut(const std::string& part);
    // How many bundles that are.
    int KeptOut() const { return keptOut_; }
    // For Program::Run.
    std::vector<std::string> Options() const {
        return {"--content", content_, "--settings", folder_ / "settings"};
    }

private:
    const std::filesystem::path folder_, content_ = folder_ / "content";
    int keptOut_ = 0;

public:
    const std::filesystem::path files = folder_ / "server/android";  // What the server hands out.
    const VersionInfo version;                                       // What the game comes with.
    ResourceServer server{folder_ / "server"};
};
