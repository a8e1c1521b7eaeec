#include "storage/resources/formats/Present.h"

#include <fmt/format.h>

#include <stdexcept>

#include "config/tables/formats/TableReader.h"
#include "util/formats/ColumnText.h"

std::string FaultOfPresent(const TableCheck& check, int id) {
    constexpr int firstTileSet = 100001;
    const char* kind = id < firstTileSet ? "present" : "set of tiles";
    return check.ThereIs(kind, std::to_string(id)) ? "" : fmt::format("there is no {} {}", kind, id);
}

void ExpectPresent(const TableCheck& check, int id) {
    const std::string fault = FaultOfPresent(check, id);
    if (!fault.empty()) throw std::invalid_argument(fault);
}

void CheckPresents(const TableCheck& check, const char* column, const std::string& text) {
    ReadColumn(column, text, [&](const std::string& presents) {
        for (const std::string& present : ReadParts(presents, '#')) {
            const std::vector<int> values = ReadNumbers(present);
            if (values.size() != 2)
                throw std::invalid_argument("\"" + present + "\": two values are expected");
            ExpectPresent(check, values[0]);
        }
        return true;
    });
}
