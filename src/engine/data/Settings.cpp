#include "engine/data/Settings.h"

#include <fmt/format.h>

#include <fstream>
#include <iterator>
#include <optional>
#include <string>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"

namespace Settings {

namespace {

struct Anything {
    FIELDS(Anything)
};

std::string fileName;
std::optional<std::string> overlay;

void LayOver(void* record, const ValueType& type) {
    try {
        if (overlay) Json::Read(*overlay, record, type);
    } catch (const JsonError& error) {
        throw UsageError(fmt::format("{}: {}", fileName, error.what()));
    }
}

}  // namespace

void SetFile(const std::filesystem::path& file) {
    fileName = file.string();
    std::ifstream stream(file, std::ios::binary);
    if (!stream || std::filesystem::is_directory(file))
        throw UsageError(fmt::format("{}: can't be read", fileName));
    overlay.emplace(std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>());
    Anything anything;
    LayOver(&anything, TypeOf<Anything>());
}

void Read(std::string_view path, void* record, const ValueType& type) {
    const auto packed = Resources::Read(path, ResourceKind::Settings);
    if (!packed) Log::Error(fmt::format("{}: the settings are missing", path));
    try {
        if (packed) Json::Read(*packed, record, type);
    } catch (const JsonError& error) {
        Log::Error(fmt::format("{}: {}", path, error.what()));
    }
    LayOver(record, type);
}

}  // namespace Settings
