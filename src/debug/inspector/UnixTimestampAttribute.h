#pragma once

#include <charconv>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/Fields.h"

// Marks seconds since 1970, UTC, in a record: the inspector shows them as a date by this device's clock, and
// the number below it. In files they are the number.
struct UnixTimestampAttribute {
    static constexpr std::string_view form = "Unix time";
    std::int64_t seconds = 0;
};

template <>
struct Describe<UnixTimestampAttribute> {
    static ValueType Make() {
        return {.kind = ValueType::Kind::Named,
                .fromText =
                    [](void* value, std::string_view text) {
                        std::int64_t& seconds = static_cast<UnixTimestampAttribute*>(value)->seconds;
                        const char* end = text.data() + text.size();
                        const auto read = std::from_chars(text.data(), end, seconds);
                        return read.ec == std::errc() && read.ptr == end;
                    },
                .toText =
                    [](const void* value) {
                        return std::to_string(static_cast<const UnixTimestampAttribute*>(value)->seconds);
                    },
                .form = UnixTimestampAttribute::form};
    }
};
