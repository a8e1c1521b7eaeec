#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "engine/data/Fields.h"

// The words of a template's argument.
template <std::size_t size>
struct FixedText {
    constexpr FixedText(const char (&words)[size]) { std::copy_n(words, size, text); }
    constexpr operator std::string_view() const { return {text, size - 1}; }
    char text[size];
};

// A column that names something else in the pack: a picture, a window, a sound. Whoever makes tables hears of
// each that is missing, or leads nowhere. What all names of a column begin with, an atlas or a folder, isn't
// written there:
//
//     PackName<"sprite", "UIShopAtlas/"> icon;  // "pack_heap"
//     PackNumber<"present"> rewardid;           // 201
//     OrNone<TextKey> desc;                     // It may be empty; a number may be 0.
template <FixedText what, FixedText folder = "">
struct PackName : std::string {
    using std::string::string;
    PackName(std::string name) : std::string(std::move(name)) {}
};
template <FixedText what>
struct PackNumber {
    int number = 0;
    constexpr operator int() const { return number; }
};
template <class Name>
struct OrNone : Name {
    using Name::Name;
};

template <FixedText what, FixedText folder>
struct Describe<PackName<what, folder>> {
    static ValueType Make() { return {.kind = ValueType::Kind::Text, .form = what, .folder = folder}; }
};
template <FixedText what>
struct Describe<PackNumber<what>> {
    static ValueType Make() { return {.kind = ValueType::Kind::Int, .bytes = sizeof(int), .form = what}; }
};
template <class Name>
struct Describe<OrNone<Name>> {
    static ValueType Make() {
        ValueType type = Describe<Name>::Make();
        type.canBeEmpty = true;
        return type;
    }
};

using CommonSprite = PackName<"sprite", "UICommonAtlas/">;
using WindowName = PackName<"template", "Prefabs/UI/">;
using ProductNumber = PackNumber<"repeatable product">;
using WebAddress = OrNone<PackName<"address">>;  // "https://..."
