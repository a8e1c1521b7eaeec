/*
 * Answers questions about the device: processor, time zone, system version and screen ratio.
 */
#include "network/DeviceHelper.h"

#include <time.h>

#include <cstdlib>

#include "engine/draw/Camera.h"
#include "engine/system/Machine.h"

std::string DeviceHelper::GetCPU() { return Machine::Processor(); }

std::string DeviceHelper::GetTimezone() {
    tzset();
    // The first entry is the name of standard time, also while daylight saving is in force.
    return tzname[0] && *tzname[0] ? tzname[0] : "UNKNOWN";
}

DeviceHelper::Version DeviceHelper::VersionOf(const std::string& osName) {
    const std::size_t api = osName.find("API-");
    // Digits are sought from "API-" on when it occurs, so "Android OS 12 / API-31" gives 31 and 0,
    // while "iOS 16.4.1" gives 16 and 4. Without digits the result is a default Version.
    const std::size_t begin = osName.find_first_of("0123456789", api == osName.npos ? 0 : api);
    if (begin == osName.npos) return {};
    char* end = nullptr;
    const int main = int(std::strtol(osName.c_str() + begin, &end, 10));
    return {main, *end == '.' ? int(std::strtol(end + 1, nullptr, 10)) : 0};
}

float DeviceHelper::GetScreenWHRate() { return Screen::Size().x / Screen::Size().y; }
