#include "util/TableManager.h"

#include <cctype>

#include "engine/data/Resources.h"

namespace {

REGISTER_COMPONENT(TableManager);

std::string TableName(std::string_view rowType) {
    std::string name;
    for (const char c : rowType) name += char(std::tolower(static_cast<unsigned char>(c)));
    constexpr std::string_view word = "table";
    for (std::size_t at = 0; (at = name.find(word, at)) != name.npos;) name.erase(at, word.size());
    return name;
}

}  // namespace

std::optional<std::string> TableManager::GetTextAsset(std::string_view rowType,
                                                      std::string_view tableLocation) {
    return Resources::Read(std::string(tableLocation) + "/" + TableName(rowType), ResourceKind::Table);
}
