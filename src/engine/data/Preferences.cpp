#include "engine/data/Preferences.h"

#include <fmt/format.h>
#include <sqlite3.h>

#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <utility>
#include <variant>

#include "engine/system/Log.h"

namespace Preferences {

namespace {

using Value = std::variant<std::int64_t, double, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

// How long a frame may wait for another running game that is writing into the same folder.
constexpr int longestWait = 200;  // Milliseconds.

struct StoreError : std::runtime_error {
    StoreError(int code, const char* message) : std::runtime_error(message), code(code) {}
    bool IsDamage() const { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }
    int code;
};

// The store's file. Every operation throws a StoreError when it can't be done.
class Store {
public:
    explicit Store(const std::filesystem::path& file) {
        sqlite3* database = nullptr;
        const int code = sqlite3_open(file.c_str(), &database);
        database_.reset(database);
        Check(code);
        sqlite3_busy_timeout(database, longestWait);
        // A transaction in the journal outlives a killed game at once, without waiting for the disk.
        Run("PRAGMA journal_mode=WAL");
        Run("PRAGMA synchronous=NORMAL");
        // Written even when nothing is new: a folder that is closed to us shows now, not at the first coin.
        Run("BEGIN IMMEDIATE");
        Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        Run("PRAGMA user_version=1");
        Run("COMMIT");
    }

    void Run(const char* command) {
        Check(sqlite3_exec(database_.get(), command, nullptr, nullptr, nullptr));
    }

    Values ReadAll() {
        Values values;
        const auto rows = Prepare("SELECT key, value FROM preferences");
        while (Step(rows)) {
            Value& value = values[TextOf(rows, 0)];
            switch (sqlite3_column_type(rows.get(), 1)) {
                case SQLITE_INTEGER:
                    value = std::int64_t(sqlite3_column_int64(rows.get(), 1));
                    break;
                case SQLITE_FLOAT:
                    value = sqlite3_column_double(rows.get(), 1);
                    break;
                default:
                    value = TextOf(rows, 1);
            }
        }
        return values;
    }

    void Put(const std::string& key, const Value& value) {
        const auto row = Prepare("INSERT OR REPLACE INTO preferences VALUES (?, ?)");
        BindText(row, 1, key);
        if (const auto number = std::get_if<std::int64_t>(&value))
            Check(sqlite3_bind_int64(row.get(), 2, *number));
        else if (const auto fraction = std::get_if<double>(&value))
            Check(sqlite3_bind_double(row.get(), 2, *fraction));
        else
            BindText(row, 2, std::get<std::string>(value));
        Step(row);
    }

    void Delete(const std::string& key) {
        const auto row = Prepare("DELETE FROM preferences WHERE key = ?");
        BindText(row, 1, key);
        Step(row);
    }

private:
    using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

    void Check(int code) const {
        if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return;
        throw StoreError(code & 0xff, sqlite3_errmsg(database_.get()));
    }
    Statement Prepare(const char* command) const {
        sqlite3_stmt* statement = nullptr;
        Check(sqlite3_prepare_v2(database_.get(), command, -1, &statement, nullptr));
        return {statement, sqlite3_finalize};
    }
    bool Step(const Statement& statement) const {
        const int code = sqlite3_step(statement.get());
        Check(code);
        return code == SQLITE_ROW;
    }
    void BindText(const Statement& row, int column, const std::string& text) const {
        Check(sqlite3_bind_text64(row.get(), column, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    static std::string TextOf(const Statement& row, int column) {
        const auto bytes = static_cast<const char*>(sqlite3_column_blob(row.get(), column));
        return {bytes ? bytes : "", std::size_t(sqlite3_column_bytes(row.get(), column))};
    }

    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> database_{nullptr, sqlite3_close};
};

// Everything is kept here as well, so reading never touches the disk. Before Open, this is all there is.
Values values;
std::set<std::string, std::less<>> changed;  // Written or deleted since the last flush,
bool isEmptied = false;                      // after everything was deleted.
std::unique_ptr<Store> store;
bool hasFailed = false;

void OpenStore(const std::filesystem::path& file) {
    auto opened = std::make_unique<Store>(file);
    values = opened->ReadAll();
    store = std::move(opened);
}

// Keeps the damaged files, in case that somebody can still save something from them.
void SetAside(const std::filesystem::path& file) {
    for (const char* part : {"", "-wal", "-shm"}) {
        std::error_code missing;
        std::filesystem::rename(file.string() + part, file.string() + ".damaged" + part, missing);
    }
}

void Change(std::string_view key, Value value) {
    const auto known = values.find(key);
    if (known != values.end() && known->second == value) return;
    changed.emplace(key);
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
    const std::filesystem::path file = folder / "preferences.db";
    try {
        std::filesystem::create_directories(folder);
        try {
            OpenStore(file);
        } catch (const StoreError& error) {
            if (!error.IsDamage()) throw;
            Log::Error(fmt::format("{} is damaged ({}): it was set aside, and a new one begins",
                                   file.string(), error.what()));
            SetAside(file);
            OpenStore(file);
        }
    } catch (const std::filesystem::filesystem_error& error) {
        throw std::runtime_error(
            fmt::format("{}: can't be written: {}", folder.string(), error.code().message()));
    } catch (const StoreError& error) {
        throw std::runtime_error(fmt::format("{}: can't be written: {}", folder.string(), error.what()));
    }
}

void Close() {
    Flush();
    store.reset();
    values.clear();
    changed.clear();
    isEmptied = hasFailed = false;
}

std::int64_t GetInt(std::string_view key, std::int64_t otherwise) { return Get(key, otherwise); }
double GetFloat(std::string_view key, double otherwise) { return Get(key, otherwise); }
std::string GetText(std::string_view key, std::string_view otherwise) {
    return Get(key, std::string(otherwise));
}

void SetInt(std::string_view key, std::int64_t value) { Change(key, value); }
void SetFloat(std::string_view key, double value) { Change(key, value); }
void SetText(std::string_view key, std::string_view value) { Change(key, std::string(value)); }

bool Has(std::string_view key) { return values.find(key) != values.end(); }

void Delete(std::string_view key) {
    const auto known = values.find(key);
    if (known == values.end()) return;
    values.erase(known);
    changed.emplace(key);
}

void DeleteAll() {
    values.clear();
    changed.clear();
    isEmptied = true;
}

void Flush() {
    if (!store || (changed.empty() && !isEmptied)) return;
    try {
        store->Run("BEGIN IMMEDIATE");
        if (isEmptied) store->Run("DELETE FROM preferences");
        for (const std::string& key : changed) {
            const auto value = values.find(key);
            if (value == values.end())
                store->Delete(key);
            else
                store->Put(key, value->second);
        }
        store->Run("COMMIT");
        changed.clear();
        isEmptied = hasFailed = false;
    } catch (const StoreError& error) {
        // All of it stays due, and the next frame tries again. One line is enough for a full disk.
        if (!std::exchange(hasFailed, true))
            Log::Error(fmt::format("the preferences can't be written: {}", error.what()));
        try {
            store->Run("ROLLBACK");
        } catch (const StoreError&) {  // Nothing had begun.
        }
    }
}

}  // namespace Preferences
