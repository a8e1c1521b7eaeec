/*
 * Finds banned words in a text and covers them. SetWord stores each word with all its beginnings
 * in one shared map, and BannedAt walks that map letter by letter from a given position. Check and
 * Format try the positions in turn. Words and texts are both lowered before they meet, which makes
 * the letter case irrelevant.
 */
#include "network/spare/MaskWord.h"

#include <glib.h>

#include <map>
#include <memory>

namespace {

using Letters = std::u32string;

// Each banned word, with true, and each of its beginnings.
std::map<Letters, bool> wordDict;

std::shared_ptr<char> Own(char* text) { return {text, &g_free}; }

Letters LettersOf(std::string_view text) {
    // Invalid bytes are replaced first, because the walk below relies on well-formed UTF-8.
    const auto valid = Own(g_utf8_make_valid(text.data(), gssize(text.size())));
    Letters letters;
    for (const char* at = valid.get(); *at; at = g_utf8_next_char(at)) letters += g_utf8_get_char(at);
    return letters;
}

// Changes letter for letter, so the length stays the same; Format needs this to use positions in
// the lowered text for the original.
Letters Small(Letters letters) {
    for (char32_t& letter : letters) letter = g_unichar_tolower(letter);
    return letters;
}

// How many letters the longest banned word has that begins here; 0: none does.
std::size_t BannedAt(const Letters& text, std::size_t start) {
    std::size_t longest = 0;
    for (std::size_t length = 1; start + length <= text.size(); ++length) {
        const auto known = wordDict.find(text.substr(start, length));
        // Each beginning of a banned word is in the map, so once one is missing no longer word can
        // match.
        if (known == wordDict.end()) break;
        if (known->second) longest = length;
    }
    return longest;
}

}  // namespace

void MaskWord::SetWord(std::string_view word) {
    const Letters letters = Small(LettersOf(word));
    // An existing entry keeps its value: when "bad" is banned and "badge" is added, "bad" remains
    // a word of its own.
    for (std::size_t length = 1; length < letters.size(); ++length)
        wordDict.try_emplace(letters.substr(0, length), false);
    // Assigns rather than inserts, so what was only a beginning becomes a word.
    wordDict[letters] = true;
}

void MaskWord::SetWords(const std::vector<std::string>& words) {
    for (const std::string& word : words) SetWord(word);
}

bool MaskWord::Check(std::string_view text) {
    const Letters letters = Small(LettersOf(text));
    for (std::size_t start = 0; start < letters.size(); ++start)
        if (BannedAt(letters, start)) return false;
    return true;
}

std::string MaskWord::Format(std::string_view text, char mask) {
    Letters letters = LettersOf(text);
    const Letters small = Small(letters);
    for (std::size_t start = 0; start < letters.size();) {
        const std::size_t length = BannedAt(small, start);
        // With "bad" and "badge" banned, "Badges" becomes "*****s". A length of 0 replaces
        // nothing, and the step below then moves on by one letter.
        letters.replace(start, length, length, char32_t(mask));
        start += length ? length : 1;
    }
    const auto written = Own(g_ucs4_to_utf8(reinterpret_cast<const gunichar*>(letters.data()),
                                            glong(letters.size()), nullptr, nullptr, nullptr));
    return written.get();
}
