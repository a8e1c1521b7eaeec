#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "assets/ResourcesManager.h"
#include "storage/resources/ResData.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "tilegame/progression/formats/RandomSource.h"

namespace {

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == separator)
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

int ParseInt(std::string_view text) {
    int number = 0;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || rest != end) throw std::invalid_argument("not a number: " + std::string(text));
    return number;
}

}  // namespace

std::vector<ResData> CommonUtils::ConvertString2CommonResData(const std::string& text, char first_layer,
                                                              char second_layer) {
    if (text.empty()) return {};
    try {
        std::vector<ResData> rewards;
        for (const std::string& item : Split(text, first_layer)) {
            const auto parts = Split(item, second_layer);
            ResData reward;
            reward.id = ParseInt(parts[0]);
            reward.num.Init(parts.at(1));
            rewards.push_back(reward);
        }
        return rewards;
    } catch (const std::exception& error) {
        LogError(error.what());
        return {};
    }
}

std::map<int, int> CommonUtils::RewardStringToData(const std::string& text, char splitChar1, char splitChar2) {
    std::map<int, int> rewards;
    for (const std::string& item : Split(text, splitChar1)) {
        const auto parts = Split(item, splitChar2);
        const int id = ParseInt(parts[0]);
        if (id == -1 || parts.size() < 2 || parts.size() > 3) continue;
        const int amount = ParseInt(parts[1]);
        rewards[id] = parts.size() == 3 ? std::min(amount, ParseInt(parts[2])) : amount;
    }
    return rewards;
}

int CommonUtils::StringToInt(const std::string& text) {
    if (text.empty()) return 0;
    try {
        return ParseInt(text);
    } catch (const std::exception& error) {
        LogError(error.what());
        return 0;
    }
}

std::vector<int> CommonUtils::StringToIntList(const std::string& text) {
    std::vector<int> numbers;
    for (const std::string& part : Split(text, ',')) numbers.push_back(StringToInt(part));
    return numbers;
}

CommonUtils::ResImage CommonUtils::Parse2Res(const std::string& text, char split) {
    const auto parts = Split(text, split);
    return {parts.at(0), parts.at(1)};
}

const Sprite* CommonUtils::GetRewardImage(const std::string& image) {
    return ResourcesManager::Instance().GetSpriteVariant("UICommonAtlas", image);
}

RandomSource& CommonUtils::GetRandomer() {
    static RandomSource source{std::uint64_t(GetCurTime() % 1000)};
    return source;
}

// Floyd's way: each of the last `count` numbers comes in, or, where it is there already, the last one so far.
std::vector<int> CommonUtils::GenerateRandom(int count, int min, int max) {
    if (min >= max || count < 0 || count > max - min)
        throw std::out_of_range(fmt::format("Range {} to {} ({} values), or count {} is illegal", min, max,
                                            std::int64_t(max) - min, count));
    static RandomSource source{std::uint64_t(GetUTCTime())};
    std::vector<int> numbers;
    for (int last = max - count; last < max; ++last) {
        const int drawn = min + source.Draw(last - min + 1);
        const bool isThere = std::ranges::find(numbers, drawn) != numbers.end();
        numbers.push_back(isThere ? last : drawn);
    }
    return numbers;
}
