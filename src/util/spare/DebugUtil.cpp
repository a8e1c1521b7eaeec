/*
 * Writes the current time of day, down to milliseconds.
 */
#include "util/DebugUtil.h"

#include "util/DateTime.h"

std::string DebugUtil::TimeOfDay() { return DateTime::Now().Text("HH:mm:ss.fff"); }
