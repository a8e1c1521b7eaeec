/*
 * Runs SQL against one SQLite file and gives the rows back as numbers and strings. Run prepares a
 * statement, binds its values, steps it to the end and finalizes it, so no statement outlives the
 * call. Transact puts the Run calls of its work between BEGIN and COMMIT on the same connection.
 * Check turns SQLite's failure codes into exceptions along the way.
 */
#include "Database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace {

constexpr int longestWait = 10000;  // Milliseconds, for another server.

void Check(sqlite3* database, int code) {
    if (code != SQLITE_OK && code != SQLITE_ROW && code != SQLITE_DONE)
        throw std::runtime_error(std::string("database: ") + sqlite3_errmsg(database));
}

void Bind(sqlite3_stmt* statement, int place, const Database::Value& value) {
    int code;
    if (const auto* number = std::get_if<std::int64_t>(&value)) {
        code = sqlite3_bind_int64(statement, place, *number);
    } else {
        const std::string& text = std::get<std::string>(value);
        // With SQLITE_STATIC SQLite copies nothing, so the text must stay where it is until the
        // statement is finalized. Run does that before it returns.
        code = sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    }
    Check(sqlite3_db_handle(statement), code);
}

Database::Value ValueAt(sqlite3_stmt* row, int column) {
    if (sqlite3_column_type(row, column) == SQLITE_INTEGER) return sqlite3_column_int64(row, column);
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(row, column));
    return std::string(bytes ? bytes : "", std::size_t(sqlite3_column_bytes(row, column)));
}

}  // namespace

Database::Database(const std::filesystem::path& file) : database_(nullptr, sqlite3_close) {
    sqlite3* database = nullptr;
    const int code = sqlite3_open(file.c_str(), &database);
    // SQLite usually hands out a handle even when opening fails, and that one must be closed too:
    // it gets its owner before Check can throw.
    database_.reset(database);
    Check(database, code);
    sqlite3_busy_timeout(database, longestWait);
    Run("PRAGMA journal_mode=WAL");
    Run("PRAGMA synchronous=NORMAL");
}

std::vector<Database::Row> Database::Run(std::string_view command, const std::vector<Value>& values) {
    sqlite3_stmt* prepared = nullptr;
    Check(database_.get(),
          sqlite3_prepare_v2(database_.get(), command.data(), int(command.size()), &prepared, nullptr));
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
    // SQLite itself would take a value that is missing for NULL.
    if (sqlite3_bind_parameter_count(prepared) != int(values.size()))
        throw std::logic_error("database: wrong number of values");
    for (std::size_t i = 0; i < values.size(); ++i) Bind(prepared, int(i) + 1, values[i]);

    std::vector<Row> rows;
    for (;;) {
        const int code = sqlite3_step(prepared);
        Check(database_.get(), code);
        if (code != SQLITE_ROW) return rows;
        Row& row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(prepared); ++i) row.push_back(ValueAt(prepared, i));
    }
}

void Database::Transact(const std::function<void()>& work) {
    // IMMEDIATE takes the write lock at once, so that work can't read first and then fail to write
    // because another server was quicker. BEGIN doesn't nest: work must not call Transact.
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        // Some errors have ended the transaction already; then this one says so and changes nothing.
        sqlite3_exec(database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}
