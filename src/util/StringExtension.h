#pragma once

#include <cstdint>
#include <string_view>

#include "engine/objects/Geometry.h"

// Reads the texts of tables and servers as people write them.
class StringExtension {
public:
    // Tables write "none" where there is nothing.
    static bool IsEmptyString(std::string_view text) { return text.empty() || text == "none"; }

    // ---- Spare: the game does without these ----

    // What can't be read that way, or doesn't fit, is 0 or false, without a word.
    static bool ToBool(std::string_view text);
    // The number alone, with blanks around it and a sign before.
    static std::uint8_t ToByte(std::string_view text);
    static float ToFloat(std::string_view text);
    // Also "1,000.0" and "5-".
    static std::int8_t ToSbyte(std::string_view text) { return Whole<std::int8_t>(text); }
    static std::int16_t ToShort(std::string_view text) { return Whole<std::int16_t>(text); }
    static std::uint16_t ToUShort(std::string_view text) { return Whole<std::uint16_t>(text); }
    static std::int32_t ToInt(std::string_view text) { return Whole<std::int32_t>(text); }
    static std::uint32_t ToUInt(std::string_view text) { return Whole<std::uint32_t>(text); }
    static std::int64_t ToLong(std::string_view text) { return Whole<std::int64_t>(text); }
    static std::uint64_t ToULong(std::string_view text) { return Whole<std::uint64_t>(text); }
    // Also prices: "$1,000.50", and "(5)" for what somebody owes.
    static double ToDouble(std::string_view text);
    // "ff8000" or "ff800080"; throws std::invalid_argument for anything else.
    static Colour HexToColor(std::string_view text);

private:
    // ---- Spare: the game does without these ----

    template <class Number>
    static Number Whole(std::string_view text);
};
