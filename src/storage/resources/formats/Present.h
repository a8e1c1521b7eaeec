#pragma once

#include <functional>
#include <string>

class TableCheck;

// What the tables give to the player, whatever for. Plain energy is no present, since whoever has all of his
// would get nothing: tables give him minutes that cost none, and those add up.

// What is wrong with a present of this resource or set of tiles; empty when nothing is.
std::string FaultOfPresent(const TableCheck& check, int id);
// The first fault of several; `id` says where each of them has its resource.
template <class Presents, class Id = std::identity>
std::string FaultOfPresents(const TableCheck& check, const Presents& presents, Id id = {}) {
    for (const auto& present : presents) {
        const std::string fault = FaultOfPresent(check, std::invoke(id, present));
        if (!fault.empty()) return fault;
    }
    return {};
}
// Throws std::invalid_argument for what is no present,
void ExpectPresent(const TableCheck& check, int id);
// and for what is no list of presents, each with an amount: "201,500#101,5".
void CheckPresents(const TableCheck& check, const char* column, const std::string& text);
