/*
 * Turns JSON text into C++ values and back, led by the ValueType tables. Read hands a Reader to
 * nlohmann's event parser; each scalar or opening bracket asks Next for its target, Store converts
 * the scalars, and levels_ keeps one entry for each open container that is being filled. Parts
 * without a target are counted in skipping_ and passed over. A fault either joins the caller's
 * list, and reading goes on, or it ends the reading and Read throws it; broken JSON and too deep
 * nesting are thrown in both cases. Append does the writing, by recursion over the same tables.
 */
#include "engine/data/Json.h"
#include "engine/data/NumberIn.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <nlohmann/json.hpp>
#include <optional>
#include <unordered_map>

namespace {

using Kind = ValueType::Kind;

// Deeper files come from nobody who means well, and would exhaust the stack when they are freed.
constexpr std::size_t deepest = 200;

// A value without parts, as the file states it.
struct Scalar {
    // Whole says that the value has no fraction, not how it was written: 3.0 and 1e3 are Whole
    // too.
    enum class Kind { Bool, Whole, Fraction, Text };

    Kind kind;
    // Only a view, so whoever makes a Scalar keeps the text alive until Store has taken it.
    std::string_view text;  // As written; a text without its quotes.
    bool truth = false;
    bool isNegative = false;  // Whole: sign and size, since neither signed nor unsigned numbers hold all.
    std::uint64_t size = 0;
    // Set for whole numbers too, with their sign. Above 2^53 it may be rounded, so Int members go
    // by `size` instead.
    double number = 0;

