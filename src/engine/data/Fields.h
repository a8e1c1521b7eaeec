#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/data/ForEach.h"

// Data is declared once: FIELDS names the members of a record, and every reader, writer, check and
// inspector walks the plain table that it makes.
//
//     struct LevelConfigJson {
//         int id = 0;
//         std::string randomState;
//         FIELDS(LevelConfigJson, id, randomState)
//     };

struct ValueType;
class CopiedObjects;

// One member of a record: its name in files, its type, and the way from the record to it.
struct Field {
    std::string_view name;
    const ValueType* type;
    void* (*at)(void* record);

    const void* In(const void* record) const { return at(const_cast<void*>(record)); }
};

// What a reader must know of a type to fill, write or compare its values without knowing it in C++.
struct ValueType {
    enum class Kind { Bool, Int, Float, Text, Numbers, Named, Record, List, Map, Optional, Reference };

    Kind kind;
    int bytes = 0;  // Int and Float: the width. Int is signed unless isUnsigned.
    bool isUnsigned = false;
    int count = 0;  // Numbers: so many floats in a row, [x, y] in files.

    std::vector<Field> (*fields)() = nullptr;  // Record; ask FieldsOf, which makes the list once.

    // Named: a value that files state as a text of its own form, such as a colour or a name of an enum.
    bool (*fromText)(void* value, std::string_view text) = nullptr;
    std::string (*toText)(const void* value) = nullptr;
    std::string_view form;                     // What such a text is: "sprite", "colour"; empty for an enum,
    std::span<const std::string_view> values;  // whose names these are.

    // Text, where it names something else: `form` says what. All such names begin with the folder, which they
    // leave out.
    std::string_view folder;
    bool canBeEmpty = false;

    // List, Map, Optional: what they hold. Add appends an item, or makes the one of this key.
    const ValueType& (*item)() = nullptr;
    void (*clear)(void* container) = nullptr;
    void* (*add)(void* container, std::string_view key) = nullptr;
    std::size_t (*size)(const void* container) = nullptr;
    const void* (*at)(const void* container, std::size_t index, std::string_view* key) = nullptr;
    void (*remove)(void* list, std::size_t index) = nullptr;  // List.
    // Map: shows every entry in order. At would look for each one from the start.
    void (*each)(const void* map,
                 const std::function<void(std::string_view key, const void* item)>& show) = nullptr;
    bool addsTwice = false;  // Map: Add makes a second entry for a known key instead of giving the first.

    // Reference: a node or component of a template, found by its path. Filled by the template's loader.
    bool (*refer)(void* reference, void* sceneObject) = nullptr;
    // When its object was copied: lets the copy's reference lead to the copy of what the original's leads to.
    void (*redirect)(void* reference, const CopiedObjects& copies) = nullptr;

    // Takes over another value of the same type; none for types that can't be copied.
    void (*copy)(void* value, const void* from) = nullptr;

    const std::vector<Field>& FieldsOf() const;
};

// How to read and write values of T. Specialised for everything that a record may hold.
template <class T>
struct Describe;

template <class T>
const ValueType& TypeOf() {
    static const ValueType type = [] {
        ValueType type = Describe<std::remove_cv_t<T>>::Make();
        if constexpr (std::is_copy_assignable_v<T>)
            type.copy = [](void* value, const void* from) {
                *static_cast<T*>(value) = *static_cast<const T*>(from);
            };
        return type;
    }();
    return type;
}

#define FIELDS(Class, ...) \
    static std::vector<Field> FieldsOf() { return {FOR_EACH(FIELD_ENTRY, Class, __VA_ARGS__)}; }
#define FIELD_ENTRY(Class, member)                \
    {#member, &TypeOf<decltype(Class::member)>(), \
     [](void* record) -> void* { return &static_cast<Class*>(record)->member; }},

// Names an enum's values for files, in their order: NAMES(ImageKind, Simple, Sliced, Tiled)
#define NAMES(Enum, ...)                                                                         \
    inline constexpr std::string_view Enum##Names[] = {FOR_EACH(NAME_ENTRY, Enum, __VA_ARGS__)}; \
    inline constexpr Enum Enum##Values[] = {FOR_EACH(VALUE_ENTRY, Enum, __VA_ARGS__)};           \
    template <>                                                                                  \
    struct Describe<Enum> : DescribeEnum<Enum, Enum##Names, Enum##Values> {};
#define NAME_ENTRY(Enum, value) #value,
#define VALUE_ENTRY(Enum, value) Enum::value,

// ---- What the types of members mean ----

template <>
struct Describe<bool> {
    static ValueType Make() { return {.kind = ValueType::Kind::Bool}; }
};

