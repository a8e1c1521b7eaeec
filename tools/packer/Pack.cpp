#include "Pack.h"

#include <fmt/format.h>

#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <vector>

#include "Atlas.h"
#include "Music.h"
#include "PictureSet.h"
#include "Sources.h"

namespace fs = std::filesystem;

namespace {

// All files below a folder with this ending, in the same order on every machine.
std::vector<fs::path> FilesBelow(const fs::path& folder, std::string_view ending = {}) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && (ending.empty() || entry.path().extension() == ending))
            files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

// What the packer remembers of its last run, in a file beside the pack's own.
class Record {
public:
    explicit Record(const fs::path& pack) : pack_(pack), file_(pack / ".packed") {
        if (!fs::exists(file_)) return;
        const auto record = nlohmann::json::parse(ReadFile(file_), nullptr, false);
        if (record.is_discarded()) return;
        stamp_ = record["stamp"];
        for (const auto& [source, made] : record["made"].items())
            before_[source] = {made["from"], made["files"]};
    }

    // Whether everything is as the last complete run left it.
    bool IsCurrent(const std::string& stamp) const {
        if (stamp != stamp_) return false;
        for (const auto& [source, made] : before_)
            if (!Exist(made)) return false;
        return true;
    }

    // Whether this source's files can stay; then they do.
    bool Keep(const std::string& source, const std::string& fingerprint) {
        const auto found = before_.find(source);
        if (found == before_.end() || found->second.from != fingerprint || !Exist(found->second))
            return false;
        now_[source] = found->second;
        return true;
    }

    void Add(const std::string& source, const std::string& fingerprint, std::set<std::string> files) {
        std::lock_guard lock(mutex_);
        now_[source] = {fingerprint, std::move(files)};
    }

    // Writes the record and removes the files that no source gives any more. Without a stamp the next run
    // looks at everything again.
    void Close(const std::string& stamp) {
        nlohmann::json record = {{"stamp", stamp}, {"made", nlohmann::json::object()}};
        std::set<std::string> files;
        for (const auto& [source, made] : now_) {
            record["made"][source] = {{"from", made.from}, {"files", made.files}};
            files.insert(made.files.begin(), made.files.end());
        }
        for (const auto& [source, made] : before_)
            for (const std::string& file : made.files)
                if (!files.contains(file)) fs::remove(pack_ / file);
        WriteFile(file_, record.dump(1));
    }

private:
    struct Made {
        std::string from;
        std::set<std::string> files;
    };

    bool Exist(const Made& made) const {
        return std::all_of(made.files.begin(), made.files.end(),
                           [&](const std::string& file) { return fs::exists(pack_ / file); });
    }

    fs::path pack_, file_;
    std::string stamp_;
    std::map<std::string, Made> before_, now_;
    std::mutex mutex_;
};

// Tells quickly whether anything may have changed: names, sizes and times of all sources.
std::string Stamp(const fs::path& content) {
    std::string all = PACKER_VERSION + fs::absolute(content).string();
    for (const fs::path& file : FilesBelow(content))
        all += fmt::format("\n{} {} {}", file.string(), fs::file_size(file),
                           fs::last_write_time(file).time_since_epoch().count());
    return Digest(all);
}

// Copies JSON sources without their comments.
struct Copies {
    const char* folder;
    const char* target;
    const char* ending;
};
constexpr Copies copies[] = {
    {"templates", "", ".template.json"}, {"tables", "", ".json"}, {"settings", "Settings", ".json"}};

}  // namespace

void Pack(const fs::path& content, const fs::path& pack) {
    if (!fs::is_directory(content)) throw Refused(content, "", "there is no such folder");
    Record record(pack);
    const std::string stamp = Stamp(content);
    if (record.IsCurrent(stamp)) return;

    PictureSet things;
    std::vector<std::function<void()>> tasks;
    const auto copy = [&](const fs::path& source, const fs::path& target) {
        tasks.push_back([&, source, target] {
            WriteFile(pack / target, ReadJson(source));
            record.Add(fs::relative(source, content), "", {target});
        });
    };
    for (const auto& [folder, target, ending] : copies)
        for (const fs::path& source : FilesBelow(content / folder, ".json"))
            copy(source, fs::path(target) / fs::relative(source, content / folder).replace_extension(ending));
    if (fs::exists(content / "styles.json")) copy(content / "styles.json", "Styles.json");

    for (const fs::path& source : FilesBelow(content / "atlases", ".json")) {
        tasks.push_back([&, source] {
            const Atlas atlas(content, source);
            const std::string name = fs::relative(source, content);
            const std::string fingerprint = Digest(PACKER_VERSION + atlas.Fingerprint());
            if (record.Keep(name, fingerprint)) return;
            std::set<std::string> files;
            for (const std::string& file : atlas.Write(pack / "Atlases", things))
                files.insert("Atlases/" + file);
            record.Add(name, fingerprint, files);
        });
    }

    for (const fs::path& source : FilesBelow(content / "notes", ".notes")) {
        tasks.push_back([&, source] {
            const fs::path target =
                "Audios" / fs::relative(source, content / "notes").replace_extension(".ogg");
            const std::string name = fs::relative(source, content);
            const std::string fingerprint = Digest(PACKER_VERSION + ReadFile(source));
            if (record.Keep(name, fingerprint)) return;
            fs::create_directories((pack / target).parent_path());
            RenderNotes(source, pack / target);
            record.Add(name, fingerprint, {target});
        });
    }

    try {
        InParallel(tasks.size(), [&](std::size_t i) { tasks[i](); });
    } catch (const Refused&) {
        record.Close("");
        throw;
    }
    record.Close(stamp);
}
