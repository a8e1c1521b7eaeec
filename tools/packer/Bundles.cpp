/*
 * Gathers asset files by folder, and makes one bundle of each folder that belongs to a group. The
 * constructor sorts the folders by the patterns of the table and works out which bundles need
 * which, so a wrong table is refused before anything is written. WriteBundles then packs them and
 * fills in each folder's info. WriteBuiltIn and Publish put that info into the version file, and
 * Publish also reads the packed files, so both have to come after WriteBundles.
 */
#include "Bundles.h"

#include <fmt/format.h>
#include <zlib.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "Sources.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/AssetUtils.h"
#include "assets/formats/AtlasConfigController.h"
#include "assets/formats/BundleKey.h"
#include "engine/data/Bundle.h"
#include "engine/data/Json.h"

namespace fs = std::filesystem;

namespace packer {

namespace {

// How many levels of dependencies follow a bundle when the game loads it.
constexpr std::size_t deepestNeed = 6;
constexpr std::string_view templateEnding = ".template.json", atlasEnding = ".atlas.json";

// The first part of a path, which is taken off.
std::string_view TakePart(std::string_view& path) {
    const std::string_view part = path.substr(0, path.find('/'));
    // "a/b/c" gives "a" and leaves "b/c". The last part has no slash behind it, and the limit
    // keeps the removal within the text.
    path.remove_prefix(std::min(part.size() + 1, path.size()));
    return part;
}

// All templates that this one uses, as its nodes name them.
void FindUses(const nlohmann::json& node, std::set<std::string>& uses) {
    if (node.is_object() && node.contains("use") && node["use"].is_string()) uses.insert(node["use"]);
    // Goes into lists and members alike, so a use counts however deep it lies.
    if (node.is_structured())
        for (const auto& part : node) FindUses(part, uses);
}

}  // namespace

bool BundleTable::Matches(std::string_view folder, std::string_view pattern) {
    while (!pattern.empty()) {
        const std::string_view wanted = TakePart(pattern);
        if (wanted == "**") return true;
        if (folder.empty()) return false;
        const std::string_view name = TakePart(folder);
        // A star stands for the rest of one part: "Room/Ho*" fits "Room/Home" but not
        // "Room/Home/Hd", where a part of the folder is left over at the end.
        const bool isBeginning = wanted.ends_with('*');
        if (isBeginning ? !name.starts_with(wanted.substr(0, wanted.size() - 1)) : name != wanted)
            return false;
    }
    return folder.empty();
}

Bundles::Bundles(const fs::path& table, fs::path assets,
                 const std::multimap<std::string, std::string>& sources)
    : tableFile_(table), assets_(std::move(assets)), table_(ReadRecord<BundleTable>(table)) {
    Refused refused;
    std::map<std::string, std::string> entries;
    for (const auto& [file, source] : sources) {
        // Two files whose paths are the same once normalized would be one entry to the game, so
        // the second is refused, with the source of the first named.
        const auto [entry, isNew] = entries.emplace(BundleKey::NormalizePath(file), source);
        if (!isNew) refused.Add(source, "", "gives the same entry as " + entry->second);
        const std::string path = fs::path(file).parent_path();
        Folder& folder = folders_[BundleKey::OfFolder(path)];
        folder.files.push_back(file);
        if (folder.path == path) continue;
        // Set before sorting, which compares this path with the patterns. Further files of the
        // folder just join its list.
        folder.path = path;
        refused.Gather(source, "", [&] { Sort(folder); });
    }
    // Needs depend on the groups, so they are looked for only when all folders have been sorted
    // without a fault.
    refused.ThrowIfAny();
    FindNeeds();
}

// Finds out what becomes of a folder.
void Bundles::Sort(Folder& folder) const {
    const auto fits = [&](const std::string& pattern) { return BundleTable::Matches(folder.path, pattern); };
    folder.isBuiltIn = std::ranges::any_of(table_.builtIn, fits);
    folder.isLater = std::ranges::any_of(table_.later, fits);
    std::vector<std::string> groups;
    for (const auto& [name, group] : table_.groups)
        if (std::ranges::any_of(group.folders, fits)) groups.push_back(name);
    // A folder without a group is allowed when it is built in: its files are then copied singly
    // and no bundle is made. It may also be both built in and in a group.
    if (groups.empty() && !folder.isBuiltIn)
        throw Refused(tableFile_, folder.path, "this folder of assets fits no group");
    if (groups.size() > 1)
        throw Refused(tableFile_, folder.path,
                      fmt::format("this folder of assets fits both {} and {}", groups[0], groups[1]));
    if (groups.empty()) return;
    folder.group = groups[0];
    // Updates tell the two forms of an atlas apart by these letters.
    const std::string key = BundleKey::OfFolder(folder.path);
    // "Wisdom/Hd" would be refused, for example, as its key holds "sd" before the form.
    if (key.ends_with("/hd.ab") && key.find("sd") != key.npos)
        throw Refused(tableFile_, folder.path, "no part of an atlas's path may contain \"sd\"");
}

// A template needs the bundles of all parts that it uses. Atlases are looked up when they are shown: as a
// need, one of their two forms would always be loaded in vain.
void Bundles::FindNeeds() {
    for (auto& [key, folder] : folders_) {
        if (folder.group.empty()) continue;
        for (const std::string& file : folder.files) {
            if (!file.ends_with(templateEnding)) continue;
            std::set<std::string> uses;
            FindUses(nlohmann::json::parse(ReadFile(assets_ / file)), uses);
            for (const std::string& used : uses) {
                const auto needed = folders_.find(BundleKey::OfAsset(used));
                // No need arises from a folder that isn't known, from the bundle itself, or from a
                // folder that gets no bundle.
                if (needed == folders_.end() || needed->first == key || needed->second.group.empty())
                    continue;
                // The template's file is kept with the need, so that CheckDepth can name it when
                // something is wrong.
                folder.needs.emplace(needed->first, file);
            }
        }
    }
    std::map<std::string, std::size_t> depths;
    for (const auto& [key, folder] : folders_) CheckDepth(key, {}, depths);
}

// How many levels of bundles this one needs. `way` holds those that need it.
std::size_t Bundles::CheckDepth(const std::string& key, std::vector<std::string> way,
                                std::map<std::string, std::size_t>& depths) const {
    // A depth is noted only after everything below has been checked, so a known bundle can't be
    // part of a ring.
    if (const auto known = depths.find(key); known != depths.end()) return known->second;
    // `way` is a copy for each call, so it holds only the bundles above this one. Two bundles that
    // need the same third one are therefore no ring.
    way.push_back(key);
    std::size_t depth = 0;
    for (const auto& [needed, file] : folders_.at(key).needs) {
        if (const auto ring = std::ranges::find(way, needed); ring != way.end())
            throw Refused(file, "",
                          fmt::format("bundles need each other in a ring: {} needs {}",
                                      fmt::join(ring, way.end(), " needs "), needed));
        // A bundle without needs has depth 0, and each level above adds 1. A chain of seven
        // bundles has depth 6 and passes; an eighth makes it 7 and is refused.
        depth = std::max(depth, 1 + CheckDepth(needed, way, depths));
        if (depth > deepestNeed)
            throw Refused(file, "",
                          fmt::format("its parts need bundles more than {} levels deep", deepestNeed));
    }
    return depths[key] = depth;
}

// ---- Writing ----

std::string Bundles::Fingerprint(const Folder& folder) const {
    // Goes by name, size and time of the files, so nothing has to be read to see that a bundle is
    // unchanged. The engine version and the secret count too, so a change of either packs
    // everything anew.
    std::string all = table_.engineVersion + table_.secret;
    for (const std::string& file : folder.files)
        all += fmt::format("\n{} {} {}", file, fs::file_size(assets_ / file),
                           fs::last_write_time(assets_ / file).time_since_epoch().count());
    return Digest(all);
}

std::string Bundles::Pack(const Folder& folder) const {
    Bundle::Entries entries;
    for (const std::string& asset : folder.files)
        entries[fs::path(asset).filename()] = ReadFile(assets_ / asset);
    return Bundle::Pack(entries);
}

void Bundles::WriteBundles(const fs::path& pack, Record& record) {
    // Has to come before the first Pack. Publish packs some bundles again and doesn't set the
    // secret itself.
    Bundle::SetSecret(table_.secret);
    // Pointers to the entries, so that the threads can take them by index and write into the
    // folders themselves.
    std::vector<std::pair<const std::string, Folder>*> bundles;
    for (auto& entry : folders_)
        if (!entry.second.group.empty()) bundles.push_back(&entry);
    InParallel(bundles.size(), [&](std::size_t i) {
        auto& [key, folder] = *bundles[i];
        const std::string file = "android/" + key, fingerprint = Fingerprint(folder);
        // Packs only what the record doesn't know with this fingerprint. Later bundles are not
        // written to the pack: they are packed in memory, just for their checksums.
        if (!folder.isLater && !record.Keep(file, fingerprint)) {
            WriteFile(pack / file, Pack(folder));
            record.Add(file, fingerprint, {file});
        }
        const std::string bytes = folder.isLater ? Pack(folder) : ReadFile(pack / file);
        AssetBundleInfo& info = folder.info;
        info.AssetBundleName = key;
        // Names are appended to the info, so this is to run once for each object: a second run
        // would list the needs twice.
        for (const auto& [needed, template_] : folder.needs) info.DependenciesBundleNames.push_back(needed);
        // Taken from the very bytes that are delivered, whether they were packed just now or kept
        // from before.
        info.HashString = info.Md5 = AssetUtils::CreateMD5(bytes);
        info.Crc = std::uint32_t(crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size())));
    });
}