template <class T>
requires(std::is_integral_v<T>) struct Describe<T> {
    static ValueType Make() {
        return {.kind = ValueType::Kind::Int, .bytes = sizeof(T), .isUnsigned = std::is_unsigned_v<T>};
    }
};

template <class T>
requires(std::is_floating_point_v<T>) struct Describe<T> {
    static ValueType Make() { return {.kind = ValueType::Kind::Float, .bytes = sizeof(T)}; }
};

template <>
struct Describe<std::string> {
    static ValueType Make() { return {.kind = ValueType::Kind::Text}; }
};

template <class T>
requires requires { T::FieldsOf(); }
struct Describe<T> {
    static ValueType Make() { return {.kind = ValueType::Kind::Record, .fields = &T::FieldsOf}; }
};

template <class E, const auto& names, const auto& values>
struct DescribeEnum {
    static ValueType Make() {
        return {.kind = ValueType::Kind::Named,
                .fromText =
                    [](void* value, std::string_view text) {
                        for (std::size_t i = 0; i < std::size(names); ++i)
                            if (names[i] == text) return *static_cast<E*>(value) = values[i], true;
                        return false;
                    },
                .toText =
                    [](const void* value) {
                        for (std::size_t i = 0; i < std::size(names); ++i)
                            if (values[i] == *static_cast<const E*>(value)) return std::string(names[i]);
                        return std::string();
                    },
                .values = names};
    }
};

template <class T>
struct Describe<std::vector<T>> {
    using List = std::vector<T>;
    static ValueType Make() {
        return {.kind = ValueType::Kind::List,
                .item = &TypeOf<T>,
                .clear = [](void* list) { static_cast<List*>(list)->clear(); },
                .add = [](void* list, std::string_view) -> void* {
                    return &static_cast<List*>(list)->emplace_back();
                },
                .size = [](const void* list) { return static_cast<const List*>(list)->size(); },
                .at = [](const void* list, std::size_t index, std::string_view*) -> const void* {
                    return &(*static_cast<const List*>(list))[index];
                },
                .remove =
                    [](void* list, std::size_t index) {
                        static_cast<List*>(list)->erase(static_cast<List*>(list)->begin() +
                                                        std::ptrdiff_t(index));
                    }};
    }
};

template <class T>
struct Describe<std::optional<T>> {
    using Optional = std::optional<T>;
    static ValueType Make() {
        return {.kind = ValueType::Kind::Optional,
                .item = &TypeOf<T>,
                .clear = [](void* value) { static_cast<Optional*>(value)->reset(); },
                .add = [](void* value, std::string_view) -> void* {
                    return &static_cast<Optional*>(value)->emplace();
                },
                .size = [](const void* value) -> std::size_t {
                    return static_cast<const Optional*>(value)->has_value();
                },
                .at = [](const void* value, std::size_t, std::string_view*) -> const void* {
                    return &**static_cast<const Optional*>(value);
                }};
    }
};

// Maps from names to values; also lists of such pairs, where a name may come twice.
template <class Map>
struct DescribeMap {
    static constexpr bool isList = requires(Map map) { map.emplace_back(); };

    static ValueType Make() {
        return {.kind = ValueType::Kind::Map,
                .item = &TypeOf<typename Map::value_type::second_type>,
                .clear = [](void* map) { static_cast<Map*>(map)->clear(); },
                .add = [](void* map, std::string_view key) -> void* {
                    if constexpr (isList) {
                        auto& entry = static_cast<Map*>(map)->emplace_back();
                        entry.first = key;
                        return &entry.second;
                    } else {
                        return &(*static_cast<Map*>(map))[std::string(key)];
                    }
                },
                .size = [](const void* map) { return static_cast<const Map*>(map)->size(); },
                .at = [](const void* map, std::size_t index, std::string_view* key) -> const void* {
                    const auto entry =
                        std::next(static_cast<const Map*>(map)->begin(), std::ptrdiff_t(index));
                    *key = entry->first;
                    return &entry->second;
                },
                .each =
                    [](const void* map, const std::function<void(std::string_view, const void*)>& show) {
                        for (const auto& [key, item] : *static_cast<const Map*>(map)) show(key, &item);
                    },
                .addsTwice = isList};
    }
};

// A list of named values in the order of the file, such as the sections of a table.
template <class T>
using NamedList = std::vector<std::pair<std::string, T>>;

template <class T>
struct Describe<NamedList<T>> : DescribeMap<NamedList<T>> {};
template <class T>
struct Describe<std::map<std::string, T>> : DescribeMap<std::map<std::string, T>> {};