    static Scalar Whole(bool isNegative, std::uint64_t size, std::string_view text) {
        return {Kind::Whole, text, false, isNegative, size, isNegative ? -double(size) : double(size)};
    }
    static Scalar Fraction(double number, std::string_view text) {
        const double size = std::abs(number);
        // 2^64 itself doesn't fit into `size`, so from there on a number stays a Fraction, and an
        // Int member refuses it as not whole.
        if (size == std::floor(size) && size < 0x1p64) return Whole(number < 0, std::uint64_t(size), text);
        return {Kind::Fraction, text, false, false, 0, number};
    }
};

// The number that a text stands for, if it is one from its first to its last letter.
std::optional<Scalar> ScalarIn(std::string_view text) {
    const bool isNegative = text.starts_with('-');
    // The digits after a minus are read as unsigned, so that large whole numbers keep every digit;
    // what fails here gets a second try as a double.
    if (const auto size = NumberIn<std::uint64_t>(text.substr(isNegative)))
        return Scalar::Whole(isNegative, *size, text);
    if (const auto number = NumberIn<double>(text); number && std::isfinite(*number))
        return Scalar::Fraction(*number, text);
    return {};
}

const char* Expected(const ValueType& type) {
    switch (type.kind) {
        case Kind::Bool:
            return "true or false is expected";
        case Kind::Int:
            return "a whole number is expected";
        case Kind::Float:
            return "a number is expected";
        case Kind::Numbers:
            return type.count == 2 ? "[x, y] is expected" : "[x, y, z] is expected";
        case Kind::List:
            return "a list is expected";
        case Kind::Record:
        case Kind::Map:
            return "named values in braces are expected";
        default:
            return "a text is expected";
    }
}

// Stores the value, or tells why it can't.
std::string Store(const Scalar& scalar, void* value, const ValueType& type, const JsonRules& rules) {
    const bool isText = scalar.kind == Scalar::Kind::Text;
    const bool isNumber = scalar.kind == Scalar::Kind::Whole || scalar.kind == Scalar::Kind::Fraction;
    if (isText && rules.textIsNumber && (type.kind == Kind::Int || type.kind == Kind::Float)) {
        // ScalarIn gives a Whole or a Fraction but no Text, so Store calls itself once at most.
        const auto number = ScalarIn(scalar.text);
        return number ? Store(*number, value, type, rules) : Expected(type);
    }
    switch (type.kind) {
        case Kind::Bool:
            if (scalar.kind != Scalar::Kind::Bool) break;
            *static_cast<bool*>(value) = scalar.truth;
            return {};
        case Kind::Int: {
            if (scalar.kind != Scalar::Kind::Whole) break;
            // For a signed Int of 4 bytes the shift is 64 - 32 + 1 = 33, which leaves 2147483647.
            // A negative number may be larger by one, down to -2147483648; an unsigned member
            // takes none but -0.
            const std::uint64_t highest = ~std::uint64_t(0) >> (64 - 8 * type.bytes + !type.isUnsigned);
            const std::uint64_t largest = !scalar.isNegative ? highest : type.isUnsigned ? 0 : highest + 1;
            if (scalar.size > largest) return fmt::format("{} is out of range", scalar.text);
            // Two's complement: -1 becomes all ones, and its lowest bytes mean -1 at every width.
            const std::uint64_t bits = scalar.isNegative ? 0 - scalar.size : scalar.size;
            std::memcpy(value, &bits, std::size_t(type.bytes));  // The lowest bytes come first.
            return {};
        }
        case Kind::Float:
            if (!isNumber) break;
            if (type.bytes == sizeof(double)) return *static_cast<double*>(value) = scalar.number, "";
            // Checked before the cast, which is undefined for a double beyond the range of float.
            if (std::abs(scalar.number) > std::numeric_limits<float>::max())
                return fmt::format("{} is out of range", scalar.text);
            *static_cast<float*>(value) = float(scalar.number);
            return {};
        case Kind::Text:
            // With textIsNumber a number fills a text as it was written: 1.50 becomes "1.50".
            if (!isText && !(isNumber && rules.textIsNumber)) break;
            *static_cast<std::string*>(value) = scalar.text;
            return {};
        case Kind::Named:
            if (!isText) break;
            return type.fromText(value, scalar.text) ? "" : fmt::format("\"{}\" is not known", scalar.text);
        case Kind::Reference: {
            if (!isText) break;
            // Without findNode the reference is left as it is, and that is no fault.
            if (!rules.findNode) return {};
            void* node = rules.findNode(scalar.text);
            if (!node) return fmt::format("there is no node \"{}\"", scalar.text);
            return type.refer(value, node) ? "" : fmt::format("node \"{}\" is of another kind", scalar.text);
        }
        default:
            break;
    }
    return Expected(type);
}

// Where the next value of the file belongs; nowhere, when nobody asked for it.
struct Target {
    void* value = nullptr;
    const ValueType* type = nullptr;
};

// A record, list or map that the reader is inside of.
struct Level {
    // Points into the container one level up, or at the root. That container grows only after this
    // level is closed, so the pointer stays good.
    void* value;
    const ValueType* type;
    std::size_t count = 0;                  // Values so far; the current one included.
    std::string key = {};                   // Of the current value.
    std::string id = {};                    // Of a record, to name it in faults.
    const std::vector<Field>* fields = {};  // Of a record, and where the current one stands among them.
    // The size of `fields` stands for an unknown name.
    std::size_t field = 0;
    // Holds places rather than pointers, since adding to the list may move its entries.
    std::unordered_map<std::string, std::size_t> entries = {};  // Of a map that would add a key twice.
};

// Takes the events of the parser and puts each value straight into its member: no tree is built, so a file
// with thousands of members takes time in proportion.
class Reader {
public:
    Reader(void* value, const ValueType& type, const JsonRules& rules) : root_{value, &type}, rules_(rules) {}

    // Set when the reading ended early.
    std::optional<JsonFault> end;
    // Where the parser failed, counted from 1. With 0, `end` keeps the place that it was given.
    std::size_t errorAt = 0;

    // Null empties an optional and leaves other members as they were. In a list, Next has already
    // added an item, which keeps its default value.
    bool null() {
        if (skipping_) return true;
        const Target target = Next(false);
        if (target.type && target.type->kind == Kind::Optional) target.type->clear(target.value);
        return true;
    }
    bool boolean(bool truth) { return Take({Scalar::Kind::Bool, truth ? "true" : "false", truth}); }
    bool number_integer(std::int64_t number) {
        const std::string text = std::to_string(number);
        // The size is 0 - number in unsigned arithmetic, because the lowest std::int64_t has no
        // positive counterpart.
        return Take(Scalar::Whole(number < 0, number < 0 ? 0 - std::uint64_t(number) : number, text));
    }
    bool number_unsigned(std::uint64_t number) {
        return Take(Scalar::Whole(false, number, std::to_string(number)));
    }
    bool number_float(double number, const std::string& text) { return Take(Scalar::Fraction(number, text)); }
    bool string(std::string& text) { return Take({Scalar::Kind::Text, text}); }
    bool binary(nlohmann::json::binary_t&) { return true; }

