#include "engine/data/PreferencesFile.h"

#include <fcntl.h>
#include <fmt/chrono.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <ctime>

namespace {

constexpr int longestWait = 5000;  // Milliseconds, for another game that is writing into the same folder.
constexpr std::uintmax_t longestLog = 4 << 20;  // Bytes, until SQLite folds it into the file by itself.

std::string TextOf(sqlite3_stmt* row, int column) {
    const auto bytes = static_cast<const char*>(sqlite3_column_blob(row, column));
    return {bytes ? bytes : "", std::size_t(sqlite3_column_bytes(row, column))};
}

// Waits until a file, or what a folder says of its files, is on the disk.
void Synchronise(const std::filesystem::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isDone = file >= 0 && fsync(file) == 0;
    const std::error_code error(errno, std::generic_category());
    if (file >= 0) close(file);
    if (!isDone) throw std::filesystem::filesystem_error("can't be written", path, error);
}

// Makes sure, before anything is written, that nobody else can read the file: it holds what lets the player
// into his account. From here on it is known that this player may write it.
void MakePrivate(const std::filesystem::path& path) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0)
        throw std::filesystem::filesystem_error("can't be opened", path,
                                                std::error_code(errno, std::generic_category()));
    fchmod(file, 0600);
    close(file);
}

}  // namespace

void PreferenceChanges::Add(PreferenceChanges later) {
    if (later.isEmptied) values.clear();
    isEmptied |= later.isEmptied;
    for (auto& [key, value] : later.values) values.insert_or_assign(key, std::move(value));
}

bool PreferencesFile::Error::IsDamage() const {
    switch (code & 0xff) {
        case SQLITE_BUSY:
        case SQLITE_LOCKED:
        case SQLITE_PROTOCOL:
        case SQLITE_FULL:
        case SQLITE_PERM:
        case SQLITE_CANTOPEN:
        case SQLITE_NOMEM:
            return false;
        case SQLITE_IOERR:
            return code == SQLITE_IOERR_READ || code == SQLITE_IOERR_SHORT_READ;
        default:
            return true;
    }
}

PreferencesFile::PreferencesFile(const std::filesystem::path& file)
    : path_(file), database_(nullptr, sqlite3_close) {
    MakePrivate(file);
    sqlite3* database = nullptr;
    const int code = sqlite3_open(file.c_str(), &database);
    database_.reset(database);
    Check(code);
    sqlite3_extended_result_codes(database, true);
    sqlite3_busy_timeout(database, longestWait);
    Run("PRAGMA journal_mode=WAL");
    Run("PRAGMA synchronous=FULL");
    ExpectHealth();
    // Written even when nothing is new: a folder that is closed to us shows now, not at the first coin.
    Run("BEGIN IMMEDIATE");
    Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    Run("PRAGMA user_version=1");
    Run("COMMIT");
}

// A file may be readable and still refuse all that is written from now on, or keep it beside what was there:
// with one wrong letter in a name, others aren't found any more.
void PreferencesFile::ExpectHealth() {
    const auto report = Prepare("PRAGMA integrity_check(1)");
    if (Step(report) && TextOf(report.get(), 0) != "ok") throw Error(SQLITE_CORRUPT, TextOf(report.get(), 0));
    // Nothing else was ever made here, and what calls itself otherwise is missing in copies.
    const auto others = Prepare("SELECT type FROM sqlite_master WHERE type <> 'table'");
    if (Step(others)) throw Error(SQLITE_CORRUPT, "there is a " + TextOf(others.get(), 0) + " in it");
}

PreferenceValues PreferencesFile::ReadAll() {
    PreferenceValues values;
    const auto rows = Prepare("SELECT key, value FROM preferences");
    while (Step(rows)) {
        // Bytes that look like a name stand beside it, with an older value.
        if (sqlite3_column_type(rows.get(), 0) != SQLITE_TEXT)
            throw Error(SQLITE_CORRUPT, "a name is no text");
        PreferenceValue& value = values[TextOf(rows.get(), 0)];
        switch (sqlite3_column_type(rows.get(), 1)) {
            case SQLITE_INTEGER:
                value = std::int64_t(sqlite3_column_int64(rows.get(), 1));
                break;
            case SQLITE_FLOAT:
                value = sqlite3_column_double(rows.get(), 1);
                break;
            default:
                value = TextOf(rows.get(), 1);
        }
    }
    return values;
}

