/*
 * Finds the text of a table by the type of its rows. The type's name becomes the table's name, a
 * test file of that name is tried first where the switch allows it, and otherwise the table comes
 * from the resources.
 */
#include "util/TableManager.h"

#include <cctype>

#include "engine/data/FileReader.h"
#include "engine/data/Resources.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"

namespace {

std::string TableName(std::string_view rowType) {
    std::string name;
    for (const char c : rowType) name += char(std::tolower(static_cast<unsigned char>(c)));
    constexpr std::string_view word = "table";
    // Takes out the word wherever it is found, after the letters were made small: "HeroTable"
    // gives "hero".
    for (std::size_t at = 0; (at = name.find(word, at)) != name.npos;) name.erase(at, word.size());
    return name;
}

std::optional<std::string> ReadTest(const std::filesystem::path& folder, const std::string& name) {
    constexpr std::uintmax_t most = 16 << 20;
    const std::filesystem::path file = folder / (name + ".json");
    // With an error code these calls report a missing file instead of throwing.
    std::error_code missing;
    if (!DebugSwitches::ReadsTestTables || !is_regular_file(file, missing)) return {};
    // The limit is 16 * 1024 * 1024 bytes. When the size can't be found, file_size gives the
    // largest possible number, so that ends here too.
    if (file_size(file, missing) > most) {
        DebugUtil::LogError("{0} is too large for a table", file.string());
        return {};
    }
    return FileReader::Read(file);
}

std::optional<std::string> Read(const std::filesystem::path& testFolder, std::string_view tableLocation,
                                const std::string& name) {
    if (auto text = ReadTest(testFolder, name)) return text;
    return Resources::Read(std::string(tableLocation) + "/" + name, ResourceKind::Table);
}

}  // namespace

std::optional<std::string> TableManager::GetTextAsset(std::string_view rowType) const {
    return Read(_testConfigPath_, _tableLocation_, TableName(rowType));
}

std::optional<std::string> TableManager::GetTextAsset(std::string_view rowType,
                                                      std::string_view tableLocation) {
    // The one location serves both as the folder for test files and as the place in the resources.
    return Read(tableLocation, tableLocation, TableName(rowType));
}