    bool start_object(std::size_t) { return Open(Kind::Record, Kind::Map); }
    bool start_array(std::size_t) { return Open(Kind::List, Kind::Numbers); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }

    bool key(std::string& name) {
        if (skipping_) return true;
        Level& level = levels_.back();
        level.key = name;
        ++level.count;
        if (level.type->kind != Kind::Record) return true;
        // Files name members in the order of the declaration, mostly: the next one is looked at first.
        const auto& fields = *level.fields;
        // Starts behind the last match and wraps around to that match itself, so names in declared
        // order take one comparison each and a repeated name is still found.
        for (std::size_t i = 1; i <= fields.size(); ++i) {
            const std::size_t place = (level.field + i) % fields.size();
            if (fields[place].name == name) return level.field = place, true;
        }
        // Inside gives no target for this place, so the value that follows is skipped, with all
        // its parts.
        level.field = fields.size();
        return !rules_.unknownIsFault || Fault("is not known here");
    }

    bool parse_error(std::size_t position, const std::string&, const nlohmann::json::exception& error) {
        // Keeps the heart of the parser's message: what stands behind "] " and " - " and before
        // the next "; ".
        std::string_view what = error.what();
        what.remove_prefix(std::min(what.find("] ") + 2, what.size()));
        if (const auto detail = what.find(" - "); detail != what.npos) what.remove_prefix(detail + 3);
        end = JsonFault{"", "no valid JSON: " + std::string(what.substr(0, what.find("; ")))};
        errorAt = position;
        return false;
    }

private:
    bool Take(const Scalar& scalar) {
        if (skipping_) return true;
        const Target target = Next(true);
        if (!target.type) return true;
        const std::string fault = Store(scalar, target.value, *target.type, rules_);
        if (!fault.empty()) return Fault(fault);
        // Kept for Place: a record's faults carry its id only when they come after it in the file.
        if (!levels_.empty() && levels_.back().key == "id") levels_.back().id = scalar.text;
        return true;
    }

    bool Open(Kind kind, Kind otherKind) {
        // Stands before the check for skipping, so skipped parts count towards the depth too. With
        // 200 containers open, the next one ends the reading, even where faults are collected.
        if (levels_.size() + skipping_ >= deepest) {
            end = JsonFault{Place(), "the values are nested too deeply"};
            return false;
        }
        if (skipping_) return ++skipping_, true;
        const Target target = Next(true);
        // From 1 on, each opening bracket adds one and each closing one takes one away. No Level
        // is pushed meanwhile, so at 0 the reader is back in the one that it left.
        if (!target.type) return skipping_ = 1, true;
        if (target.type->kind != kind && target.type->kind != otherKind)
            return skipping_ = 1, Fault(Expected(*target.type));

        Level level{target.value, target.type};
        if (kind == Kind::Record && target.type->kind == kind) {
            level.fields = &target.type->FieldsOf();
            // The last place, so that key begins its search at 0. Without fields this wraps
            // around, but then key's loop doesn't run and key sets the place to 0.
            level.field = level.fields->size() - 1;
        }
        // A list in the file replaces the old items, while records and maps keep what the file
        // doesn't name.
        if (target.type->kind == Kind::List) target.type->clear(target.value);
        if (target.type->addsTwice) {
            std::string_view key;
            // Entries from before the reading count as known. Of a name that is there twice,
            // emplace keeps the first place.
            for (std::size_t i = 0; i < target.type->size(target.value); ++i) {
                target.type->at(target.value, i, &key);
                level.entries.emplace(key, i);
            }
        }
        levels_.push_back(std::move(level));
        return true;
    }

    bool Close() {
        if (skipping_) return --skipping_, true;
        const ValueType& type = *levels_.back().type;
        // A third number for [x, y] is counted but not stored, so too many are noticed here as
        // well as too few.
        const bool isShort = type.kind == Kind::Numbers && levels_.back().count != std::size_t(type.count);
        levels_.pop_back();
        return !isShort || Fault(Expected(type));
    }

