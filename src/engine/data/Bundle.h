#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Resources.h"

// Resources that belong together, in one file: the player's copy of the game gets, replaces and repairs them
// as a whole. It is a zip archive with the ending ".ab".
//
// An open bundle has its entries in memory and its file closed again, so the file may be replaced at any
// time. Whoever lets go of the last pointer unloads it; what was read from it stays.
class Bundle {
public:
    // None when the file is missing, is no bundle, has a damaged entry, or would take more memory than any
    // of the game's: an open bundle is whole.
    static std::shared_ptr<const Bundle> Open(const std::filesystem::path& file);

    // A resource by its name without folders, whatever its case; none when the bundle lacks it.
    std::optional<std::string> Read(std::string_view name, ResourceKind kind) const;
    bool Has(std::string_view name, ResourceKind kind) const;

    // The key of bundles that are enciphered, for all that are opened or written from now on.
    static void SetSecret(std::string secret);

    // What a bundle is made of: the names of its files, as Resources::FileName gives them, and their bytes.
    using Entries = std::map<std::string, std::string>;
    // All that it holds; the names are in small letters here.
    const Entries& Files() const { return entries_; }
    // The bytes of a bundle file. The same entries give the same bytes, unless they are enciphered. Throws
    // std::runtime_error when two names differ only in their case.
    static std::string Pack(const Entries& entries);

private:
    Entries entries_;
};

// A bundle that is being opened on another thread. Ask it once a frame, from the next one on.
class BundleRequest {
public:
    explicit BundleRequest(std::filesystem::path file);

    // Where frames don't follow the clock (headless runs and tests) this waits, so that the same frame always
    // finds the same bundles.
    bool IsDone() const;
    // The bundle, or none as with Open. Waits for it when it isn't done.
    std::shared_ptr<const Bundle> Result() const { return bundle_.get(); }

private:
    std::shared_future<std::shared_ptr<const Bundle>> bundle_;
};
