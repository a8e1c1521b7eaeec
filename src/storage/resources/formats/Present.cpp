#include "storage/resources/formats/Present.h"

#include <set>

#include "config/tables/formats/TableReader.h"
#include "util/formats/ColumnText.h"

void ExpectTiles(TableCheck& check, const char* column, int id) {
    check.Expect(check.ThereIs("set of tiles", id), "{}: there is no set of tiles {}", column, id);
}

void ExpectPresent(TableCheck& check, const char* column, int id) {
    constexpr int firstTileSet = 100001;
    if (id >= firstTileSet) return ExpectTiles(check, column, id);
    check.Expect(check.ThereIs("present", id), "{}: there is no present {}", column, id);
}

void ExpectPresents(TableCheck& check, const char* column, const std::vector<std::pair<int, int>>& presents) {
    std::set<int> known;
    for (const auto& [id, amount] : presents) {
        ExpectPresent(check, column, id);
        if (!check.IsForMakers()) continue;
        check.Expect(amount >= 1, "{}: {} of {} would give nothing, or take something away", column, amount,
                     id);
        check.Expect(known.insert(id).second, "{}: {} is named twice, and might come once", column, id);
    }
}

void ExpectPresents(TableCheck& check, const char* column, const std::string& text) {
    std::vector<std::pair<int, int>> presents;
    for (const std::string& present : ReadParts(text, '#')) {
        const std::vector<int> values = ReadNumbersOf(column, present);
        if (check.Expect(values.size() == 2, "{}: \"{}\": two values are expected", column, present))
            presents.emplace_back(values[0], values[1]);
    }
    ExpectPresents(check, column, presents);
}
