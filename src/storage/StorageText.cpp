#include "storage/StorageText.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/data/NumberIn.h"
#include "storage/StorageBase.h"
#include "util/DebugUtil.h"
#include "util/formats/Utf8.h"

namespace {

bool IsPlain(char letter) { return letter >= ' ' && letter != '"' && letter != '\\'; }

}  // namespace

void StorageWriter::Separate() {
    if (text_.empty()) return;
    const char last = text_.back();
    if (last != '{' && last != '[' && last != ':') text_ += ',';
}

void StorageWriter::Open(char bracket) {
    Separate();
    text_ += bracket;
}

void StorageWriter::AddNull() {
    Separate();
    text_ += "null";
}

void StorageWriter::AddMembers(std::string_view text) {
    Separate();
    text_ += text;
}

template <class T>
void StorageWriter::AppendNumber(T number) {
    char digits[32];
    text_.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
}

// Nearly all texts are plain letters, which go over in one piece.
void StorageWriter::AppendText(std::string_view text) {
    text_ += '"';
    while (!text.empty()) {
        std::size_t plain = 0;
        while (plain < text.size() && IsPlain(text[plain])) ++plain;
        text_.append(text, 0, plain);
        text.remove_prefix(plain);
        if (text.empty()) break;

        const std::size_t length = Utf8::CharacterLength(text);
        if (length == 0) {
            text_ += Utf8::replacement;
        } else if (text[0] == '"' || text[0] == '\\') {
            text_ += '\\';
            text_ += text[0];
        } else if (length == 1 && text[0] < ' ') {
            constexpr char digits[] = "0123456789abcdef";
            text_ += "\\u00";
            text_ += digits[text[0] >> 4];
            text_ += digits[text[0] & 15];
        } else {
            text_.append(text, 0, length);
        }
        text.remove_prefix(std::max<std::size_t>(length, 1));
    }
    text_ += '"';
}

template <class T>
void StorageWriter::Add(const T& value) {
    Separate();
    if constexpr (std::is_same_v<T, std::string>)
        AppendText(value);
    else if constexpr (std::is_same_v<T, bool>)
        text_ += value ? "true" : "false";
    else if constexpr (std::is_floating_point_v<T>)
        AppendNumber(std::isfinite(value) ? value : T(0));
    else
        AppendNumber(value);
}

template <class K>
void StorageWriter::Key(const K& key) {
    Separate();
    if constexpr (std::is_integral_v<K>) {
        text_ += '"';
        AppendNumber(key);
        text_ += '"';
    } else {
        AppendText(key);
    }
    text_ += ':';
}

template void StorageWriter::Key(const int&);
template void StorageWriter::Key(const std::int64_t&);
template void StorageWriter::Key(const std::string&);
template void StorageWriter::Key(const std::string_view&);

template <class T>
bool TakeStored(const StoredValue& stored, T& value) {
    return std::visit(
        [&]<class S>(const S& given) {
            constexpr bool isNumber = !std::is_same_v<S, bool> && std::is_arithmetic_v<S>;
            if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) {
                if constexpr (std::is_same_v<S, bool> == std::is_same_v<T, bool> && !isNumber) {
                    value = given;
                    return true;
                }
            } else if constexpr (isNumber && std::is_floating_point_v<T>) {
                if (std::abs(double(given)) <= double(std::numeric_limits<T>::max())) {
                    value = T(given);
                    return true;
                }
            } else if constexpr (isNumber && std::is_integral_v<S>) {
                if (std::in_range<T>(given)) {
                    value = T(given);
                    return true;
                }
            }
            return false;
        },
        stored);
}

#define VALUE_TYPE(T)                           \
    template void StorageWriter::Add(const T&); \
    template bool TakeStored(const StoredValue&, T&);
VALUE_TYPE(bool)
VALUE_TYPE(int)
VALUE_TYPE(std::uint32_t)
VALUE_TYPE(std::int64_t)
VALUE_TYPE(std::uint64_t)
VALUE_TYPE(float)
VALUE_TYPE(double)
VALUE_TYPE(std::string)
#undef VALUE_TYPE

template <class K>
bool TakeKey(std::string_view text, K& key) {
    if constexpr (std::is_integral_v<K>) {
        const auto number = NumberIn<K>(text);
        if (number) key = *number;
        return number.has_value();
    } else {
        key = text;
        return true;
    }
}

