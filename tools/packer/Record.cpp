#include "Record.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Sources.h"

namespace fs = std::filesystem;

namespace packer {

Record::Record(fs::path folder) : folder_(std::move(folder)), file_(folder_ / ".packed") {
    if (!fs::exists(file_)) return;
    const auto record = nlohmann::json::parse(ReadFile(file_), nullptr, false);
    if (record.is_discarded()) return;
    stamp_ = record["stamp"];
    for (const auto& [source, made] : record["made"].items()) before_[source] = {made["from"], made["files"]};
}

bool Record::IsCurrent(const std::string& stamp) const {
    return stamp == stamp_ &&
           std::ranges::all_of(before_, [&](const auto& made) { return Exist(made.second); });
}

void Record::Open() { fs::remove(file_); }

bool Record::Keep(const std::string& source, const std::string& fingerprint) {
    const auto found = before_.find(source);
    if (found == before_.end() || found->second.from != fingerprint || !Exist(found->second)) return false;
    std::lock_guard lock(mutex_);
    now_[source] = found->second;
    return true;
}

void Record::Add(const std::string& source, const std::string& fingerprint, std::set<std::string> files) {
    std::lock_guard lock(mutex_);
    now_[source] = {fingerprint, std::move(files)};
}

void Record::Close(const std::string& stamp) {
    nlohmann::json record = {{"stamp", stamp}, {"made", nlohmann::json::object()}};
    for (const auto& [source, made] : now_)
        record["made"][source] = {{"from", made.from}, {"files", made.files}};
    const auto files = Files();
    for (const auto& [source, made] : before_)
        for (const std::string& file : made.files)
            if (!files.contains(file)) fs::remove(folder_ / file);
    WriteFile(file_, record.dump(1));
}

std::multimap<std::string, std::string> Record::Files() const {
    std::multimap<std::string, std::string> files;
    for (const auto& [source, made] : now_)
        for (const std::string& file : made.files) files.emplace(file, source);
    return files;
}

bool Record::Exist(const Made& made) const {
    return std::ranges::all_of(made.files,
                               [&](const std::string& file) { return fs::exists(folder_ / file); });
}

}  // namespace packer
