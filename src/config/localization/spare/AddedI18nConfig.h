#pragma once

#include <string>

#include "engine/data/Fields.h"

// A text in all languages, as the makers hand it out while the game runs.
struct AddedI18nConfig {
    std::string Key;
    std::string En, De, Fr, Kr, Jp, Pt, Es, It, Id, Ru, Vi, Tr, Th, Nl, Zh, Zht, Ms, Ar, Hi;
    FIELDS(AddedI18nConfig, Key, En, De, Fr, Kr, Jp, Pt, Es, It, Id, Ru, Vi, Tr, Th, Nl, Zh, Zht, Ms, Ar, Hi)

    // English for a language without a column.
    const std::string& GetI18nString(const std::string& locale) const;
};
