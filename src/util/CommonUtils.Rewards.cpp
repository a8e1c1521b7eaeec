/*
 * Turns reward, number and image texts into values, and draws different random numbers. The
 * parsers treat faulty text differently: ConvertString2CommonResData and StringToInt log it and
 * return an empty list or 0, while RewardStringToData and Parse2Res let the exception reach their
 * caller.
 */
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "assets/ResourcesManager.h"
#include "engine/system/Program.h"
#include "storage/resources/ResData.h"
#include "util/CommonUtils.h"
#include "util/StringUtils.h"
#include "util/TavikUtils.h"
#include "util/formats/RandomSource.h"

std::vector<ResData> CommonUtils::ConvertString2CommonResData(const std::string& text, char first_layer,
                                                              char second_layer) {
    if (text.empty()) return {};
    // The list lives inside the try, so one faulty item discards the whole reward instead of
    // handing out a part of it.
    try {
        std::vector<ResData> rewards;
        for (const std::string& item : StringUtils::Split(text, first_layer)) {
            const auto parts = StringUtils::Split(item, second_layer);
            ResData reward{StringUtils::Parse<int>(parts[0])};
            reward.num.Init(parts.size() > 1 ? parts[1] : "");
            rewards.push_back(reward);
        }
        return rewards;
    } catch (const std::exception& error) {
        LogError(fmt::format("reward \"{}\": {}", text, error.what()));
        return {};
    }
}

CommonUtils::Amounts CommonUtils::RewardStringToData(const std::string& text, char splitChar1,
                                                     char splitChar2) {
    Amounts rewards;
    for (const std::string& item : StringUtils::Split(text, splitChar1)) {
        const auto parts = StringUtils::Split(item, splitChar2);
        const int id = StringUtils::Parse<int>(parts[0]);
        // The id is read before this check, so one that isn't a number throws even in an item that
        // would be skipped for its count of parts.
        if (id == -1 || parts.size() < 2 || parts.size() > 3) continue;
        int amount = StringUtils::Parse<int>(parts[1]);
        // With a cap the smaller number counts: "201,100,50" gives 50.
        if (parts.size() == 3) amount = std::min(amount, StringUtils::Parse<int>(parts[2]));

        // A repeated id keeps its first place but takes the last amount; nothing is added up.
        // "201,100#101,5#201,30" gives 201 with 30, then 101 with 5.
        const auto known = std::ranges::find(rewards, id, &Amounts::value_type::first);
        if (known == rewards.end())
            rewards.emplace_back(id, amount);
        else
            known->second = amount;
    }
    return rewards;
}

int CommonUtils::StringToInt(const std::string& text) {
    // Empty text counts as 0 without an error line; other unreadable text gives 0 too, but is
    // logged.
    if (text.empty()) return 0;
    try {
        return StringUtils::Parse<int>(text);
    } catch (const std::exception& error) {
        TavikUtils::LogError(error, "StringToInt");
        return 0;
    }
}

std::vector<int> CommonUtils::StringToIntList(const std::string& text) {
    return StringUtils::StringToIntList(text);
}

CommonUtils::ResImage CommonUtils::Parse2Res(const std::string& text, char split) {
    const auto parts = StringUtils::Split(text, split);
    // Text without the separator makes at() throw std::out_of_range; parts after the second are
    // ignored.
    return {parts.at(0), parts.at(1)};
}

const Sprite* CommonUtils::GetRewardImage(const std::string& image) {
    return ResourcesManager::Instance().GetSpriteVariant("UICommonAtlas", image);
}

// A run without a window draws the same each time, so that it can be repeated.
RandomSource& CommonUtils::GetRandomer() {
    static RandomSource source(Program::Started().headless ? 0 : std::uint64_t(GetCurTime() % 1000));
    return source;
}

// Each of the last `count` numbers of the range brings in a number up to itself, or itself where that one is
// there already: so all are different after `count` draws.
std::vector<int> CommonUtils::GenerateRandom(int count, int min, int max) {
    const std::int64_t values = std::int64_t(max) - min;
    // An empty range is refused even for a count of 0. A count as large as the range is allowed
    // and gives each number once.
    if (values <= 0 || count < 0 || count > values)
        throw std::out_of_range(
            fmt::format("Range {} to {} ({} values), or count {} is illegal", min, max, values, count));
    static RandomSource source{std::uint64_t(GetUTCTime())};  // Others draw on undisturbed.
    std::vector<int> numbers;
    // For 3 numbers from 0 to 9, last runs through 7, 8 and 9. If 3 is drawn in the first two
    // rounds, the second adds 8 instead. That can't be there yet, as earlier rounds add nothing
    // above 7.
    for (int last = max - count; last < max; ++last) {
        const int drawn = min + source.Draw(last - min + 1);
        const bool isThere = std::ranges::find(numbers, drawn) != numbers.end();
        numbers.push_back(isThere ? last : drawn);
    }
    return numbers;
}
