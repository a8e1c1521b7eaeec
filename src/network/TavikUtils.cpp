/*
 * Writes log lines with a tag, and passes errors on to BIManager.
 */
#include "network/TavikUtils.h"

#include "engine/objects/CaughtErrors.h"
#include "network/BIManager.h"

void TavikUtils::Log(const std::string& msg, const std::string& tag, LogLevel logLevel, bool releaseLog) {
    ::Log::Write(releaseLog ? LogLevel::Error : logLevel, "rovanti/" + tag + "::" + msg);
}

void TavikUtils::LogError(const std::exception& error, const std::string& msg) {
    // An empty msg saves only the log line; the report goes out either way.
    if (!msg.empty()) Log(msg + ": " + error.what(), ErrorKind(error), LogLevel::Error);
    BIManager::Instance().SendException(error);
}
