/*
 * Puts tag and message together into one log line, passes exceptions on to the analytics, and
 * picks between the device's clock and the server's.
 */
#include "util/TavikUtils.h"

#include "network/APIManager.h"
#include "network/BIManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

void TavikUtils::Log(const std::string& msg, const std::string& tag, LogLevel logLevel) {
    ::Log::Write(logLevel, "rovanti/" + tag + "::" + msg);
}

void TavikUtils::LogError(const std::exception& error, const std::string& msg) {
    // An empty message skips only the log line; the report below still goes out.
    if (!msg.empty()) Log(msg + ": " + error.what(), "exception", LogLevel::Error);
    BIManager::Instance().SendException(error, 0, {});
}

bool TavikUtils::isPadSize() { return CommonUtils::IsLE_16_10(); }

std::int64_t TavikUtils::CurrentTimeMillis(bool local) {
    return local ? Clock::WallTime() : APIManager::Instance().GetServerTime();
}
