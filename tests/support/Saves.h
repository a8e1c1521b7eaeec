#pragma once

#include <filesystem>
#include <memory>

#include "storage/StorageManager.h"
#include "storage/StorageTree.h"
#include "support/World.h"

// The settings that saving needs, with a key for what is stored and a server to report to, among the test's
// files.
void ProvideKey();
// Names a server where nobody answers, for tests of the whole game: without one it reports nothing. To be
// called before the settings are read.
void NameServer();

// A player's progress, in memory until a test opens a folder for it.
class SaveTest : public WorldTest {
protected:
    SaveTest();
    ~SaveTest() override;

    // Begins as the game does after a start, with what the one before has left.
    static void Start();
    // Lets the game end in order and start again, on the disk.
    void Restart();

    static StorageManager& Manager() { return StorageManager::Instance(); }
    // The progress of the running game, and that which the next start would find.
    static StorageCommon& Common() { return *Manager().GetStorage<StorageCommon>(); }
    static std::unique_ptr<StorageTree> Stored();

    const std::filesystem::path folder;
};
