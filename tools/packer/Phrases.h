#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

namespace packer {

// Japanese is written without blanks, and a line that ends inside a word is as hard to read as one in
// English. This marks where a phrase ends, with a blank of no width (U+200B): there, and nowhere else, a
// label begins a new line.
class Phrases {
public:
    // Reads what it knows about the language: content/phrases.json. Without that file nothing is marked.
    explicit Phrases(const std::filesystem::path& file);
    std::string Mark(const std::string& text) const;

private:
    class Characters;
    struct Knowledge {
        std::vector<std::string> whole;
        std::map<std::string, std::map<std::string, int>> weights;
        FIELDS(Knowledge, whole, weights)
    };

    bool MayEnd(const Characters& text, int begin, int end) const;
    bool EndsAt(const Characters& text, int place) const;
    bool IsInWord(std::string_view text, std::size_t place) const;

    Knowledge known_;
    int total_ = 0;  // Of all weights.
};

}  // namespace packer
