/*
 * Turns text into rewards, numbers and image pairs. The reward list and the number answer bad text
 * with a log entry and an empty result or 0, while Parse2Res lets the exception out to its caller.
 */
#include <fmt/format.h>

#include <stdexcept>

#include "network/TavikUtils.h"
#include "storage/resources/Reward.h"
#include "util/CommonUtils.h"
#include "util/StringUtils.h"

std::vector<ResData> CommonUtils::ConvertString2CommonResData(const std::string& text, char first_layer,
                                                              char second_layer) {
    if (text.empty()) return {};
    try {
        std::vector<ResData> rewards;
        // With ',' and ':' as separators, "3:5,7" gives resource 3 with the amount text "5", and
        // resource 7 with an empty one.
        for (const std::string& item : StringUtils::Split(text, first_layer)) {
            const auto parts = StringUtils::Split(item, second_layer);
            ResData reward = RewardOf(StringUtils::Parse<int>(parts[0]), 0);
            reward.num.Init(parts.size() > 1 ? parts[1] : "");
            reward.num.GenNum();
            rewards.push_back(reward);
        }
        return rewards;
    } catch (const std::exception& error) {
        LogError(fmt::format("reward \"{}\": {}", text, error.what()));
        // One bad item costs the whole list, also the rewards read before it.
        return {};
    }
}

int CommonUtils::StringToInt(const std::string& text) {
    if (text.empty()) return 0;
    try {
        return StringUtils::Parse<int>(text);
    } catch (const std::exception& error) {
        TavikUtils::LogError(error, "StringToInt");
        return 0;
    }
}

CommonUtils::ResImage CommonUtils::Parse2Res(const std::string& text, char split) {
    const auto parts = StringUtils::Split(text, split);
    // at() throws when the separator is missing; parts after the second are ignored.
    return {parts.at(0), parts.at(1)};
}
