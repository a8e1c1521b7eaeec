/*
 * Makes inspector rows from the records of a save and takes typed text back into them. A part
 * tells its value by writing itself as JSON. A single value is read straight back into its part,
 * while a list or map is shown from one parsed copy, changed in a further copy and read through
 * its record. Amounts go by their own value instead. Rows refer to the parts and records
 * themselves, which have to outlive them.
 */
#include <fmt/format.h>

#include <algorithm>
#include <climits>
#include <cstdint>
#include <limits>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>

#include "debug/inspector/InspectorRow.h"
#include "storage/StorageBase.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageAmount.h"

using Json = nlohmann::ordered_json;

// The type of a part isn't known here, so its written text has to tell whether it is a number, a
// switch, a text, a list or a map.
static Json TextOf(const SavedPart& part) {
    std::string text;
    StorageWriter writer(text, true);
    part.Write(writer);
    return Json::parse(text);
}

// As somebody types it: texts without quotes.
static std::string Shown(const Json& value) {
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// The typed text as a value of the same kind as this one; none when it can't be read.
static std::optional<Json> Typed(const std::string& text, const Json& like) {
    // A text is taken as typed, without parsing: 12 stays "12" and true stays "true".
    if (like.is_string() || like.is_null()) return text;
    // The false turns exceptions off. Unreadable text then gives a discarded value, which is
    // neither boolean nor number, and so ends in none.
    const Json value = Json::parse(text, nullptr, false);
    if (like.is_boolean() ? value.is_boolean() : value.is_number()) return value;
    return {};
}

// ---- Single values ----

// A saved number doesn't tell its type. What doesn't fit stops at the end of one that does.
static bool TakeNumber(SavedPart& part, const Json& number) {
    if (number.is_number_float()) return part.Read({}, number.get<double>());
    if (number.is_number_unsigned()) {
        // From the largest end down, so the first one accepted is the closest. 5000000000 for a
        // signed 32-bit part is refused as it is, then as 4294967295, and is taken as 2147483647.
        // In the opposite order a 64-bit part would be cut short as well.
        for (const std::uint64_t end : {std::numeric_limits<std::uint64_t>::max(),
                                        std::uint64_t(std::numeric_limits<std::int64_t>::max()),
                                        std::uint64_t(std::numeric_limits<std::uint32_t>::max()),
                                        std::uint64_t(std::numeric_limits<std::int32_t>::max())})
            if (part.Read({}, std::min(number.get<std::uint64_t>(), end))) return true;
        return false;
    }
    // Negative numbers go the other way, from the lowest end up. For an unsigned part -5 is
    // refused twice and then taken as 0.
    for (const std::int64_t end : {std::numeric_limits<std::int64_t>::min(),
                                   std::int64_t(std::numeric_limits<std::int32_t>::min()), std::int64_t(0)})
        if (part.Read({}, std::max(number.get<std::int64_t>(), end))) return true;
    return false;
}

static void Take(SavedPart& part, const std::string& text, const Json& old) {
    const auto typed = Typed(text, old);
    if (!typed) return;
    const bool isTaken = typed->is_string()
                             ? part.Read({}, std::string_view(typed->get_ref<const std::string&>()))
                         : typed->is_boolean() ? part.Read({}, typed->get<bool>())
                                               : TakeNumber(part, *typed);
    // Text that couldn't be read or that the part refused has changed nothing, so it isn't
    // counted.
    if (isTaken) StorageManager::CountChange(true);
}

// ---- Lists and maps, which are read anew from their text ----

using Store = std::function<void(const Json& whole, const std::string& changed)>;

static InspectorRow OfText(std::string name, const std::shared_ptr<const Json>& whole,
                           const Json::json_pointer& at, const Store& store) {
    const Json& value = (*whole)[at];
    InspectorRow row{std::move(name)};
    if (value.is_structured()) {
        row.value = fmt::format("Count: {}", value.size());
        row.isList = true;
        // Looks the value up again through the pointer: using value in here would copy all of it
        // into the function. The parsed whole is shared by all rows below.
        row.parts = [=] {
            std::vector<InspectorRow> rows;
            // For a list the keys are its indices as text, "0", "1" and so on, which the pointer
            // accepts as well.
            for (const auto& [key, item] : (*whole)[at].items())
                rows.push_back(OfText(key, whole, at / key, store));
            return rows;
        };
        return row;
    }
    row.value = Shown(value);
    row.isSwitch = value.is_boolean();
    row.write = [=](const std::string& text) {
        const auto typed = Typed(text, (*whole)[at]);
        if (!typed) return;
        // The whole is shared and const, so the change goes into a copy.
        Json changed = *whole;
        changed[at] = *typed;
        // Climbs to the outermost key, since that is what gets replaced: for /7/stars/0 it ends at
        // /7 and passes on "7". The pointer isn't empty here, because the whole itself is a list
        // or map.
        Json::json_pointer top = at;
        while (!top.parent_pointer().empty()) top = top.parent_pointer();
        store(changed, top.back());
    };
    return row;
}

// Only the record of this key is replaced in a map; a list is read from its beginning.
static void Replace(SavedPart& part, StorageBase& record, const Json& whole, const std::string& changed) {
    if (part.InText() == SavedPart::Shape::List) part.Clear();
    // For a map just the changed key is kept, as in {"7": ...}. The text is then wrapped in the
    // part's name, because the record does the reading and finds the part by it.
    const Json text = part.InText() == SavedPart::Shape::List ? whole : Json{{changed, whole[changed]}};
    ReadStorage(Json{{std::string(part.Name()), text}}.dump(), record);
    StorageManager::CountChange(true);
}

// Coins and diamonds show as what the player has, not as the two numbers that the save holds for them.
static InspectorRow OfAmount(StorageAmount& amount) {
    return {.name = std::string(amount.Name()),
            .value = std::to_string(amount.GetValue()),
            .write = [&amount](const std::string& text) {
                const auto typed = Typed(text, amount.GetValue());
                // Limited while it is still a double, since converting one beyond the range of int
                // is undefined. -5 becomes 0, 3000000000 becomes 2147483647 and 2.7 becomes 2.
                if (typed) amount.SetValue(int(std::clamp<double>(typed->get<double>(), 0, INT_MAX)));
            }};
}

InspectorRow InspectorRow::Of(SavedPart& part, StorageBase& record) {
    // Asked before the test for a record, so that an amount shows as one value even if it is a
    // record too.
    if (auto* amount = dynamic_cast<StorageAmount*>(&part)) return OfAmount(*amount);
    if (auto* inner = dynamic_cast<StorageBase*>(&part)) return Of(*inner);
    const auto text = std::make_shared<const Json>(TextOf(part));
    if (text->is_structured()) {
        // Holds references to the part and its record and no copies, so the change reaches the
        // save itself.
        const auto store = [&](const Json& whole, const std::string& changed) {
            Replace(part, record, whole, changed);
        };
        return OfText(std::string(part.Name()), text, Json::json_pointer(), store);
    }
    return {.name = std::string(part.Name()),
            .value = Shown(*text),
            .isSwitch = text->is_boolean(),
            .write = [&part, text](const std::string& typed) { Take(part, typed, *text); }};
}

InspectorRow InspectorRow::Of(StorageBase& record) {
    // The parts are walked when somebody asks for them. Until then none of them has to write
    // itself as text.
    return {.name = std::string(record.Name()), .parts = [&] {
                std::vector<InspectorRow> rows;
                for (SavedPart* part = record.First(); part; part = part->Next())
                    rows.push_back(Of(*part, record));
                return rows;
            }};
}
