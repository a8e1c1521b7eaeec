#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

class StorageBase;

// A plain value as a stored text has it. Whole numbers from 0 up come unsigned.
using StoredValue = std::variant<bool, std::int64_t, std::uint64_t, double, std::string_view>;

// Writes the saved tree as JSON without blanks, straight into a text. Whatever stands in memory, the text can
// be read again: bytes that are no UTF-8 become the replacement character, and numbers that are none become
// 0.
class StorageWriter {
public:
    // With nulls for the server, which wants to see every field; without them for the device.
    StorageWriter(std::string& text, bool withNulls) : withNulls(withNulls), text_(text) {}

    // A list or an object, until the bracket that ends it.
    void Open(char bracket);
    void Close(char bracket) { text_ += bracket; }
    // The name of the next value: a text, or a number of 32 or 64 bits.
    template <class K>
    void Key(const K& key);
    // A value of any type that a field can have.
    template <class T>
    void Add(const T& value);
    void AddNull();
    // Members of an object that are text already.
    void AddMembers(std::string_view text);

    const bool withNulls;

private:
    void Separate();
    template <class T>
    void AppendNumber(T number);
    void AppendText(std::string_view text);

    std::string& text_;
};

// Takes a stored value over, if it is of this type and not too large for it. Otherwise false, and nothing
// changes.
template <class T>
bool TakeStored(const StoredValue& stored, T& value);
// The key of a map, from the text that it has in files.
template <class K>
bool TakeKey(std::string_view text, K& key);

// Fills a new tree from its text. Fields that the text doesn't name keep their values, and a value that
// doesn't fit costs a line in the log and nothing else. False when the text is cut, no JSON, or holds no
// record of the tree: then nothing in there is worth having.
bool ReadStorage(std::string_view text, StorageBase& tree);
