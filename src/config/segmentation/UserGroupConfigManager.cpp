/*
 * Asks the server for documents, either by module name alone or by name and group, and sends both
 * kinds of question through Send(). An answer goes to the caller first; then its groups are put
 * into StorageCommon and each is reported as an event. A failure is logged and reported before the
 * caller hears of it, with a null answer.
 */
#include "config/segmentation/UserGroupConfigManager.h"

#include "network/APIManager.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/remote_config.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

static void WriteDown(const SGetSegmentationConfig& answer, bool tellsCampaign) {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    // Only a question that names no groups may change the campaign type. Without storage nothing
    // is saved, but the events below still go out.
    if (saved && tellsCampaign) saved->CampaignTypeCode = answer.campaign_type_code();
    for (const auto& [name, group] : answer.group_id_data()) {
        if (saved) saved->RemoteGroupIdDatas.Set(name, group);
        BIManager::Instance().SendCommonGameEvent(
            BiEventCommon::COMMON_GAME_EVENT_TYPE_USER_GROUP_CONFIG_SUCCESS, {name, std::to_string(group)});
    }
}

void UserGroupConfigManager::Request(const std::vector<std::string>& configNames, Answered answered,
                                     bool onlyGroupConfig) {
    CGetSegmentationConfig question;
    for (const std::string& name : configNames) question.add_config_key(name);
    question.set_only_group_config(onlyGroupConfig);
    Send(question, std::move(answered), true);
}

void UserGroupConfigManager::Request(const std::map<std::string, std::uint32_t>& configs, Answered answered,
                                     bool onlyGroupConfig) {
    if (configs.empty()) return;
    CGetSegmentationConfig question;
    for (const auto& [name, group] : configs) {
        // Each name goes into both fields: {"shop": 3} gives the key "shop" and the group entry
        // "shop" = 3.
        question.add_config_key(name);
        (*question.mutable_config_group_id())[name] = group;
    }
    question.set_only_group_config(onlyGroupConfig);
    Send(question, std::move(answered), false);
}

void UserGroupConfigManager::Send(const CGetSegmentationConfig& question, Answered answered,
                                  bool tellsCampaign) {
    const auto succeeded = [=](const SGetSegmentationConfig& answer) {
        // The caller comes before WriteDown(), so while his callback runs, RemoteGroupIdDatas
        // doesn't have the groups of this answer yet.
        answered(true, &answer);
        WriteDown(answer, tellsCampaign);
    };
    const auto failed = [=](ErrorCode, const std::string& reason, const SGetSegmentationConfig*) {
        ReportFailure("CGetSegmentationConfig", reason);
        answered(false, nullptr);
    };
    APIManager::Instance().Send<CGetSegmentationConfig, SGetSegmentationConfig>(question, succeeded, failed);
}

void UserGroupConfigManager::ReportFailure(const std::string& request, const std::string& reason) {
    DebugUtil::LogWarning("{0}: {1}", request, reason);
    BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_USER_GROUP_CONFIG_FAILURE,
                                              {reason});
}
