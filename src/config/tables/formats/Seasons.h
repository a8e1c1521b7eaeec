#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "config/tables/formats/TableReader.h"

// The days between which something is open, as tables write them: with a year, or every year, also
// "easter-14".
struct Season {
    const char* columns;
    std::string begin, end;
};

// Expects that a season ends after it has begun,
bool ExpectSeason(TableCheck& check, const Season& season);
// and that it doesn't begin while this other one is open.
void ExpectApart(TableCheck& check, const Season& season, const Season& other);

// Expects the first of each row, and the second where there is one season at a time.
template <class Row>
void ExpectSeasons(TableCheck& check, std::vector<Row>& rows, const char* columns, std::string Row::*begin,
                   std::string Row::*end, bool isOneAtATime = true) {
    const auto seasonOf = [&](const Row& row) { return Season{columns, row.*begin, row.*end}; };
    std::vector<const Row*> good;
    check.Rows(rows, [&](const Row& row) {
        if (ExpectSeason(check, seasonOf(row))) good.push_back(&row);
    });
    check.Rows(rows, [&](const Row& row) {
        if (!isOneAtATime || !std::ranges::count(good, &row)) return;
        for (const Row* other : good)
            if (other != &row) ExpectApart(check, seasonOf(row), seasonOf(*other));
    });
}
