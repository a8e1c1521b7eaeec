#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

// A text that has to go through a function before it is stored, such as a cipher.
struct RawText {
    std::string text;
    std::function<std::string(const std::string& text)> encode;

    std::string Encoded() const { return encode(text); }
};

using PreferenceValue = std::variant<std::int64_t, double, std::string, std::shared_ptr<const RawText>>;
using PreferenceValues = std::map<std::string, PreferenceValue, std::less<>>;

// What one frame, or several, have changed in the preferences.
struct PreferenceChanges {
    bool isEmptied = false;  // Everything was deleted first.
    std::map<std::string, std::optional<PreferenceValue>, std::less<>> values;  // None: deleted.

    bool IsEmpty() const { return !isEmptied && values.empty(); }
    // Puts later changes on top of these.
    void Add(PreferenceChanges later);
};

// The file of the preferences. Every operation throws an Error when it can't be done.
class PreferencesFile {
public:
    struct Error : std::runtime_error {
        Error(int code, const std::string& message) : std::runtime_error(message), code(code) {}
        // Whether the file itself is broken, so that neither time nor room nor permission helps.
        bool IsDamage() const;
        int code;
    };

    // Opens the file, or begins a new one; waits for a killed game that is still on its way out.
    explicit PreferencesFile(const std::filesystem::path& file);

    PreferenceValues ReadAll();
    // Writes all of the changes or none, also when the power fails.
    void Write(const PreferenceChanges& changes);
    // Puts a copy of everything in the place of that file.
    void CopyTo(const std::filesystem::path& file);
    // Whether the file isn't where it was opened any more, because somebody has deleted or moved it.
    bool HasGone() const;
    // Puts a new file with everything there, since all of it can still be read here, and opens that one.
    std::unique_ptr<PreferencesFile> WriteAnew();

    // Gives a file another name, with the date, so that a new one can begin. Whatever was put aside before
    // stays.
    static void PutAside(const std::filesystem::path& file);

private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

    void Run(const char* command);
    void Check(int code) const;
    Statement Prepare(const char* command) const;
    bool Step(const Statement& statement) const;
    void Bind(const Statement& row, int column, const std::string& text) const;
    void ExpectHealth();
    void KeepLogShort() const;
    void Put(const std::string& key, const PreferenceValue& value);
    void Delete(const std::string& key);

    const std::filesystem::path path_;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database_;
};
