#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;

// The server's memory. Other servers may work on the same file: one for each device on this desk. Every
// operation throws a std::runtime_error when it can't be done.
class Database {
public:
    // A number, or a text of any bytes.
    using Value = std::variant<std::int64_t, std::string>;
    struct Row : std::vector<Value> {
        std::int64_t Number(std::size_t column) const { return std::get<std::int64_t>(at(column)); }
        const std::string& Text(std::size_t column) const { return std::get<std::string>(at(column)); }
    };

    // Opens the file, or begins a new one.
    explicit Database(const std::filesystem::path& file);

    // Carries out one command and gives the rows that it finds. Whatever comes from outside is a value:
    // each "?" of the command takes the next one.
    std::vector<Row> Run(std::string_view command, const std::vector<Value>& values = {});
    // All that `work` changes is kept, or nothing of it when it throws. Nobody else changes anything
    // meanwhile.
    void Transact(const std::function<void()>& work);

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database_;
};
