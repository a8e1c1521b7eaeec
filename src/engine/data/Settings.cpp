/*
 * Fills records from a packed resource and then from the overlay files, which SetFiles reads once
 * and keeps as text. Each Read lays those texts over its record again, in the order given, so a
 * later file wins. Records register their types at the program's start, and from these SetFiles
 * knows which names to accept without a warning. It has to run before the reads that its files
 * should affect.
 */
#include "engine/data/Settings.h"

#include <fmt/format.h>

#include <fstream>
#include <iterator>
#include <string>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"

namespace Settings {

namespace {

// A record without members: reading a text into it tests the JSON without storing a value, and
// with unknownIsFault lists the names in it.
struct Anything {
    FIELDS(Anything)
};

struct Overlay {
    std::string fileName, text;

    void Lay(void* record, const ValueType& type) const {
        try {
            Json::Read(text, record, type);
        } catch (const JsonError& error) {
            throw UsageError(fmt::format("{}: {}", fileName, error.what()));
        }
    }
};
std::vector<Overlay> overlays;

// Made at the first call, because areNamesKnown adds to it while the program's static values are
// still being made, in no fixed order between files.
std::vector<const ValueType& (*)()>& Records() {
    static std::vector<const ValueType& (*)()> records;
    return records;
}

// A slip in an address would let the game play offline for ever, without a word.
void WarnOfUnknown(const Overlay& overlay) {
    Anything anything;
    std::vector<JsonFault> unknown;
    Json::Read(overlay.text, &anything, TypeOf<Anything>(), {.faults = &unknown, .unknownIsFault = true});
    const std::set<std::string_view> names = Names();
    for (const JsonFault& fault : unknown)
        if (!names.contains(fault.place)) Log::Warning(fmt::format("{}: {}", overlay.fileName, fault.Text()));
}

}  // namespace

std::set<std::string_view> Names() {
    std::set<std::string_view> names;
    for (const auto record : Records())
        for (const Field& field : record().FieldsOf()) names.insert(field.name);
    return names;
}

bool AddNames(const ValueType& (*record)()) {
    Records().push_back(record);
    // The result has no meaning of its own; it lets the call initialise a variable.
    return true;
}

void SetFiles(const std::vector<std::filesystem::path>& files) {
    overlays.clear();
    for (const std::filesystem::path& file : files) {
        std::ifstream stream(file, std::ios::binary);
        // On some systems a directory opens as a stream without an error, so it is tested
        // separately.
        if (!stream || std::filesystem::is_directory(file))
            throw UsageError(fmt::format("{}: can't be read", file.string()));
        overlays.push_back({file.string(), {std::istreambuf_iterator<char>(stream), {}}});
        Anything anything;
        overlays.back().Lay(&anything, TypeOf<Anything>());
        WarnOfUnknown(overlays.back());
    }
}

void Read(std::string_view path, void* record, const ValueType& type) {
    const auto packed = Resources::Read(path, ResourceKind::Settings);
    if (!packed) Log::Error(fmt::format("{}: the settings are missing", path));
    try {
        if (packed) Json::Read(*packed, record, type);
    } catch (const JsonError& error) {
        Log::Error(fmt::format("{}: {}", path, error.what()));
    }
    // Laid even when the resource is missing or broken. A UsageError from here goes on to the
    // caller, unlike the faults above.
    for (const Overlay& overlay : overlays) overlay.Lay(record, type);
}

}  // namespace Settings
