/*
 * Compares what a folder holds with what the last run noted there. The constructor loads that run
 * into before_, Keep and Add fill now_, and Close removes the leftovers and writes the new record.
 * Open has to come before the first change and Close after the last Keep or Add.
 */
#include "Record.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Sources.h"

namespace fs = std::filesystem;

namespace packer {

Record::Record(fs::path folder) : folder_(std::move(folder)), file_(folder_ / ".packed") {
    try {
        if (fs::exists(file_)) Read();
    } catch (const nlohmann::json::exception&) {  // The record is damaged, or an older packer's.
        before_.clear();
    }
}

void Record::Read() {
    const auto record = nlohmann::json::parse(ReadFile(file_));
    for (const auto& [source, made] : record.at("made").items())
        before_[source] = {made.at("from"), made.at("files")};
    // Read last, so that a record that fails earlier leaves the stamp empty.
    stamp_ = record.at("stamp");
}

bool Record::IsCurrent(const std::string& stamp) const {
    return stamp == stamp_ &&
           std::ranges::all_of(before_, [&](const auto& made) { return AreWhole(made.second); });
}

void Record::Open() { fs::remove(file_); }

bool Record::Keep(const std::string& source, const std::string& fingerprint) {
    const auto found = before_.find(source);
    // Only the constructor changes before_, so it is read without the lock; the mutex guards now_.
    if (found == before_.end() || found->second.from != fingerprint || !AreWhole(found->second)) return false;
    std::lock_guard lock(mutex_);
    now_[source] = found->second;
    return true;
}

void Record::Add(const std::string& source, const std::string& fingerprint,
                 const std::set<std::string>& files) {
    Made made{fingerprint, {}};
    for (const std::string& file : files) made.files[file] = fs::file_size(folder_ / file);
    std::lock_guard lock(mutex_);
    now_[source] = std::move(made);
}

void Record::Close(const std::string& stamp) {
    nlohmann::json record = {{"stamp", stamp}, {"made", nlohmann::json::object()}};
    for (const auto& [source, made] : now_)
        record["made"][source] = {{"from", made.from}, {"files", made.files}};
    // Compared by file name and not by source, so a file that has moved to another source stays.
    const auto files = Files();
    for (const auto& [source, made] : before_)
        for (const auto& [file, size] : made.files)
            if (!files.contains(file)) fs::remove(folder_ / file);
    WriteFile(file_, record.dump(1));
}

std::multimap<std::string, std::string> Record::Files() const {
    std::multimap<std::string, std::string> files;
    for (const auto& [source, made] : now_)
        for (const auto& [file, size] : made.files) files.emplace(file, source);
    return files;
}

bool Record::AreWhole(const Made& made) const {
    return std::ranges::all_of(made.files, [&](const auto& file) {
        std::error_code missing;
        // With an error code a missing file is reported here and doesn't throw; it counts as not
        // whole.
        return fs::file_size(folder_ / file.first, missing) == file.second && !missing;
    });
}

}  // namespace packer
