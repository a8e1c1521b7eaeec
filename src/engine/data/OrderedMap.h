#pragma once

#include <tsl/ordered_map.h>

#include <string>

#include "engine/data/Fields.h"

// Values by name that keep the order in which they came, in memory and in files.
template <class T>
using OrderedMap = tsl::ordered_map<std::string, T>;

template <class T>
struct Describe<OrderedMap<T>> {
    using Map = OrderedMap<T>;
    static ValueType Make() {
        return {.kind = ValueType::Kind::Map,
                .item = &TypeOf<T>,
                .clear = [](void* map) { static_cast<Map*>(map)->clear(); },
                .add = [](void* map, std::string_view key) -> void* {
                    return &(*static_cast<Map*>(map))[std::string(key)];
                },
                .size = [](const void* map) { return static_cast<const Map*>(map)->size(); },
                .at = [](const void* map, std::size_t index, std::string_view* key) -> const void* {
                    const auto entry = static_cast<const Map*>(map)->nth(index);
                    *key = entry->first;
                    return &entry->second;
                },
                .each = &ShowEntries<Map>};
    }
};
