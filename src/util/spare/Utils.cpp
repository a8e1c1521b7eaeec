/*
 * A collection of independent helpers for times, weighted chance, and the formatting and cleaning
 * of text. Clock times are in milliseconds and are divided by 1000 where seconds are wanted. The
 * weighted draw for maps rests on the one for lists, and ValidateEx rests on RemoveEmoji. Input
 * that can't be used throws in some helpers and gets a plain fallback in others, so callers must
 * look at each one.
 */
#include "util/Utils.h"

#include <fmt/format.h>
#include <glib.h>
#include <locale.h>
#include <monetary.h>
#include <openssl/evp.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numeric>
#include <stdexcept>

#include "engine/data/NumberIn.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "util/formats/RandomSource.h"
#include "util/formats/Utf8.h"

namespace {

bool CanBeSeen(gunichar character) {
    switch (g_unichar_type(character)) {
        // Line breaks and tabs are control characters, so they count as unseen too.
        case G_UNICODE_CONTROL:
        case G_UNICODE_FORMAT:
        case G_UNICODE_UNASSIGNED:
        case G_UNICODE_PRIVATE_USE:
        case G_UNICODE_SURROGATE:
            return false;
        default:
            return true;
    }
}

}  // namespace

// ---- Dates and times ----

std::int64_t Utils::TotalSeconds() { return std::llrint(double(Clock::WallTime()) / 1000); }

double Utils::Countdown(const DateTime& date) {
    // Seconds with their fraction, negative once the date has passed.
    return double(date.Milliseconds() - Clock::WallTime()) / 1000;
}

std::int64_t Utils::GetTomorrowTimestamp() {
    // The coming midnight in UTC, not in local time, in seconds.
    return DateTime::UtcNow().AddDays(1).Date().Milliseconds() / 1000;
}

std::string Utils::GetTimeStampDateString(std::int64_t milliseconds, std::string_view pattern) {
    const DateTime now = DateTime::UtcNow();
    // The distance of local time from UTC at this moment, which is then added to the given time,
    // whatever its date.
    const std::int64_t offset = now.ToLocal().Milliseconds() - now.Milliseconds();
    return DateTime::FromMilliseconds(milliseconds).AddMilliseconds(offset).Text(pattern);
}

std::uint64_t Utils::StringToPlayerId(std::string_view text) {
    if (text.starts_with("0x") || text.starts_with("0X")) text.remove_prefix(2);
    const auto number = NumberIn<std::uint64_t>(text, 16);
    if (!number) throw std::invalid_argument("not a player's number");
    // The text holds the number in base sixteen with the offset added, so it is taken off again.
    return *number - playerIdOffset;
}

void Utils::AmendBuildingRotation(SceneObject& object) {
    // Brings the turn into one round from 0 up to 360: -90 gives 270.
    const float turn = object.Turn() - std::floor(object.Turn() / 360) * 360;
    // Goes to the nearest quarter turn, with halves going down: 45 gives 0 and 46 gives 90. 350
    // gives 360, which the remainder makes 0.
    object.SetTurn(std::fmod(std::ceil(turn / 90 - 0.5f) * 90, 360.0f));
}

// ---- Chance and texts ----

int Utils::RandomByWeight(const std::vector<int>& weights, RandomSource& random) {
    const int total = std::accumulate(weights.begin(), weights.end(), 0);
    int drawn = total > 0 ? random.Draw(total) : 0;
    for (std::size_t i = 0; i < weights.size(); ++i) {
        // Each weight covers a stretch of the drawn number. With weights 2, 0, 3 a draw of 2
        // passes the first and becomes 0, passes the second, as 0 is not less than 0, and stops at
        // index 2.
        if (drawn < weights[i]) return int(i);
        drawn -= weights[i];
    }
    return 0;
}

