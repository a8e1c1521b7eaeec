/*
 * Small helpers for time, countdown texts, random choice and animations. Those for time take
 * either the device's clock or the server's, as `local` says. The random ones draw from the source
 * that the caller passes in.
 */
#include "network/TavikUtils.h"

#include <fmt/format.h>

#include <cmath>

#include "core/timers/TimeScheduler.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"
#include "util/Utils.h"
#include "util/formats/ColumnText.h"
#include "util/formats/RandomSource.h"
#include "util/spare/CollectionExtensions.h"

bool TavikUtils::isPadSize() { return CommonUtils::IsLE_16_10(); }

std::int64_t TavikUtils::CurrentTimeMillis(bool local) {
    return local ? Clock::WallTime() : APIManager::Instance().GetServerTime();
}

std::int64_t TavikUtils::DateTime2Seconds(const DateTime& time) {
    // Rounds to the nearest second instead of cutting off: 1499 ms gives 1, 1500 ms gives 2.
    return std::llround(double(time.Milliseconds()) / 1000);
}

std::string TavikUtils::CountDown(std::int64_t endSeconds, bool& isCountEnd, const std::string& finishStr,
                                  bool local) {
    const std::int64_t left = endSeconds - ServerTimeSecond(local);
    // One second left still counts; at 0 or below the finish text is shown.
    isCountEnd = left < 1;
    return isCountEnd ? finishStr : displayTimeStr(left);
}

std::string TavikUtils::displayTimeStr(std::int64_t second) {
    if (second < 3600) return Utils::GetTimeString("%mm:%ss", second);
    if (second < 86400) return Utils::GetTimeString("%hh:%mm:%ss", second);
    // From a day on, minutes are dropped: 93600 seconds are 26 hours and give "1d 02h" before the
    // units are adapted, and exactly 86400 give "1d".
    const std::int64_t days = second / 86400, hours = second / 3600 % 24;
    return TimeUtils::InOwnUnits(fmt::format("{}d", days) +
                                 (hours == 0 ? "" : fmt::format(" {:02}h", hours)));
}

bool TavikUtils::IsSameDayWithToday(std::int64_t milliseconds) {
    return DateTime::FromMilliseconds(milliseconds).ToLocal().Date() == DateTime::Now().Date();
}

bool TavikUtils::IsSameDay(std::int64_t day1, std::int64_t day2) {
    // Compares the dates without ToLocal, unlike IsSameDayWithToday, so the two may put the day's
    // border at different hours.
    return DateTime::FromMilliseconds(day1).Date() == DateTime::FromMilliseconds(day2).Date();
}

int TavikUtils::RandomCountByStep(int start, int end, int randomSteps, RandomSource& random) {
    // Start and end are both candidates, even when the step doesn't meet the end: 10 to 27 by 5
    // offers 10, 15, 20, 25 and 27. A step of 0 or less leaves just the two ends.
    std::vector<int> counts = {start};
    if (randomSteps > 0)
        for (std::int64_t count = std::int64_t(start) + randomSteps; count < end; count += randomSteps)
            counts.push_back(int(count));
    counts.push_back(end);
    return IListExtensions::Random(counts, random);
}

int TavikUtils::RandomNumberByWeight(const std::vector<int>& randomWeights, RandomSource& random) {
    // Fewer than two weights leave no choice and give 0 without a draw. An empty list gives 0 too,
    // so callers must not take that as a valid index.
    return randomWeights.size() < 2 ? 0 : Utils::RandomByWeight(randomWeights, random);
}

int TavikUtils::RandomIndexByWeight(const std::vector<std::string>& randomWeights, RandomSource& random) {
    std::vector<int> weights;
    for (const std::string& weight : randomWeights) weights.push_back(ReadNumber(weight));
    return RandomNumberByWeight(weights, random);
}

std::string TavikUtils::FirstCharToUpper(const std::string& str) {
    return CommonUtils::FirstCharToUpper(str);
}

float TavikUtils::GetAnimTime(const Animator* animator, const std::string& clipName) {
    // Half a second stands in when the animator or the clip is missing.
    return animator && animator->Has(clipName) ? animator->Length(clipName) : 0.5f;
}

void TavikUtils::PlayAnim(Animator& animator, const std::string& animname,
                          std::function<void()> finishEvent) {
    animator.Play(animname);
    // The end is timed by the clip's length, not reported by the animator; with an unknown clip
    // `finishEvent` is due after the half second.
    TimeScheduler::Schedule(GetAnimTime(&animator, animname), std::move(finishEvent));
}
