/*
 * Gives player numbers their outward form, keeps enciphered preferences, and serves smaller needs
 * such as query strings and the turn of buildings. PlayerIdToString and StringToPlayerId mirror
 * each other, as do SaveToLocal and ReadFromLocal. A change to one side of a pair needs the same
 * on the other, or what was stored or told earlier can't be read.
 */
#include "util/Utils.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/data/Preferences.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"
#include "util/RijndaelManager.h"
#include "util/StringUtils.h"
#include "util/formats/Base64.h"

namespace {

// Players know their number by it, so it never changes.
constexpr std::uint64_t playerIdOffset = 11715540;

}  // namespace

std::string Utils::PlayerIdToString(std::uint64_t playerId) {
    // Hexadecimal after the offset is added: player 1 becomes "b2c3d5".
    return fmt::format("{:x}", playerId + playerIdOffset);
}

std::uint64_t Utils::StringToPlayerId(std::string_view text) {
    if (text.starts_with("0x") || text.starts_with("0X")) text.remove_prefix(2);
    std::uint64_t number = 0;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number, 16);
    // from_chars stops quietly at the first sign that is no digit, so the end is compared too:
    // "b2c3d5 " with a blank behind it is refused.
    if (error != std::errc() || rest != end) throw std::invalid_argument("not a player's number");
    return number - playerIdOffset;
}

void Utils::SaveToLocal(std::string_view key, std::string_view data) {
    Preferences::SetText(key, Base64::Encode(RijndaelManager::Instance().EncryptStringToBytes(data)));
}

std::string Utils::ReadFromLocal(std::string_view key, std::string_view defaultData) {
    if (!Preferences::Has(key)) return std::string(defaultData);
    // Undoes SaveToLocal in reverse order, Base64 first. The default stands in only for a missing
    // key, never for a value that fails to decode.
    return RijndaelManager::Instance().DecryptStringFromBytes(Base64::Decode(Preferences::GetText(key)));
}

std::vector<std::pair<std::string, std::string>> Utils::ParseQueryString(std::string_view text) {
    // A text without "?" is read from its start, so a bare query will do as well.
    if (const std::size_t mark = text.find('?'); mark != text.npos) text.remove_prefix(mark + 1);
    std::vector<std::pair<std::string, std::string>> pairs;
    for (const std::string& item : StringUtils::Split(text, '&')) {
        const auto parts = StringUtils::Split(item, '=');
        pairs.emplace_back(parts[0], parts.size() == 2 ? parts[1] : "");
    }
    return pairs;
}

bool Utils::IsDiskFull(std::error_code error) {
    return error == std::errc::no_space_on_device ||
           error == std::error_code(EDQUOT, std::generic_category());
}

void Utils::GetADIDByPlatformAsync(AdvertisingIdAnswer answer) {
    Tween::DelayedCall(0, [answer = std::move(answer)] { answer("", false, "a desktop has none"); });
}

void Utils::AmendBuildingRotation(SceneObject& object) {
    // Brings the angle into one full turn first, so -90 becomes 270.
    const float turn = object.Turn() - std::floor(object.Turn() / 360) * 360;
    // Halves go down: 45 becomes 0 and 46 becomes 90. 350 is rounded to 360, which fmod takes back
    // to 0.
    object.SetTurn(std::fmod(std::ceil(turn / 90 - 0.5f) * 90, 360.0f));
}
