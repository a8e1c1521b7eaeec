#include "engine/data/Resources.h"

#include <fstream>
#include <mutex>

#include "engine/system/Log.h"

namespace Resources {

namespace {

std::mutex mutex;  // Pictures and sounds are read by other threads.
std::filesystem::path folder;
Source source;

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(file, error)) return {};
    const auto size = std::filesystem::file_size(file, error);
    std::ifstream stream(file, std::ios::binary);
    if (error || !stream) return {};
    std::string bytes(size, '\0');
    stream.read(bytes.data(), std::streamsize(size));
    if (stream.gcount() != std::streamsize(size)) return {};
    return bytes;
}

// Refuses what would leave the folder, and says so.
bool IsAllowed(std::string_view path) {
    if (IsSafePath(path)) return true;
    Log::Error("resource \"" + std::string(path) + "\": the path leaves its folder");
    return false;
}

}  // namespace

void SetFolder(std::filesystem::path newFolder) {
    std::lock_guard lock(mutex);
    folder = std::move(newFolder);
}

void SetSource(Source newSource) {
    std::lock_guard lock(mutex);
    source = std::move(newSource);
}

std::optional<std::string> Read(std::string_view path, ResourceKind kind) {
    if (!IsAllowed(path)) return {};
    const std::string name(path);
    std::unique_lock lock(mutex);
    const Source first = source;
    const std::filesystem::path file = folder / FileName(name, kind);
    lock.unlock();
    if (first)
        if (auto bytes = first(name, kind)) return bytes;
    return ReadFile(file);
}

bool Exists(std::string_view path, ResourceKind kind) {
    if (!IsAllowed(path)) return false;
    const std::string name(path);
    std::unique_lock lock(mutex);
    const Source first = source;
    const std::filesystem::path file = folder / FileName(name, kind);
    lock.unlock();
    std::error_code error;
    return std::filesystem::is_regular_file(file, error) || (first && first(name, kind));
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
        default:
            return name + ".json";
    }
}

bool IsSafePath(std::string_view path) {
    if (path.find('\\') != path.npos || path.find('\0') != path.npos) return false;
    while (true) {
        const std::string_view part = path.substr(0, path.find('/'));
        if (part.empty() || part == "." || part == "..") return false;
        if (part.size() == path.size()) return true;
        path.remove_prefix(part.size() + 1);
    }
}

}  // namespace Resources
