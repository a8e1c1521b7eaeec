/*
 * Fetches the texts of the tests and saves them locally, each under its own key, so GetConfig()
 * reads what is saved and doesn't wait for the server. Each answer or failure ends in one
 * ABTestRequestFinishEvent, which carries the success.
 */
#include "config/segmentation/spare/ABTestManager.h"

#include <exception>

#include "config/segmentation/UserGroupConfigManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "protocol/abtest_api.pb.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

using namespace QuorraKit::Network::API::Protocol;

static std::string KeyOf(const std::string& test) { return "ABTEST_" + test; }

void ABTestManager::Request() {
    const auto finish = [](bool success) {
        EventManager::Instance().Trigger<ABTestRequestFinishEvent>().Data(success).Trigger();
    };
    const auto answered = [=](const SGetABTestConfig& answer) {
        // An empty payload is passed over, so a text saved earlier stays. The event follows the
        // loop, when the new texts can already be read.
        for (const auto& [test, data] : answer.abtest_config())
            if (!data.payload().empty()) Utils::SaveToLocal(KeyOf(test), data.payload());
        finish(true);
    };
    const auto failed = [=](ErrorCode, const std::string& reason, const SGetABTestConfig*) {
        UserGroupConfigManager::ReportFailure("CGetABTestConfig", reason);
        finish(false);
    };
    APIManager::Instance().Send<CGetABTestConfig, SGetABTestConfig>({}, answered, failed);
}

std::string ABTestManager::GetConfig(const std::string& key) const {
    // A text that can't be read counts as a missing one: the caller gets an empty string.
    try {
        return key.empty() ? "" : Utils::ReadFromLocal(KeyOf(key), "");
    } catch (const std::exception& error) {
        DebugUtil::LogWarning("{0}: can't be read: {1}", KeyOf(key), error.what());
        return {};
    }
}
