/*
 * Turns a resource path into bytes by asking three places in turn: the source, the bundle found
 * for the path, and the plain files. Read and Exists first refuse a path that IsSafePath rejects,
 * so the lookups behind them get checked names. The setters change shared state without a lock, so
 * they belong on the thread that reads.
 */
#include "engine/data/Resources.h"

#include <map>
#include <vector>

#include "engine/data/Bundle.h"
#include "engine/data/FileReader.h"
#include "engine/data/PlainFiles.h"
#include "engine/system/Log.h"

namespace Resources {

namespace {

std::filesystem::path folder, folderBefore;
BundleFinder findBundle;
std::map<ResourceKind, std::vector<std::string>> endings;

// It may have been named before this file's own values were made.
Source& OwnSource() {
    static Source source;
    return source;
}

// Where the resource lies as a plain file; empty when there is none.
std::filesystem::path FindFile(const std::string& path, ResourceKind kind) {
    std::vector<std::string> names = {FileName(path, kind)};
    for (const std::string& ending : endings[kind]) names.push_back(path + ending);
    // With an error code, a place that can't be looked at counts as having no file, instead of
    // throwing.
    std::error_code error;
    // Every name is tried in folderBefore first, so a file with an added ending there wins over
    // the usual name in folder.
    for (const auto& in : {folderBefore, folder})
        for (const std::string& name : names)
            if (!in.empty() && std::filesystem::is_regular_file(in / name, error)) return in / name;
    return {};
}

// Refuses what would leave the folder, and says so.
bool IsAllowed(std::string_view path) {
    if (IsSafePath(path)) return true;
    Log::Error("resource \"" + std::string(path) + "\": the path leaves its folder");
    return false;
}

// What answers before the plain files do.
std::shared_ptr<const Bundle> FindBundle(const std::string& path) {
    return findBundle ? findBundle(path) : nullptr;
}

// Bundles are asked by the last part alone: "Configs/Home/globaldata" gives "globaldata". Without
// a slash, npos + 1 is 0 and the whole name stays.
std::string_view NameInBundle(std::string_view path) { return path.substr(path.rfind('/') + 1); }

}  // namespace

void SetFolder(std::filesystem::path newFolder) { folder = std::move(newFolder); }

void SetFolderBefore(std::filesystem::path newFolder) { folderBefore = std::move(newFolder); }

void AddEndings(ResourceKind kind, std::vector<std::string> more) {
    // The first list that isn't empty stays; a repeated call for the same kind changes nothing.
    if (endings[kind].empty()) endings[kind] = std::move(more);
}

void SetSource(Source source) { OwnSource() = std::move(source); }

void SetBundles(BundleFinder find) { findBundle = std::move(find); }

std::optional<std::string> Read(std::string_view path, ResourceKind kind) {
    if (!IsAllowed(path)) return {};
    const std::string name(path);
    // An empty text is an answer too; only none passes the question on.
    if (const Source& source = OwnSource())
        if (auto bytes = source(name, kind)) return bytes;
    if (const auto bundle = FindBundle(name))
        if (auto bytes = bundle->Read(NameInBundle(path), kind)) return bytes;
    return FileReader::Read(FindFile(name, kind));
}

bool Exists(std::string_view path, ResourceKind kind) {
    if (!IsAllowed(path)) return false;
    const std::string name(path);
    // Plain files come first here, because the source can answer only by delivering the bytes. The
    // order doesn't alter the result.
    if (!FindFile(name, kind).empty()) return true;
    if (const Source& source = OwnSource(); source && source(name, kind)) return true;
    const auto bundle = FindBundle(name);
    return bundle && bundle->Has(NameInBundle(path), kind);
}

std::string FileName(std::string_view path, ResourceKind kind) {
    const std::string name(path);
    switch (kind) {
        case ResourceKind::Template:
            return name + ".template.json";
        case ResourceKind::Atlas:
            return name + ".atlas.json";
        case ResourceKind::Picture:
            return name;
        case ResourceKind::Sound:
            return name + ".ogg";
        case ResourceKind::Text:
            return name + ".txt";
        // Tables, styles and settings: "Settings/AppInfo" becomes "Settings/AppInfo.json".
        default:
            return name + ".json";
    }
}

// Takes the path apart at its slashes. The test for an empty part refuses "/a", "a//b", "a/" and
// the empty path alike; in "a/../b" the second round meets the "..".
bool IsSafePath(std::string_view path) {
    // Windows takes a backslash as a separator, and a zero byte would end the name early in C
    // functions.
    if (path.find('\\') != path.npos || path.find('\0') != path.npos) return false;
    while (true) {
        const std::string_view part = path.substr(0, path.find('/'));
        if (part.empty() || part == "." || part == "..") return false;
        if (part.size() == path.size()) return true;
        path.remove_prefix(part.size() + 1);
    }
}

}  // namespace Resources
