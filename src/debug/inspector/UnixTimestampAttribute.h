#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/Fields.h"
#include "engine/data/NumberIn.h"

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
                        const auto seconds = NumberIn<std::int64_t>(text);
                        if (seconds) static_cast<UnixTimestampAttribute*>(value)->seconds = *seconds;
                        return seconds.has_value();
                    },
                .toText =
                    [](const void* value) {
                        return std::to_string(static_cast<const UnixTimestampAttribute*>(value)->seconds);
                    },
                .form = UnixTimestampAttribute::form};
    }
};