    // Steps on to where the next value goes. Optional ones are made, unless it is null.
    Target Next(bool makes) {
        // Must run once for each value, even a null or one of the wrong kind, since Inside counts
        // list items and makes room for them.
        Target target = root_;
        if (!levels_.empty()) target = Inside(levels_.back());
        // A loop, since an optional may hold another one. One that has a value is filled in place,
        // so a record in it keeps the members that the file leaves out.
        while (makes && target.type && target.type->kind == Kind::Optional) {
            void* optional = target.value;
            const ValueType& type = *target.type;
            target.value = type.size(optional) ? const_cast<void*>(type.at(optional, 0, nullptr))
                                               : type.add(optional, {});
            target.type = &type.item();
        }
        return target;
    }

    static Target Inside(Level& level) {
        // Stands for one float of a Numbers value, so that Store can treat it like any Float
        // member.
        static const ValueType number = Describe<float>::Make();
        const ValueType& type = *level.type;
        switch (type.kind) {
            case Kind::Record: {
                if (level.field >= level.fields->size()) return {};
                const Field& field = (*level.fields)[level.field];
                return {field.at(level.value), field.type};
            }
            case Kind::Numbers:
                if (++level.count > std::size_t(type.count)) return {};
                return {static_cast<float*>(level.value) + level.count - 1, &number};
            case Kind::List:
                ++level.count;
                return {type.add(level.value, {}), &type.item()};
            default:
                break;
        }
        if (type.addsTwice) {
            // A new name gets the present size as its place, which is where `add` puts it below. A
            // known one leads to its first entry, so a second mention fills the same item.
            const auto [entry, isNew] = level.entries.emplace(level.key, type.size(level.value));
            std::string_view key;
            if (!isNew) return {const_cast<void*>(type.at(level.value, entry->second, &key)), &type.item()};
        }
        return {type.add(level.value, level.key), &type.item()};
    }

    // Reports a fault of the current value; false when that ends the reading.
    bool Fault(std::string message) {
        JsonFault fault{Place(), std::move(message)};
        const auto isList = [](const Level& level) { return level.type->kind == Kind::List; };
        // Of nested lists the outermost is taken. Its item is counted from 0 here, while Place
        // counts rows from 1.
        if (const auto list = std::ranges::find_if(levels_, isList); list != levels_.end()) {
            fault.list = list->value;
            fault.item = list->count - 1;
        }
        // True lets the parser go on, so one reading can collect many faults.
        if (rules_.faults) return rules_.faults->push_back(std::move(fault)), true;
        end = std::move(fault);
        return false;
    }

    // "all, row 3 (id 12): price"
    std::string Place() const {
        // In the example the root's key gives "all", the list at its third item adds ", row 3"
        // with the id, and the key of the record in it follows after ": ". Between two records
        // stands a dot.
        std::string place;
        bool isAfterRow = false;
        for (std::size_t i = 0; i < levels_.size(); ++i) {
            const Level& level = levels_[i];
            if (level.type->kind == Kind::Numbers) break;
            if (level.type->kind == Kind::List) {
                place += fmt::format("{}row {}", place.empty() ? "" : ", ", level.count);
                // The id lies one level further in, with the record that is this row.
                if (i + 1 < levels_.size() && !levels_[i + 1].id.empty())
                    place += fmt::format(" (id {})", levels_[i + 1].id);
            } else if (!level.key.empty()) {
                place += place.empty() ? "" : isAfterRow ? ": " : ".";
                place += level.key;
            }
            isAfterRow = level.type->kind == Kind::List;
        }
        return place;
    }

