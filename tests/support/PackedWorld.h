#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/data/Bundle.h"
#include "support/World.h"

// An empty stage with a pack of bundles that a test makes up, and a player's folder for them.
class PackedWorldTest : public WorldTest {
protected:
    PackedWorldTest();
    ~PackedWorldTest() override;

    // What a build of the game ships: entries by the folder that becomes their bundle, "Configs/Home".
    // Bundles need those that are named here.
    using Assets = std::map<std::string, Bundle::Entries>;
    using Needs = std::map<std::string, std::vector<std::string>>;
    void Build(const std::string& id, const Assets& assets, const Needs& needs = {}) const;

    // Starts the program anew on the same folders: everything in memory is gone.
    static void Restart();
    // The loading sequence's steps up to the version files, in as many frames as they need.
    static void Install();

    // A file of the player's or of the pack: "configs/home.ab".
    std::filesystem::path Mine(const std::string& file) const { return data / "DownLoad/android" / file; }
    std::filesystem::path Packed(const std::string& file) const { return content / "android" / file; }
    // The player's bundles that are whole: "configs/home=1 ui=2", each with the text of its first entry.
    std::string Bundles() const;

    const std::filesystem::path data, content;
};

// What the game in build/pack asks a resource server for first: "/android/Version.2.txt".
std::string PacksVersionFile();

std::string ReadWhole(const std::filesystem::path& file);
void WriteWhole(const std::filesystem::path& file, const std::string& text);
