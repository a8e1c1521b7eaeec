#include "util/Utils.h"

#include <fmt/format.h>

#include "engine/data/Preferences.h"
#include "engine/time/Tween.h"
#include "util/RijndaelManager.h"
#include "util/StringUtils.h"
#include "util/formats/Base64.h"
#include "util/formats/RandomSource.h"

std::string Utils::PlayerIdToString(std::uint64_t playerId) {
    return fmt::format("{:x}", playerId + playerIdOffset);
}

void Utils::SaveToLocal(std::string_view key, std::string_view data) {
    Preferences::SetText(key, Base64::Encode(RijndaelManager::Instance().EncryptStringToBytes(data)));
}

std::string Utils::ReadFromLocal(std::string_view key, std::string_view defaultData) {
    if (!Preferences::Has(key)) return std::string(defaultData);
    return RijndaelManager::Instance().DecryptStringFromBytes(Base64::Decode(Preferences::GetText(key)));
}

std::vector<std::pair<std::string, std::string>> Utils::ParseQueryString(std::string_view text) {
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

std::vector<int> Utils::GetRandomList(int begin, int end, RandomSource& random) {
    std::vector<int> numbers;
    for (int number = begin; number <= end; ++number) numbers.push_back(number);
    for (std::size_t i = 0; i + 1 < numbers.size(); ++i)
        std::swap(numbers[i], numbers[i + std::size_t(random.Draw(int(numbers.size() - i - 1)))]);
    return numbers;
}

void Utils::GetADIDByPlatformAsync(AdvertisingIdAnswer answer) {
    Tween::DelayedCall(0, [answer = std::move(answer)] { answer("", false, "a desktop has none"); });
}
