#pragma once

#include <string>
#include <utility>
#include <vector>

class TableCheck;

// What the tables give to the player, whatever for: resources, and sets of tiles. Plain energy is no present,
// since whoever has all of his would get nothing: tables give him minutes that cost none, and those add up.

// Expects that a column lists such presents, each once and with an amount: "201,500#101,5".
void ExpectPresents(TableCheck& check, const char* column, const std::vector<std::pair<int, int>>& presents);
void ExpectPresents(TableCheck& check, const char* column, const std::string& text);
