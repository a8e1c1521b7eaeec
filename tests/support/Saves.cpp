/*
 * Gives tests a game that saves, with settings from memory and a folder of their own. The
 * constructor closes the preferences, and Restart is what opens them on the folder; Start merely
 * initialises the manager. Stored reads what was saved into a separate tree and leaves the running
 * progress alone.
 */
#include "support/Saves.h"

#include <unistd.h>

#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "support/Server.h"
#include "util/Utils.h"

void ProvideKey() {
    WorldTest::files["Settings/AssetConfigController"] = "{}";
    WorldTest::files["Settings/ConfigurationController"] =
        R"({"version": "DEBUG", "API_Server_URL_Beta": "http://127.0.0.1:1", "API_Server_Secret_Beta": "a secret",
            "local_data_key": "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f",
            "local_data_iv": "000102030405060708090a0b0c0d0e0f"})";
    WorldTest::ServeFiles();
}

void NameServer() { NameServer("http://127.0.0.1:1"); }

SaveTest::SaveTest()
    : folder(std::filesystem::path(testing::TempDir()) / ("saves-" + std::to_string(getpid()))) {
    Preferences::Close();
    std::filesystem::remove_all(folder);
    ProvideKey();
}

SaveTest::~SaveTest() {
    ObjectWorld::Instance().Clear();
    Preferences::Close();
    std::filesystem::remove_all(folder);
}

void SaveTest::Start() { Manager().Init(); }

void SaveTest::Restart() {
    // The old objects go while the preferences of the game before are still in place.
    ObjectWorld::Instance().Clear();
    Preferences::Open(folder);
    Start();
}

std::unique_ptr<StorageTree> SaveTest::Stored() {
    auto tree = std::make_unique<StorageTree>();
    // With nothing stored the caller gets a new, unfilled tree, not null.
    if (Preferences::Has("StorageData"))
        EXPECT_TRUE(ReadStorage(Utils::ReadFromLocal("StorageData", ""), *tree));
    return tree;
}
