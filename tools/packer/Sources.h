#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"

namespace packer {

// Everything that the packer found wrong, one line each, so that one run tells its user all of it.
class Refused : public std::exception {
public:
    Refused() = default;
    explicit Refused(std::string line) : lines{std::move(line)} {}
    // Something wrong at a place inside a file: "atlases/UICommonAtlas.json: ui_panel: no such drawing".
    Refused(const std::filesystem::path& file, std::string_view place, std::string_view what);
    const char* what() const noexcept override { return lines.empty() ? "" : lines.begin()->c_str(); }

    // For whoever looks at everything first: adds what is wrong at a place, or what a task refuses there,
    void Add(const std::filesystem::path& file, std::string_view place, std::string_view what);
    void Gather(const std::filesystem::path& file, std::string_view place, const std::function<void()>& task);
    // and throws all of it together.
    void ThrowIfAny() const;

    std::set<std::string> lines;
};
// For whoever doesn't know where his text stands, and leaves that to the caller.
inline void Require(bool holds, const std::string& otherwise) {
    if (!holds) throw std::invalid_argument(otherwise);
}

// Runs the tasks on all cores. What several of them refuse is thrown together, after all have ended.
void InParallel(std::size_t count, const std::function<void(std::size_t)>& task);

// All files below a folder with this ending, in the same order on every machine.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder,
                                              std::string_view ending = {});
// The whole file; refused when it can't be read.
std::string ReadFile(const std::filesystem::path& file);
// Replaces the file whole, and only when it changes.
void WriteFile(const std::filesystem::path& file, std::string_view text);
// The file's JSON without comments and blanks; numbers and order stay as they were written. Refused, with its
// place, when it is no JSON.
std::string ReadJson(const std::filesystem::path& file);
// What it says, as a record. Refused are names that nobody knows, and values that don't fit.
template <class Record>
Record ReadRecord(const std::filesystem::path& file) {
    std::vector<JsonFault> faults;
    Record record = Json::Read<Record>(ReadJson(file), {.faults = &faults, .unknownIsFault = true});
    Refused refused;
    for (const JsonFault& fault : faults) refused.Add(file, fault.place, fault.message);
    refused.ThrowIfAny();
    return record;
}

// A fingerprint of some bytes, in letters.
std::string Digest(std::string_view bytes);

}  // namespace packer
