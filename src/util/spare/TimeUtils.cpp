/*
 * Writes a span of seconds as days, hours, minutes and seconds, with negative spans taken as zero.
 */
#include "util/TimeUtils.h"

#include <algorithm>

std::string TimeSpanExtensions::GetTimeStringBy_DHMS(std::int64_t seconds) {
    return Utils::GetTimeString("%dD:%hh:%mm:%ss", std::max<std::int64_t>(seconds, 0));
}