// Whatever is written goes to a log first. On a disk with hardly more room than that needs, it would take the
// last of it, and leave none for the file to grow.
void PreferencesFile::KeepLogShort() const {
    std::error_code unknown;
    if (std::filesystem::space(path_.parent_path(), unknown).available < longestLog)
        sqlite3_wal_checkpoint_v2(database_.get(), nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
}

void PreferencesFile::Write(const PreferenceChanges& changes) {
    KeepLogShort();
    Run("BEGIN IMMEDIATE");
    try {
        if (changes.isEmptied) Run("DELETE FROM preferences");
        for (const auto& [key, value] : changes.values) {
            if (value)
                Put(key, *value);
            else
                Delete(key);
        }
        Run("COMMIT");
    } catch (...) {
        // Some errors have ended the transaction already; then this one says so and changes nothing.
        sqlite3_exec(database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

// Written beside the old copy and then put in its place, so that there is a whole one at every moment.
void PreferencesFile::CopyTo(const std::filesystem::path& file) {
    const std::string fresh = file.string() + ".new";
    std::filesystem::remove(fresh);
    MakePrivate(fresh);
    const auto copy = Prepare("VACUUM INTO ?");
    Bind(copy, 1, fresh);
    Step(copy);
    Synchronise(fresh);
    std::filesystem::rename(fresh, file);
    Synchronise(file.parent_path());
}

bool PreferencesFile::HasGone() const {
    int hasMoved = 0;
    sqlite3_file_control(database_.get(), "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved != 0;
}

// Another file may lie there by now, such as an older one that somebody has fetched back.
std::unique_ptr<PreferencesFile> PreferencesFile::WriteAnew() {
    std::filesystem::create_directories(path_.parent_path());
    const std::string whole = path_.string() + ".whole";
    CopyTo(whole);
    PutAside(path_);
    std::filesystem::rename(whole, path_);
    return std::make_unique<PreferencesFile>(path_);
}

// "preferences.db.2031-02-28-17-05-59"
void PreferencesFile::PutAside(const std::filesystem::path& file) {
    const std::string dated =
        fmt::format("{}.{:%Y-%m-%d-%H-%M-%S}", file.string(), fmt::gmtime(std::time(nullptr)));
    std::string aside = dated;
    for (int i = 2; std::filesystem::exists(aside); ++i) aside = fmt::format("{}-{}", dated, i);
    if (std::filesystem::exists(file)) std::filesystem::rename(file, aside);
    for (const char* part : {"-wal", "-shm"}) {
        std::error_code missing;
        std::filesystem::rename(file.string() + part, aside + part, missing);
    }
}

void PreferencesFile::Put(const std::string& key, const PreferenceValue& value) {
    const auto row = Prepare("INSERT OR REPLACE INTO preferences VALUES (?, ?)");
    Bind(row, 1, key);
    std::string encoded;
    if (const auto number = std::get_if<std::int64_t>(&value)) {
        Check(sqlite3_bind_int64(row.get(), 2, *number));
    } else if (const auto fraction = std::get_if<double>(&value)) {
        Check(sqlite3_bind_double(row.get(), 2, *fraction));
    } else if (const auto text = std::get_if<std::string>(&value)) {
        Bind(row, 2, *text);
    } else {
        encoded = std::get<std::shared_ptr<const RawText>>(value)->Encoded();
        Bind(row, 2, encoded);
    }
    Step(row);
}

void PreferencesFile::Delete(const std::string& key) {
    const auto row = Prepare("DELETE FROM preferences WHERE key = ?");
    Bind(row, 1, key);
    Step(row);
}

void PreferencesFile::Run(const char* command) {
    Check(sqlite3_exec(database_.get(), command, nullptr, nullptr, nullptr));
}

void PreferencesFile::Check(int code) const {
    if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return;
    throw Error(code, sqlite3_errmsg(database_.get()));
}

PreferencesFile::Statement PreferencesFile::Prepare(const char* command) const {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(database_.get(), command, -1, &statement, nullptr));
    return {statement, sqlite3_finalize};
}

bool PreferencesFile::Step(const Statement& statement) const {
    const int code = sqlite3_step(statement.get());
    Check(code);
    return code == SQLITE_ROW;
}

// The text must stay until the row is written.
void PreferencesFile::Bind(const Statement& row, int column, const std::string& text) const {
    Check(sqlite3_bind_text64(row.get(), column, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
}
