#include "engine/data/Preferences.h"

#include <fmt/format.h>

#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/data/PreferencesWriter.h"
#include "engine/system/Log.h"

namespace Preferences {

namespace {

// Everything is kept here as well, so reading never touches the disk. Before Open, this is all there is.
PreferenceValues values;
PreferenceChanges changes;  // Of this frame.
std::filesystem::path file, copy;
std::unique_ptr<PreferencesWriter> writer;
std::uint64_t lastGroup = 0;  // Handed to the writer.

struct Waiting {
    std::uint64_t group;
    Callback<> callback;
};
std::vector<Waiting> waiting;

// Throws when the folder doesn't let the file go: whoever tries again would find the same one for ever.
void PutAside(std::string_view reason) {
    PreferencesFile::PutAside(file);
    const bool hasCopy = std::filesystem::exists(copy);
    if (hasCopy) std::filesystem::rename(copy, file);
    Log::Error(fmt::format("{} can't be read and was put aside: {}. {}", file.string(), reason,
                           hasCopy ? "Its copy takes its place" : "A new one begins"));
}

// A file without anything in it was cut to nothing, or was not begun before the game was killed.
bool IsLost() {
    std::error_code missing;
    const auto size = std::filesystem::file_size(file, missing);
    return (missing || size == 0) && std::filesystem::exists(copy);
}

void OpenFile() {
    if (IsLost()) PutAside("it is empty or missing");
    while (!writer) {
        const bool isNew = !std::filesystem::exists(file);
        try {
            auto opened = std::make_unique<PreferencesFile>(file);
            values = opened->ReadAll();
            writer = std::make_unique<PreferencesWriter>(std::move(opened), copy);
        } catch (const PreferencesFile::Error& error) {
            if (isNew || !error.IsDamage()) throw;
            PutAside(error.what());
        }
    }
}

void HandOver() {
    if (writer && !changes.IsEmpty()) lastGroup = writer->HandOver(std::exchange(changes, {}));
}

void Change(std::string_view key, PreferenceValue value) {
    const auto known = values.find(key);
    if (known != values.end() && known->second == value) return;
    changes.values.insert_or_assign(std::string(key), value);
    values.insert_or_assign(std::string(key), std::move(value));
}

template <class T>
T Get(std::string_view key, T otherwise) {
    const auto known = values.find(key);
    const T* value = known == values.end() ? nullptr : std::get_if<T>(&known->second);
    return value ? *value : otherwise;
}

}  // namespace

void Open(const std::filesystem::path& folder) {
    Close();
    file = folder / "preferences.db";
    copy = folder / "preferences.copy.db";
    try {
        std::filesystem::create_directories(folder);
        OpenFile();
    } catch (const std::filesystem::filesystem_error& error) {
        throw std::runtime_error(
            fmt::format("{}: can't be written: {}", folder.string(), error.code().message()));
    } catch (const PreferencesFile::Error& error) {
        throw std::runtime_error(fmt::format("{}: can't be written: {}", folder.string(), error.what()));
    }
}

void Close() {
    HandOver();
    writer.reset();
    values.clear();
    changes = {};
    waiting.clear();
    lastGroup = 0;
}

std::int64_t GetInt(std::string_view key, std::int64_t otherwise) { return Get(key, otherwise); }
double GetFloat(std::string_view key, double otherwise) { return Get(key, otherwise); }
std::string GetText(std::string_view key, std::string_view otherwise) {
    const auto known = values.find(key);
    if (known == values.end()) return std::string(otherwise);
    if (const auto raw = std::get_if<std::shared_ptr<const RawText>>(&known->second))
        return (*raw)->Encoded();
    const std::string* text = std::get_if<std::string>(&known->second);
    return text ? *text : std::string(otherwise);
}

void SetInt(std::string_view key, std::int64_t value) { Change(key, value); }
void SetFloat(std::string_view key, double value) { Change(key, value); }
void SetText(std::string_view key, std::string_view value) { Change(key, std::string(value)); }
void SetText(std::string_view key, std::string text, Encode encode) {
    Change(key, std::make_shared<const RawText>(std::move(text), std::move(encode)));
}

bool Has(std::string_view key) { return values.find(key) != values.end(); }

void Delete(std::string_view key) {
    const auto known = values.find(key);
    if (known == values.end()) return;
    values.erase(known);
    changes.values.insert_or_assign(std::string(key), std::nullopt);
}

void DeleteAll() {
    values.clear();
    changes = {.isEmptied = true, .values = {}};
}

void Flush() {
    HandOver();
    if (writer) writer->WaitFor(lastGroup);
}

// What this frame has written so far goes to the disk with the rest of the frame, in the next group. Without
// a disk there is nothing to wait for.
void AfterWritten(Callback<> callback) {
    waiting.push_back({lastGroup + (writer && !changes.IsEmpty()), std::move(callback)});
}

double SecondsRefused() { return writer ? writer->SecondsRefused() : 0; }

void KeepCopy() {
    if (writer) writer->Copy();
}

void FallBack(std::string_view reason) {
    if (!writer) return values.clear();
    writer.reset();
    lastGroup = 0;
    changes = {};
    PutAside(reason);
    OpenFile();
}

void BeginFrame(bool waits) {
    if (waiting.empty()) return;
    if (waits && writer) writer->WaitFor(lastGroup);
    const std::uint64_t written = writer ? writer->Written() : lastGroup;
    Signal<> calls;  // Listeners may ask for the next answer.
    std::erase_if(waiting, [&](const Waiting& one) {
        if (one.group > written) return false;
        calls.Add(one.callback);
        return true;
    });
    calls();
}

void EndFrame() { HandOver(); }

}  // namespace Preferences
