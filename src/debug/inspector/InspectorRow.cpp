/*
 * Makes inspector rows from values in memory and from scene objects. A ValueType tells how the
 * bytes at an address are to be read, and Of picks a helper by its kind; helpers for records,
 * lists and the like call Of again for what is inside. Rows carry functions that read parts or
 * write text straight to that address. They hold addresses and references to types, so a row is
 * good only as long as the value it was made from.
 */
#include "debug/inspector/InspectorRow.h"

#include <fmt/format.h>

#include <charconv>
#include <cstdint>
#include <limits>
#include <map>

#include "debug/inspector/UnixTimestampAttribute.h"
#include "engine/objects/SceneObject.h"
#include "network/DeviceHelper.h"
#include "util/Utils.h"

using Kind = ValueType::Kind;

namespace {

// Numbers too large for their type stop at its end.
template <class Number>
void Read(std::string_view text, Number& value) {
    const bool isNegative = text.starts_with('-');
    // from_chars takes no minus for unsigned numbers. Without it the rest is still checked, so
    // "-5" gives 0 and "-x" changes nothing.
    if (std::is_unsigned_v<Number> && isNegative) text.remove_prefix(1);
    Number read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // Text with anything left over, such as "12a", leaves the value as it was. A number that is
    // merely too large still ends at the end of the text and goes on to the next line.
    if (error == std::errc::invalid_argument || end != text.data() + text.size()) return;
    using Limits = std::numeric_limits<Number>;
    // 300 becomes 255 in an unsigned byte, and -300 becomes -128 in a signed one. For floating
    // point min() would be the smallest positive number, hence lowest().
    if (error == std::errc::result_out_of_range) read = isNegative ? Limits::lowest() : Limits::max();
    value = std::is_unsigned_v<Number> && isNegative ? Number{} : read;
}

// Calls back with the number in the type that it has.
template <class Call>
void WithNumber(void* value, const ValueType& type, const Call& call) {
    // The pointer passed in is null and carries nothing but the type; the number itself is reached
    // through value.
    const auto as = [&]<class T>(T*) { call(*static_cast<T*>(value)); };
    const auto either = [&]<class Signed, class Unsigned>(Signed* plain, Unsigned* positive) {
        if (type.isUnsigned)
            as(positive);
        else
            as(plain);
    };
    if (type.kind == Kind::Float) return type.bytes == 4 ? as((float*)nullptr) : as((double*)nullptr);
    if (type.bytes == 1) return either((std::int8_t*)nullptr, (std::uint8_t*)nullptr);
    if (type.bytes == 2) return either((std::int16_t*)nullptr, (std::uint16_t*)nullptr);
    if (type.bytes == 4) return either((std::int32_t*)nullptr, (std::uint32_t*)nullptr);
    // What remains has eight bytes.
    either((std::int64_t*)nullptr, (std::uint64_t*)nullptr);
}

InspectorRow OfNumber(std::string name, void* value, const ValueType& type) {
    InspectorRow row{std::move(name)};
    // The plus turns one-byte numbers into int, which would otherwise print as characters.
    WithNumber(value, type, [&](auto& number) { row.value = fmt::format("{}", +number); });
    // The address is copied, but the type is held by reference and has to outlive the row.
    row.write = [=, &type](const std::string& text) {
        WithNumber(value, type, [&](auto& number) { Read(text, number); });
    };
    return row;
}

InspectorRow OfSwitch(std::string name, bool& value) {
    return {.name = std::move(name),
            .value = value ? "true" : "false",
            .isSwitch = true,
            .write = [&value](const std::string& text) { value = text == "true"; }};
}

std::vector<InspectorRow> FieldsOf(void* record, const ValueType& type) {
    std::vector<InspectorRow> rows;
    // Each row points at the field inside the record, so writing to it changes the record itself.
    for (const Field& field : type.FieldsOf())
        rows.push_back(InspectorRow::Of(std::string(field.name), field.In(record), *field.type));
    return rows;
}

std::vector<InspectorRow> ItemsOf(void* container, const ValueType& type) {
    std::vector<InspectorRow> rows;
    const auto show = [&](std::string_view key, const void* item) {
        rows.push_back(InspectorRow::Of(std::string(key), item, type.item()));
    };
    // Containers that can walk themselves supply their own keys. The others are asked by index,
    // and the index becomes the name.
    if (type.each) {
        type.each(container, show);
    } else {
        for (std::size_t i = 0; i < type.size(container); ++i)
            show(std::to_string(i), type.at(container, i, nullptr));
    }
    return rows;
}

// Elsewhere others may hold a pointer to an item, which moves when the list grows.
bool IsPlain(const ValueType& type) { return type.kind <= Kind::Named; }

InspectorRow OfItems(std::string name, void* container, const ValueType& type) {
    InspectorRow row{.name = std::move(name),
                     .value = fmt::format("Count: {}", type.size(container)),
                     .isList = true,
                     .parts = [=, &type] { return ItemsOf(container, type); }};
    // Without resize the page offers no size to type, so such a list can be looked into but not
    // made longer or shorter here.
    if (type.kind != Kind::List || !IsPlain(type.item())) return row;
    row.resize = [=, &type](int size) {
        // Takes items from the end, so those that stay keep their index. A size below 0 empties
        // the list, and the second loop then has nothing to add.
        while (int(type.size(container)) > std::max(size, 0))
            type.remove(container, type.size(container) - 1);
        while (int(type.size(container)) < size) type.add(container, {});
    };
    return row;
}

InspectorRow OfOptional(std::string name, void* value, const ValueType& type) {
    // An empty one can only be filled. Once it is, the row is that of the value inside, with a way
    // to remove it.
    if (type.size(value) == 0)
        return {.name = std::move(name), .value = "null", .add = [=, &type] { type.add(value, {}); }};
    InspectorRow row = InspectorRow::Of(std::move(name), type.at(value, 0, nullptr), type.item());
    row.remove = [=, &type] { type.clear(value); };
    return row;
}

InspectorRow OfNumbers(std::string name, float* numbers, int count) {
    // One letter for each number: two floats show as x and y. There are names for four at most.
    constexpr std::string_view names = "xyzw";
    return {
        .name = std::move(name), .parts = [=] {
            std::vector<InspectorRow> rows;
            for (int i = 0; i < count; ++i)
                rows.push_back(InspectorRow::Of(std::string(names.substr(std::size_t(i), 1)), numbers[i]));
            return rows;
        }};
}

// The readable date can't be typed over. The seconds below it can, and the date follows when the
// row is made again.
InspectorRow OfMoment(const std::string& name, UnixTimestampAttribute& moment) {
    return {.name = fmt::format("{} [{}]", name, DeviceHelper::GetTimezone()),
            .value = Utils::ParseTime(moment.seconds).ToLocal().Text("MM/dd/yyyy HH:mm:ss"),
            .parts = [&moment] { return std::vector{InspectorRow::Of("Unix Time Stamp", moment.seconds)}; }};
}

}  // namespace