void Bundles::WriteBuiltIn(const fs::path& pack, Record& record) const {
    const auto write = [&](const std::string& file, const std::string& text) {
        WriteFile(pack / file, text);
        // The empty fingerprint just notes the file. Built-in files are written each time, without
        // asking the record.
        record.Add(file, "", {file});
    };
    for (const auto& [key, folder] : folders_)
        if (folder.isBuiltIn)
            for (const std::string& file : folder.files) write(file, ReadFile(assets_ / file));
    write(std::string(AssetConfigController::AssetConfigPath) + ".json", MakeAssetConfig());
    write(std::string(AtlasConfigController::AssetConfigPath) + ".json", MakeAtlasConfig());
    write("versionfile/Version.json", MakeVersionFile());
}

void Bundles::Publish(const fs::path& pack, const fs::path& server) const {
    const fs::path root = server / "android", folder = root / table_.version;
    // All bytes are gathered and compared before the first is written, so a clash leaves the
    // server as it was. Publishing the same content again passes.
    std::map<fs::path, std::string> files;
    for (const auto& [key, bundle] : folders_)
        if (!bundle.group.empty())
            files[folder / key] = bundle.isLater ? Pack(bundle) : ReadFile(pack / "android" / key);
    for (const auto& [file, bytes] : files)
        if (fs::exists(file) && ReadFile(file) != bytes)
            throw Refused(tableFile_, "version",
                          fmt::format("{} is published already, with another {}. Give the new content a "
                                      "version of its own",
                                      table_.version, fs::relative(file, folder).string()));
    for (const auto& [file, bytes] : files) WriteFile(file, bytes);
    // Comes last, so that it doesn't name bundles that are still to be written.
    WriteFile(root / fmt::format("Version.{}.txt", table_.versionCode), MakeVersionFile());
}