    Target root_;
    const JsonRules& rules_;
    std::vector<Level> levels_;
    std::size_t skipping_ = 0;  // How deep the reader is inside something that nobody asked for.
};

std::string PlaceInText(std::string_view text, std::size_t position) {
    const std::string_view before = text.substr(0, position ? position - 1 : 0);
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    return fmt::format("line {}, column {}", line, before.size() - (before.rfind('\n') + 1) + 1);
}

std::string Quoted(const std::string& text) {
    // Bytes that aren't UTF-8 become replacement characters; by default dump would throw.
    return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

template <class T>
std::string Number(T number) {
    // JSON has no infinity or nan. T is the member's own type, so a float of 0.1 is written as 0.1
    // and not with the digits of its double.
    return std::isfinite(number) ? fmt::format("{}", number) : "null";
}

std::string WholeNumber(const void* value, const ValueType& type) {
    std::uint64_t bits = 0;
    std::memcpy(&bits, value, std::size_t(type.bytes));
    if (type.isUnsigned) return std::to_string(bits);
    const int unused = 64 - 8 * type.bytes;
    // Moves the sign bit to the top and back, which spreads it: a 1-byte -1 is loaded as 255, goes
    // up by 56 bits and comes down as -1.
    return std::to_string(std::int64_t(bits << unused) >> unused);
}

// Only records leave such values out. In a list or map their place must be kept, so Append writes
// null there.
bool IsLeftOut(const void* value, const ValueType& type) {
    return type.kind == Kind::Reference || (type.kind == Kind::Optional && !type.size(value));
}

void Append(std::string& text, const void* value, const ValueType& type, const Json::Form& form) {
    std::string_view key;
    switch (type.kind) {
        case Kind::Bool:
            text += *static_cast<const bool*>(value) ? "true" : "false";
            break;
        case Kind::Int:
            text += WholeNumber(value, type);
            break;
        case Kind::Float:
            text += type.bytes == sizeof(double) ? Number(*static_cast<const double*>(value))
                                                 : Number(*static_cast<const float*>(value));
            break;
        case Kind::Text:
            if (form.emptyTextIsNull && static_cast<const std::string*>(value)->empty())
                text += "null";
            else
                text += Quoted(*static_cast<const std::string*>(value));
            break;
        case Kind::Named:
            text += Quoted(type.toText(value));
            break;
        case Kind::Numbers:
            for (int i = 0; i < type.count; ++i)
                text += (i ? "," : "[") + Number(static_cast<const float*>(value)[i]);
            text += ']';
            break;
        case Kind::Record: {
            // The exchange gives the brace before the first member and a comma before each later
            // one. A brace that is still here at the end means that nothing was written.
            char before = '{';
            for (const Field& field : type.FieldsOf()) {
                if (IsLeftOut(field.In(value), *field.type)) continue;
                text += std::exchange(before, ',');
                text += fmt::format("\"{}\":", field.name);
                Append(text, field.In(value), *field.type, form);
            }
            text += before == '{' ? "{}" : "}";
            break;
        }
        case Kind::List:
            text += '[';
            for (std::size_t i = 0; i < type.size(value); ++i) {
                if (i) text += ',';
                Append(text, type.at(value, i, &key), type.item(), form);
            }
            text += ']';
            break;
        case Kind::Map: {
            char before = '{';
            type.each(value, [&](std::string_view name, const void* item) {
                text += std::exchange(before, ',');
                text += Quoted(std::string(name)) + ':';
                Append(text, item, type.item(), form);
            });
            text += before == '{' ? "{}" : "}";
            break;
        }
        case Kind::Optional:
            if (!type.size(value))
                text += "null";
            else
                Append(text, type.at(value, 0, &key), type.item(), form);
            break;
        case Kind::Reference:
            text += "null";
            break;
    }
}

}  // namespace

namespace Json {

void Read(std::string_view text, void* value, const ValueType& type, const JsonRules& rules) {
    // Values go straight into their members, so what was read before a fault stays there when this
    // throws.
    Reader reader(value, type, rules);
    // The `true` makes the parser insist that the text ends after the value.
    nlohmann::json::sax_parse(text.begin(), text.end(), &reader, nlohmann::json::input_format_t::json, true,
                              rules.mayComment);
    // Collected faults don't set `end`: a caller who passes a list has to look into it after a
    // normal return.
    if (!reader.end) return;
    if (reader.errorAt) reader.end->place = PlaceInText(text, reader.errorAt);
    throw JsonError(*reader.end);
}

std::string Write(const void* value, const ValueType& type, const Form& form) {
    std::string text;
    Append(text, value, type, form);
    return text;
}

}  // namespace Json