// Paths and ImGui identities both go by name, so names that repeat get a number: three parts
// called Star become Star, Star (2) and Star (3). The first keeps its name, because the count
// before it is 0.
std::vector<InspectorRow> InspectorRow::Parts() const {
    std::vector<InspectorRow> rows = parts ? parts() : std::vector<InspectorRow>();
    std::map<std::string, int> seen;
    for (InspectorRow& row : rows)
        if (const int before = seen[row.name]++) row.name += fmt::format(" ({})", before + 1);
    return rows;
}

InspectorRow InspectorRow::Of(std::string name, const void* constant, const ValueType& type) {
    void* value = const_cast<void*>(constant);  // Who looks at a table here may change it as well.
    switch (type.kind) {
        case Kind::Bool:
            return OfSwitch(std::move(name), *static_cast<bool*>(value));
        case Kind::Int:
        case Kind::Float:
            return OfNumber(std::move(name), value, type);
        case Kind::Text:
            return {.name = std::move(name),
                    .value = *static_cast<std::string*>(value),
                    .write = [=](const std::string& text) { *static_cast<std::string*>(value) = text; }};
        case Kind::Named:
            // Named types share one kind, so a moment is told by its form.
            if (type.form == UnixTimestampAttribute::form)
                return OfMoment(name, *static_cast<UnixTimestampAttribute*>(value));
            return {.name = std::move(name),
                    .value = type.toText(value),
                    .write = [=, &type](const std::string& text) { type.fromText(value, text); }};
        case Kind::Numbers:
            return OfNumbers(std::move(name), static_cast<float*>(value), type.count);
        case Kind::Record:
            return {.name = std::move(name), .parts = [=, &type] { return FieldsOf(value, type); }};
        case Kind::List:
        case Kind::Map:
            return OfItems(std::move(name), value, type);
        case Kind::Optional:
            return OfOptional(std::move(name), value, type);
        case Kind::Reference:
            // What a reference points to isn't followed; it shows as "-" and can't be written.
            break;
    }
    return {.name = std::move(name), .value = "-"};
}

// ---- What is on stage ----

static InspectorRow OfPlace(std::string name, Vec3 place, const std::function<void(Vec3)>& move) {
    // The setter takes a whole place, while the rows write single numbers. They therefore write
    // into this copy, which the functions share and keep alive.
    const auto kept = std::make_shared<Vec3>(place);
    InspectorRow row = InspectorRow::Of(std::move(name), *kept);
    row.parts = [kept, move, numbers = row.parts] {
        std::vector<InspectorRow> rows = numbers();
        for (InspectorRow& each : rows)
            each.write = [kept, move, write = each.write](const std::string& text) {
                write(text);
                move(*kept);
            };
        return rows;
    };
    return row;
}

static std::vector<InspectorRow> PartsOf(SceneObject& object) {
    std::vector<InspectorRow> rows;
    rows.push_back({.name = "active",
                    .value = object.IsActiveSelf() ? "true" : "false",
                    .isSwitch = true,
                    .write = [&](const std::string& text) { object.SetActive(text == "true"); }});
    rows.push_back(
        OfPlace("position", object.LocalPosition(), [&](Vec3 to) { object.SetLocalPosition(to); }));
    rows.push_back(OfPlace("scale", object.Scale(), [&](Vec3 to) { object.SetScale(to); }));
    for (const auto& component : object.Components()) {
        const ComponentType* type = ComponentType::Find(component->ClassName());
        InspectorRow row{std::string(component->ClassName())};
        // The cast to void* gives the start of the complete object, which is where its fields are
        // counted from. A pointer to a base class may lie elsewhere in it.
        if (type && type->fields)
            row = InspectorRow::Of(row.name, dynamic_cast<void*>(component.get()), *type->fields);
        // A component without described fields still appears, with its name alone.
        rows.push_back(std::move(row));
    }
    // Children come after the components in the same list. Where names repeat, Parts() tells them
    // apart.
    for (const auto& child : object.Children()) rows.push_back(InspectorRow::Of(*child));
    return rows;
}

InspectorRow InspectorRow::Of(SceneObject& object) {
    // The object is looked into when its row is opened, so a deep tree costs no more than what is
    // open of it.
    return {.name = object.name, .parts = [&] { return PartsOf(object); }};
}