std::string Bundles::MakeVersionFile() const {
    VersionInfo version{.Version = table_.version, .EngineVersion = table_.engineVersion};
    // Groups are entered first, so that one without any folder is in the file as well.
    for (const auto& [name, group] : table_.groups)
        version.ResGroups[name] = {{}, table_.version, group.updateWholeGroup};
    for (const auto& [key, folder] : folders_)
        if (!folder.group.empty()) version.ResGroups[folder.group].AssetBundles[key] = folder.info;
    // Made from the text as it is before the number is set, so everything else has to be filled in
    // by now.
    version.UniqueID = AssetUtils::CreateMD5(version.Text());
    return version.Text();
}

std::string Bundles::MakeAssetConfig() const {
    AssetConfigController config{.RootVersion = table_.version,
                                 .VersionCode = table_.versionCode,
                                 .EnhancedEncryptionSecret = table_.secret};
    for (const auto& [name, group] : table_.groups) {
        BundleGroup& paths = config.Groups.emplace_back();
        paths.GroupName = name;
        paths.Version = table_.version;
        // The group has just been added, so its index is one less than the count.
        paths.GroupIndex = int(config.Groups.size()) - 1;
        paths.UpdateWholeAB = group.updateWholeGroup;
        for (const auto& [key, folder] : folders_)
            if (folder.group == name)
                paths.Paths.push_back({.Path = folder.path, .InInitialPacket = !folder.isLater});
    }
    return Json::Write(config);
}

// Every atlas has its two forms in the folders "Hd" and "Sd" beside each other, except those of events.
std::string Bundles::MakeAtlasConfig() const {
    AtlasConfigController config;
    for (const auto& [key, folder] : folders_) {
        // An atlas of an event has one form, so both paths are the same:
        // "Activity/x/ui.atlas.json" gives the name "ui" and twice "Activity/x/ui".
        if (folder.path.starts_with("Activity/"))
            for (const std::string& file : folder.files)
                if (const std::size_t end = file.rfind(atlasEnding); end != file.npos)
                    config.AtlasPathNodeList.push_back(
                        {fs::path(file.substr(0, end)).filename(), file.substr(0, end), file.substr(0, end)});
        // Only the "Hd" folder makes an entry, or each atlas would be listed twice. "Rooms/Ui/Hd"
        // gives the name "Ui" with "Rooms/Ui/Hd/Ui" and "Rooms/Ui/Sd/Ui".
        if (folder.group.empty() || !folder.path.ends_with("/Hd")) continue;
        const std::string both = folder.path.substr(0, folder.path.size() - 2);
        const std::string name = fs::path(folder.path).parent_path().filename();
        config.AtlasPathNodeList.push_back({name, both + "Hd/" + name, both + "Sd/" + name});
    }
    return Json::Write(config);
}

}  // namespace packer
