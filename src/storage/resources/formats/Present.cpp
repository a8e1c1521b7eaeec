#include "storage/resources/formats/Present.h"

#include <set>

#include "config/tables/formats/TableReader.h"
#include "util/formats/ColumnText.h"

void ExpectPresent(TableCheck& check, const char* column, int id) {
    constexpr int firstTileSet = 100001;
    check.ExpectThere(column, id < firstTileSet ? "present" : "set of tiles", id);
}

void ExpectPresents(TableCheck& check, const char* column, const std::vector<std::pair<int, int>>& presents) {
    std::set<int> known;
    for (const auto& [id, amount] : presents) {
        ExpectPresent(check, column, id);
        check.ExpectOfMakers(amount >= 1, "{}: {} of {} gives nothing, or takes some", column, amount, id);
        check.ExpectOfMakers(known.insert(id).second, "{}: {} is named twice, and comes once", column, id);
    }
}

void ExpectPresents(TableCheck& check, const char* column, const std::string& text) {
    ExpectPresents(check, column, ReadPairsOf(column, text));
}
