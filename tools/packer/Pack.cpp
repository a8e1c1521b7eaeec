#include "Pack.h"

#include <fmt/format.h>

#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <vector>

#include "Atlas.h"
#include "Music.h"
#include "Notes.h"
#include "PictureSet.h"
#include "Sources.h"
#include "engine/data/Json.h"
#include "engine/draw/Label.h"
#include "engine/objects/TemplateCheck.h"
#include "tilegame/progression/formats/LayoutPicture.h"
#include "tilegame/progression/formats/LevelTable.h"

namespace fs = std::filesystem;

namespace packer {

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

    // From here on files change: a run that is cut off leaves no record, and the next one trusts nothing.
    void Open() { fs::remove(file_); }

    // Whether this source's files can stay; then they do.
    bool Keep(const std::string& source, const std::string& fingerprint) {
        const auto found = before_.find(source);
        if (found == before_.end() || found->second.from != fingerprint || !Exist(found->second))
            return false;
        std::lock_guard lock(mutex_);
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

// One run of the packer: what is to be done for each kind of source, and then all of it at once.
class Run {
public:
    Run(const fs::path& content, const fs::path& pack, const fs::path& components)
        : content_(content), pack_(pack), components_(ReadFile(components)), record_(pack) {}

    void Do() {
        const std::string stamp = Stamp();
        if (record_.IsCurrent(stamp)) return;
        record_.Open();
        Copy("templates", "", ".template.json");
        Copy("tables", "", ".json");
        Copy("settings", "Settings", ".json");
        for (const fs::path& source : FilesBelow(content_ / "notes", ".notes")) Render(source);
        Try([&] { LayBoards(); });
        bool isAllKnown = Try([&] { ReadStyles(); });
        for (const fs::path& source : FilesBelow(content_ / "atlases", ".json"))
            isAllKnown &= Try([&] { Draw(source); });
        if (isAllKnown) tasks_.push_back([this] { CheckAllTemplates(); });
        try {
            InParallel(tasks_.size(), [&](std::size_t i) { tasks_[i](); });
        } catch (const Refused&) {
            record_.Close("");
            throw;
        }
        record_.Close(stamp);
    }

private:
    // Tells quickly whether anything may have changed: names, sizes and times of all sources.
    std::string Stamp() const {
        std::string all = PACKER_VERSION + components_ + fs::absolute(content_).string();
        for (const fs::path& file : FilesBelow(content_))
            all += fmt::format("\n{} {} {}", file.string(), fs::file_size(file),
                               fs::last_write_time(file).time_since_epoch().count());
        return Digest(all);
    }

    // JSON goes into the pack without its comments.
    void Copy(const fs::path& from, const fs::path& to, const char* ending) {
        for (const fs::path& source : FilesBelow(content_ / from, ".json"))
            CopyFile(source, to / fs::relative(source, content_ / from).replace_extension(ending));
    }
    void CopyFile(const fs::path& source, const fs::path& target) {
        tasks_.push_back([=, this] {
            WriteFile(pack_ / target, ReadJson(source));
            record_.Add(source, "", {target});
        });
    }

    void Render(const fs::path& source) {
        const fs::path sound = "Audios" / fs::relative(source, content_ / "notes").replace_extension();
        there_.insert("sound " + sound.string());
        tasks_.push_back([=, this] {
            std::string notes = ReadFile(source);
            for (const fs::path& other : ReadNotes(source).others) notes += ReadFile(other);
            const std::string fingerprint = Digest(PACKER_VERSION + notes);
            if (record_.Keep(source, fingerprint)) return;
            const fs::path target = sound.string() + ".ogg";
            fs::create_directories((pack_ / target).parent_path());
            RenderNotes(source, pack_ / target);
            record_.Add(source, fingerprint, {target});
        });
    }

    // Boards are drawn as text, and numbered: "05-butterfly.layout" is the one that levels call 5.
    void LayBoards() {
        std::set<int> layouts;
        for (const fs::path& source : FilesBelow(content_ / "levels", ".layout")) {
            const int number = std::atoi(source.filename().c_str());
            const fs::path target = fmt::format("Configs/LevelLayout/{}.json", number);
            if (number < 1 || !layouts.insert(number).second)
                throw Refused(source, "", "its name must begin with a number of its own");
            tasks_.push_back([=, this] {
                try {
                    WriteFile(pack_ / target, Json::Write(ReadLayoutPicture(ReadFile(source))));
                } catch (const std::runtime_error& error) {
                    throw Refused(source, "", error.what());
                }
                record_.Add(source, "", {target});
            });
        }
        const fs::path levels = content_ / "tables/Configs/Home/leveldata.json";
        if (!fs::exists(levels)) return;
        Refused refused;
        for (const std::string& fault : LevelFaults(Json::Read<LevelTable>(ReadJson(levels)), layouts))
            refused.lines.merge(Refused(levels, "", fault).lines);
        if (!refused.lines.empty()) throw refused;
    }

    // False when it is refused; that is told together with everything else.
    bool Try(const std::function<void()>& read) {
        try {
            read();
            return true;
        } catch (const Refused& refused) {
            tasks_.push_back([=] { throw refused; });
            return false;
        }
    }

    void ReadStyles() {
        const fs::path source = content_ / "styles.json";
        if (!fs::exists(source)) return;
        CopyFile(source, "Styles.json");
        std::vector<JsonFault> faults;
        const auto styles = Json::Read<std::map<std::string, TextStyle>>(
            ReadJson(source), {.faults = &faults, .unknownIsFault = true});
        for (const auto& [name, style] : styles) there_.insert("style " + name);
        if (!faults.empty()) throw Refused(source, faults[0].place, faults[0].message);
    }

    void Draw(const fs::path& source) {
        const auto atlas = std::make_shared<Atlas>(content_, source);
        for (const std::string& sprite : atlas->Sprites())
            there_.insert(fmt::format("sprite {}/{}", atlas->Name(), sprite));
        tasks_.push_back([=, this] {
            const std::string fingerprint = Digest(PACKER_VERSION + atlas->Fingerprint());
            if (record_.Keep(source, fingerprint)) return;
            std::set<std::string> files;
            for (const std::string& file : atlas->Write(pack_ / "Atlases", things_))
                files.insert("Atlases/" + file);
            record_.Add(source, fingerprint, files);
        });
    }

    // Against the components of the whole game, and the sprites that there are.
    void CheckAllTemplates() const {
        const fs::path folder = content_ / "templates";
        std::vector<std::string> paths;
        for (const fs::path& source : FilesBelow(folder, ".json"))
            paths.push_back(fs::relative(source, folder).replace_extension());
        const auto source = [&](const std::string& path) -> std::optional<std::string> {
            const fs::path file = folder / (path + ".json");
            return fs::exists(file) ? std::optional(ReadJson(file)) : std::nullopt;
        };
        const auto isThere = [&](std::string_view kind, const std::string& name) {
            return there_.contains(fmt::format("{} {}", kind, name));
        };
        Refused refused;
        for (const TemplateFault& fault : CheckTemplates(paths, source, components_, isThere))
            refused.lines.merge(Refused(folder / (fault.path + ".json"), fault.node, fault.message).lines);
        if (!refused.lines.empty()) throw refused;
    }

    const fs::path content_, pack_;
    const std::string components_;
    Record record_;
    PictureSet things_;
    std::set<std::string> there_;  // What templates may name: "sprite UICommonAtlas/ui_panel", "sound ...".
    std::vector<std::function<void()>> tasks_;
};

}  // namespace

void Pack(const fs::path& content, const fs::path& pack, const fs::path& components) {
    if (!fs::is_directory(content)) throw Refused(content, "", "there is no such folder");
    Run(content, pack, components).Do();
}

}  // namespace packer
