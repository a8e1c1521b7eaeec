/*
 * Makes random choices, and turns numbers, sizes and texts into forms for display or comparison.
 * The functions keep no state and don't call one another. Chance comes from the caller's
 * RandomSource, whose state moves on with each draw.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <glib.h>
#include <openssl/evp.h>

#include <array>
#include <nlohmann/json.hpp>
#include <numeric>

#include "util/Utils.h"
#include "util/formats/RandomSource.h"

int Utils::RandomByWeight(const std::vector<int>& weights, RandomSource& random) {
    const int total = std::accumulate(weights.begin(), weights.end(), 0);
    int drawn = total > 0 ? random.Draw(total) : 0;
    // Takes weight after weight off the drawn number until it falls inside one. With 2, 0, 3 a
    // draw of 3 leaves 1 after the first two and lands on place 2. A weight of 0 is passed over,
    // as no draw is below it.
    for (std::size_t i = 0; i < weights.size(); ++i) {
        if (drawn < weights[i]) return int(i);
        drawn -= weights[i];
    }
    return 0;
}

std::vector<int> Utils::GetRandomList(int begin, int end, RandomSource& random) {
    std::vector<int> numbers;
    for (int number = begin; number <= end; ++number) numbers.push_back(number);
    for (std::size_t i = 0; i + 1 < numbers.size(); ++i)
        std::swap(numbers[i], numbers[i + std::size_t(random.Draw(int(numbers.size() - i - 1)))]);
    return numbers;
}

std::string Utils::FormatNumber(std::int64_t number) { return fmt::format("{}", fmt::group_digits(number)); }

std::string Utils::FormatSize(std::int64_t bytes) {
    constexpr double kilo = 1024, mega = 1024 * 1024;
    if (bytes <= 0) return "0K";
    // A few bytes would otherwise be rounded to "0.0K", as if there were nothing.
    if (double(bytes) < kilo / 10) return "0.1K";
    if (double(bytes) < mega) return fmt::format("{:.1f}K", double(bytes) / kilo);
    return fmt::format("{:.1f}M", double(bytes) / mega);
}

std::string Utils::Validate(std::string_view text) {
    std::string valid;
    const std::string whole(text);
    for (const char* at = whole.c_str(); *at; at = g_utf8_next_char(at)) {
        const gunichar sign = g_utf8_get_char_validated(at, -1);
        if (sign >= 0x110000) break;  // The rest is no text.
        switch (g_unichar_type(sign)) {
            // Line breaks and tabs are control signs and go too. So does the zero-width joiner, a
            // format sign, which leaves joined emoji as their single parts.
            case G_UNICODE_CONTROL:
            case G_UNICODE_FORMAT:
            case G_UNICODE_UNASSIGNED:
            case G_UNICODE_PRIVATE_USE:
            case G_UNICODE_SURROGATE:
                break;
            default:
                valid.append(at, std::size_t(g_utf8_next_char(at) - at));
        }
    }
    return valid;
}

std::string Utils::GetMD5Hash(std::string_view text) {
    std::array<unsigned char, 16> digest{};
    EVP_Digest(text.data(), text.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    return fmt::format("{:02X}", fmt::join(digest, ""));
}

std::string Utils::ConvertJsonString(std::string_view text) {
    // The ordered kind keeps names as the text has them; plain nlohmann::json would sort them.
    const auto value = nlohmann::ordered_json::parse(text);
    return value.is_null() ? std::string(text) : value.dump(4);
}