template bool TakeKey(std::string_view, int&);
template bool TakeKey(std::string_view, std::int64_t&);
template bool TakeKey(std::string_view, std::string&);

namespace {

using Shape = SavedPart::Shape;

// A letter of the text that is parsed. Going on to the next one tells the reader how far the parser has come.
struct Letter {
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    const char* place;
    const char** reached;

    const char& operator*() const { return *place; }
    Letter& operator++() { return *reached = ++place, *this; }
    bool operator==(const Letter& other) const { return place == other.place; }
};

// Takes the events of the JSON parser and hands each value to the part of the tree that it belongs to.
class Reader {
public:
    explicit Reader(StorageBase& tree) : tree_(tree) {}

    bool holdsSomething = false;  // Of the tree.
    // The end of what was read last, or the letter after it: a number ends where the next letter belongs to
    // something else.
    const char* reached = nullptr;

    bool null() { return skipping_ || KnowsNext() || Refuse(reached); }
    bool boolean(bool value) { return Take(value, reached); }
    bool number_integer(std::int64_t value) { return Take(value, reached - 1); }
    bool number_unsigned(std::uint64_t value) { return Take(value, reached - 1); }
    bool number_float(double value, const std::string&) { return Take(value, reached - 1); }
    bool string(std::string& value) { return Take(std::string_view(value), reached); }
    bool binary(nlohmann::json::binary_t&) { return true; }
    bool key(std::string& name) {
        if (skipping_) return true;
        levels_.back().key = name;
        levels_.back().keyEnd = reached;
        return true;
    }
    bool start_object(std::size_t) { return Open(Shape::Object); }
    bool start_array(std::size_t) { return Open(Shape::List); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception&) { return false; }

private:
    struct Level {
        SavedPart* part;
        std::string key;               // Of the value that comes next,
        const char* keyEnd = nullptr;  // and where its name ends in the text.
    };

    bool Take(const StoredValue& value, const char* end) {
        return skipping_ || levels_.back().part->Read(levels_.back().key, value) || Refuse(end);
    }

    bool Open(Shape shape) {
        if (skipping_) return ++skipping_, true;
        SavedPart* part = levels_.empty() ? &tree_ : levels_.back().part->Open(levels_.back().key);
        if (part && part->InText() == shape) {
            holdsSomething |= !levels_.empty();
            levels_.push_back({part, {}});
            return true;
        }
        skipping_ = 1;
        return true;
    }

    bool Close() {
        if (skipping_) return --skipping_ || Refuse(reached);
        levels_.pop_back();
        return true;
    }

    // The record that the next value belongs to; none in lists and maps.
    StorageBase* Record() const { return dynamic_cast<StorageBase*>(levels_.back().part); }
    bool KnowsNext() const { return !Record() || Record()->Find(levels_.back().key); }

    // Nothing takes the value that ends here. Lists and maps know what they hold, and leave it out. A record
    // keeps it for the newer game that has written it; should that have a field of this name as well, it
    // reads both, and takes the one that it understands.
    bool Refuse(const char* end) {
        if (KnowsNext()) TellMisfit();
        const auto& [part, key, keyEnd] = levels_.back();
        if (Record()) Record()->Keep(key, {std::find(keyEnd, end, ':') + 1, end});
        return true;
    }

    void TellMisfit() const {
        std::string place;
        for (const Level& level : levels_) place += (place.empty() ? "" : ".") + level.key;
        DebugUtil::LogWarning("the save has a value at {0} that doesn't fit there", place);
    }

    StorageBase& tree_;
    std::vector<Level> levels_;
    std::size_t skipping_ = 0;  // How deep inside something that nobody asked for.
};

}  // namespace

bool ReadStorage(std::string_view text, StorageBase& tree) {
    const auto start = text.find_first_not_of(" \t\r\n");
    if (start == text.npos || text[start] != '{' || !nlohmann::json::accept(text)) return false;
    Reader reader(tree);
    nlohmann::json::sax_parse(Letter{text.data(), &reader.reached},
                              Letter{text.data() + text.size(), &reader.reached}, &reader);
    return reader.holdsSomething;
}
