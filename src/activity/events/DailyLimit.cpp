/*
 * Keeps a limit by a time and a count. WithFirst stamps the time at the first use, WithLast when
 * the limit is full, setting the count back to 0 at once.
 */
#include "activity/events/DailyLimit.h"

#include <algorithm>

#include "util/CommonUtils.h"

bool DailyLimit::IsNextDay() const { return CommonUtils::IsTimeOverNextClock(since_, hour_); }

int DailyLimit::Left() const {
    // With a limit of 3 and 1 taken, 2 are left on a later day too; after the third, 0 until the
    // hour and then 3.
    if (begins_ == Begins::WithLast) return IsNextDay() ? std::max(limit_ - taken_, 0) : 0;
    return IsNextDay() ? limit_ : std::max(limit_ - taken_, 0);
}

std::string DailyLimit::TimeToNext() const {
    return CommonUtils::GetLeftTimeString(CommonUtils::TimeDiffToNextClock(since_, hour_));
}

void DailyLimit::Count() {
    if (begins_ == Begins::WithFirst && IsNextDay()) taken_ = 0;
    if (begins_ == Begins::WithFirst && taken_ == 0) since_ = CommonUtils::GetCurTime();
    taken_ += 1;
    if (begins_ == Begins::WithFirst || taken_ < limit_) return;
    since_ = CommonUtils::GetCurTime();
    taken_ = 0;
}