int Utils::RandomByWeight(const std::map<int, int>& weights, RandomSource& random) {
    std::vector<int> ids, ofEach;
    for (const auto& [id, weight] : weights) {
        ids.push_back(id);
        ofEach.push_back(weight);
    }
    if (ids.empty()) return 0;
    const bool weighsAnything = std::reduce(ofEach.begin(), ofEach.end()) > 0;
    // Ids and weights were filled in step, so the drawn index fits both. When nothing has weight
    // the last id is taken, where the list version would give the first index.
    return weighsAnything ? ids[std::size_t(RandomByWeight(ofEach, random))] : ids.back();
}

// Groups by commas whatever the device's language: 1234567 gives "1,234,567".
std::string Utils::FormatNumber(std::int64_t number) { return fmt::format("{}", fmt::group_digits(number)); }

std::string Utils::FormatMoney(float amount) {
    // A locale of its own leaves the one of the whole program alone. It must be freed after use.
    locale_t habits = newlocale(LC_ALL_MASK, "", nullptr);
    if (!habits) habits = newlocale(LC_ALL_MASK, "C", nullptr);  // The device lacks what it is set to.
    std::array<char, 100> text{};
    strfmon_l(text.data(), text.size(), habits, "%.2n", double(amount));
    freelocale(habits);
    return text.data();
}

std::string Utils::FormatSize(std::int64_t bytes) {
    constexpr double kilo = 1024, mega = 1024 * 1024;
    if (bytes <= 0) return "0K";
    // Very small sizes would round to "0.0K", so they are raised to the least amount shown. From
    // here on 1536 gives "1.5K".
    if (double(bytes) < kilo / 10) return "0.1K";
    if (double(bytes) < mega) return fmt::format("{:.1f}K", double(bytes) / kilo);
    return fmt::format("{:.1f}M", double(bytes) / mega);
}

std::string Utils::Validate(std::string_view text) {
    std::string valid;
    while (!text.empty()) {
        const std::size_t length = Utf8::CharacterLength(text);
        // The length is checked first because GLib's reader needs a valid character.
        if (length > 0 && CanBeSeen(g_utf8_get_char(text.data()))) valid += text.substr(0, length);
        // At least one byte goes on each turn, so the loop ends, and reading resumes behind a
        // broken byte.
        text.remove_prefix(std::max<std::size_t>(length, 1));
    }
    return valid;
}

std::string Utils::RemoveEmoji(const std::string& text, const std::string& pattern) {
    GRegex* regex = g_regex_new(pattern.c_str(), {}, {}, nullptr);
    if (!regex) throw std::invalid_argument("not a regular expression: " + pattern);
    char* rest = g_regex_replace_literal(regex, text.c_str(), -1, 0, "", {}, nullptr);
    const std::string kept = rest ? rest : text;  // Nothing can be found in what is no UTF-8.
    // The result was copied into a string above, so GLib's own buffer can go.
    g_free(rest);
    g_regex_unref(regex);
    return kept;
}

// Digits and hearts are emoji only with a mark behind them, and a joiner holds several together.
std::string Utils::ValidateEx(const std::string& text) {
    // A bare "5" has the Emoji property but no mark behind it, so it stays.
    return RemoveEmoji(text, R"((\p{Emoji}\x{FE0F}\x{20E3}?|\p{Emoji_Presentation})\x{200D}?)");
}

// Whoever compares it knows the text in ASCII, with "?" for every other character.
std::string Utils::GetMD5Hash(std::string_view text) {
    std::string ascii;
    for (const unsigned char byte : text)
        if ((byte & 0xC0) != 0x80) ascii += byte < 0x80 ? char(byte) : '?';
    std::array<unsigned char, 16> digest{};
    EVP_Digest(ascii.data(), ascii.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    // Two capital hexadecimal digits for each of the 16 bytes, 32 in all.
    return fmt::format("{:02X}", fmt::join(digest, ""));
}

std::string Utils::ConvertJsonString(std::string_view text) {
    // Throws when the text is no JSON. The ordered kind keeps the keys in the order of the text.
    const auto value = nlohmann::ordered_json::parse(text);
    return value.is_null() ? std::string(text) : value.dump(4);
}
