/*
 * Settles how much a reward holds and how that amount reads. Init sets the ends of the range, and
 * GenNum draws a number and keeps it for Num. Until then Num gives min, so a range has to be drawn
 * before it is shown or given.
 */
#include "storage/resources/ResData.h"

#include <fmt/format.h>

#include <tuple>

#include "storage/CappedSum.h"
#include "storage/resources/ResourceId.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"
#include "util/formats/ColumnText.h"
#include "util/formats/RandomSource.h"

void ResNum::Init(const std::string& text) { std::tie(min, max) = ReadRange(text); }

int ResNum::GenNum() {
    // For "3,8" the span is 8 - 3 + 1 = 6, the count of numbers from 3 to 8. Equal ends need no
    // draw.
    return _num = min == max ? min : min + CommonUtils::GetRandomer().Draw(CappedSum(max - min, 1));
}

bool ResData::ShouldShowNum() const { return IsCounted() && ResourceId(id) != ResourceId::RemoveAd; }

std::string ResData::NumString(const std::string& prefix) const {
    if (!IsCounted()) return "";
    const bool isTime =
        ResourceId(id) == ResourceId::infinity_energy || ResourceId(id) == ResourceId::RemoveAdWithTime;
    if (!isTime) return prefix + std::to_string(num.Num());
    // The amount is in seconds, and those short of a minute are dropped: 5400 gives "1h 30m",
    // 90000 gives "25h", and 604800 is 168 hours, so "7d". Times don't get the prefix.
    const int hours = num.Num() / 3600, minutes = num.Num() / 60 % 60;
    return TimeUtils::InOwnUnits(hours == 0        ? fmt::format("{}m", minutes)
                                 : minutes != 0    ? fmt::format("{}h {}m", hours, minutes)
                                 : hours % 24 == 0 ? fmt::format("{}d", hours / 24)
                                                   : fmt::format("{}h", hours));
}
