/*
 * Checks the presents that a table column lists. A column of text is first cut into pairs, and
 * then meets the same checks as a ready list.
 */
#include "storage/resources/formats/Present.h"

#include <set>

#include "config/tables/formats/TableReader.h"
#include "util/formats/ColumnText.h"

void ExpectPresents(TableCheck& check, const char* column, const std::vector<std::pair<int, int>>& presents) {
    // New for each call, so a number may come again in another column, but not within one.
    std::set<int> known;
    for (const auto& [id, amount] : presents) {
        check.ExpectThere(column, "present", id);
        check.ExpectOfMakers(amount >= 1, "{}: {} of {} gives nothing, or takes some", column, amount, id);
        // insert answers false in second for a number already there: "201,500#201,5" fails at its
        // second pair.
        check.ExpectOfMakers(known.insert(id).second, "{}: {} is named twice, and comes once", column, id);
    }
}

void ExpectPresents(TableCheck& check, const char* column, const std::string& text) {
    ExpectPresents(check, column, ReadColumn(column, text, ReadPairs, '#', ','));
}
