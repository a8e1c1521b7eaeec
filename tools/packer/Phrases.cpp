/*
 * Cuts a text into characters and puts a U+200B at each place between two of them that MayEnd
 * accepts. MayEnd asks EndsAt, which sums weights from the file read in the constructor, and then
 * applies rules on Latin letters, signs, single characters and whole words. The rules count in
 * characters, while IsInWord searches in bytes; Characters translates between the two.
 */
#include "Phrases.h"

#include <algorithm>

#include "Sources.h"
#include "engine/data/Json.h"
#include "util/formats/Utf8.h"

namespace packer {

// A text by its characters.
class Phrases::Characters {
public:
    // Keeps only a view, so the text must outlive this object.
    explicit Characters(std::string_view text) : text(text) {
        // A character length of 0 still moves on by one byte, or the loop would never end.
        for (std::size_t at = 0; at < text.size();
             at += std::max<std::size_t>(Utf8::CharacterLength(text.substr(at)), 1))
            begins_.push_back(at);
        // The end of the text counts as one more begin: it limits the last character, and an empty
        // text has a count of 0.
        begins_.push_back(text.size());
    }
    int Count() const { return int(begins_.size()) - 1; }
    std::size_t Begin(int character) const { return begins_[std::size_t(character)]; }
    // Empty where the text doesn't reach so far.
    std::string_view Between(int from, int to) const {
        return from < 0 || to > Count() ? "" : text.substr(Begin(from), Begin(to) - Begin(from));
    }

    const std::string_view text;

private:
    std::vector<std::size_t> begins_;
};

namespace {

bool IsLatin(std::string_view character) { return character.size() == 1; }
bool IsSign(std::string_view character) {
    return std::string_view("、。！？…：」）").find(character) != std::string_view::npos;
}

}  // namespace

Phrases::Phrases(const std::filesystem::path& file) {
    if (!std::filesystem::exists(file)) return;
    known_ = Json::Read<Knowledge>(ReadJson(file));
    for (const auto& [group, weights] : known_.weights)
        for (const auto& [characters, weight] : weights) total_ += weight;
}

std::string Phrases::Mark(const std::string& text) const {
    const Characters characters(text);
    std::string marked;
    int begin = 0;
    for (int i = 1; i < characters.Count(); ++i) {
        if (!MayEnd(characters, begin, i)) continue;
        marked += characters.Between(begin, i);
        marked += "\u200B";
        begin = i;
    }
    return marked.append(characters.Between(begin, characters.Count()));
}

bool Phrases::MayEnd(const Characters& text, int begin, int end) const {
    const std::string_view last = text.Between(end - 1, end), next = text.Between(end, end + 1);
    if (IsLatin(last) && IsLatin(next)) return false;  // "%{NAME}" and the like.
    if (!EndsAt(text, end)) return false;
    // After a sign even a piece of one character may end, so this comes before the rules on
    // length.
    if (IsSign(last)) return true;
    // A single character belongs to its neighbours.
    const bool leavesOne =
        end + 1 == text.Count() || IsSign(text.Between(end + 1, end + 2)) || EndsAt(text, end + 1);
    return end - begin > 1 && !leavesOne && !IsInWord(text.text, text.Begin(end));
}

// What decides are the characters around the place, alone and together.
bool Phrases::EndsAt(const Characters& text, int place) const {
    static constexpr struct {
        const char* group;
        int from, to;  // Counted from the place.
    } neighbours[] = {{"UW1", -3, -2}, {"UW2", -2, -1}, {"UW3", -1, 0}, {"UW4", 0, 1}, {"UW5", 1, 2},
                      {"UW6", 2, 3},   {"BW1", -2, 0},  {"BW2", -1, 1}, {"BW3", 0, 2}, {"TW1", -3, 0},
                      {"TW2", -2, 1},  {"TW3", -1, 2},  {"TW4", 0, 3}};
    int sum = 0;
    for (const auto& [name, from, to] : neighbours) {
        const auto group = known_.weights.find(name);
        if (group == known_.weights.end()) continue;
        const auto weight = group->second.find(std::string(text.Between(place + from, place + to)));
        if (weight != group->second.end()) sum += weight->second;
    }
    // With a total of 1000 a sum of 501 is enough, 500 is not. Without weights, 0 > 0 is false and
    // no phrase ends.
    return sum * 2 > total_;
}

bool Phrases::IsInWord(std::string_view text, std::size_t place) const {
    // Starts so far back that a hit before the place must also reach past it. For a word of 6
    // bytes and place 9 it searches from 4: a hit there ends at 10, while one at 3 would end just
    // at 9.
    return std::ranges::any_of(known_.whole, [&](const std::string& word) {
        return text.find(word, place - std::min(place, word.size() - 1)) < place;
    });
}

}  // namespace packer
