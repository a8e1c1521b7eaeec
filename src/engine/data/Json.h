#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// One thing that a reader found wrong, with its place: "all, row 3 (id 12): price: a number is expected".
struct JsonFault {
    std::string place;
    std::string message;
    // The outermost list that it lies in, and the item there, for those who go on without that item.
    const void* list = nullptr;
    std::size_t item = 0;

    std::string Text() const { return place.empty() ? message : place + ": " + message; }
};

// What a reader of records does beyond the ordinary. The ordinary: a missing member keeps its first value, an
// unknown one is ignored, null means the first value, and a wrong one is named with its place.
struct JsonRules {
    std::vector<JsonFault>* faults =
        nullptr;                  // Gathers all faults; without it the first one ends the reading.
    bool unknownIsFault = false;  // For our own content, where it is a slip of the pen.
    bool textIsNumber = false;    // Tables: a number and its text stand for each other.
    bool mayComment = false;      // Sources of our own content; files from elsewhere have no comments.
    // Templates: finds the node that a reference names.
    std::function<void*(std::string_view path)> findNode;
};

// Thrown by readers without a list of faults.
class JsonError : public std::runtime_error {
public:
    explicit JsonError(const JsonFault& fault) : std::runtime_error(fault.Text()) {}
};

namespace Json {

// Fills a record, list or map from a text, walking its FIELDS. What was there and isn't named stays; a list
// that is named is replaced. A text that is cut or no JSON always throws, with line and column, so that half
// a file is never taken for a whole one: read into a new value what must not replace the old one by halves.
void Read(std::string_view text, void* value, const ValueType& type, const JsonRules& rules = {});
template <class T>
T Read(std::string_view text, const JsonRules& rules = {}) {
    T value{};
    Read(text, &value, TypeOf<T>(), rules);
    return value;
}

// What a writer does beyond the ordinary.
struct Form {
    bool emptyTextIsNull = false;  // For readers that tell no text from an empty one.
};

// Writes it in the order of its FIELDS, without blanks. 64-bit numbers stay exact.
std::string Write(const void* value, const ValueType& type, const Form& form = {});
template <class T>
std::string Write(const T& value, const Form& form = {}) {
    return Write(&value, TypeOf<T>(), form);
}

}  // namespace Json
