/*
 * Brings in values from Firebase and answers with the remote value or else the default that was
 * registered for it. A successful fetch runs OnFetched, which raises HasNewRemoteData, asks the
 * server about the test group and reads the advertisement thresholds. The group is kept in
 * Preferences and goes before the remote one, while defaults and thresholds are held in memory and
 * have to be supplied again after a restart. Without Firebase, remote texts are empty and the
 * defaults hold.
 */
#include "config/segmentation/ChangeableConfig.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "config/segmentation/UserGroupConfigManager.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "network/APIManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "protocol/account.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

constexpr const char* groupKey = "group";
constexpr const char* allGroupsKey = "groupAll";
constexpr const char* likelyBuyer = "marketing_purchase_probability_most_likely";

std::string RemoteText(const std::string& key) {
    const FirebasePlugin* firebase = SDK::Instance().firebasePlugin;
    return firebase ? firebase->GetService().ValueText(key) : "";
}

}  // namespace

// ---- Values from afar ----

void ChangeableConfig::FetchDataAsync(bool fetchImmediately) {
    FirebasePlugin* firebase = SDK::Instance().firebasePlugin;
    if (!firebase || !firebase->IsInitialized()) return;
    firebase->GetService().FetchValues(fetchImmediately ? 0 : 12, [this](bool success) {
        if (success)
            OnFetched();
        else
            DebugUtil::LogWarning("Firebase RemoteConfig Fetch failed");
    });
}

void ChangeableConfig::OnFetched() {
    HasNewRemoteData = true;
    // Only a fetch through this plugin leads here, so the pointer isn't tested again.
    FirebasePlugin& firebase = *SDK::Instance().firebasePlugin;
    if (firebase.GetService().ValueFlag(likelyBuyer))
        firebase.TrackEvent("prediction_payer", FirebasePlugin::Parameters());
    AskForTestGroup(GetGroups());
    TakeThresholds(RemoteText("taichi_configs"));
}

std::string ChangeableConfig::AddChangeableConfig(const std::string& key, const std::string& value) {
    // Both are needed: an empty default would look the same as a value that nobody knows.
    if (key.empty() || value.empty()) return {};
    defaults_[key] = value;
    return GetRemoteStringValue(key);
}

std::string ChangeableConfig::GetRemoteStringValue(const std::string& key) const {
    const std::string remote = RemoteText(key);
    const auto own = defaults_.find(key);
    // An empty remote text counts as no value, so a default can't be blanked out from afar.
    return remote.empty() && own != defaults_.end() ? own->second : remote;
}

// ---- The test group ----

std::string ChangeableConfig::GetGroups() const {
    // A group stored by SetGroupId hides the remote one until it is deleted.
    return IsTargetPlayer() ? Preferences::GetText(groupKey) : RemoteText(groupKey);
}

bool ChangeableConfig::IsTargetPlayer() const { return !Preferences::GetText(groupKey).empty(); }

void ChangeableConfig::SetGroupId(const std::string& group) {
    // Leaving a group deletes the current one but not the list of all groups. From then on
    // GetGroups gives the remote group again.
    if (group.empty()) return Preferences::Delete(groupKey);
    Preferences::SetText(groupKey, group);
    if (AdjustPlugin* adjust = SDK::Instance().adjustPlugin) adjust->SetPartnerParameter("abtests", group);
    UpdateGroupsAll(group);
}

std::string ChangeableConfig::GetGroupsAll() const { return Preferences::GetText(allGroupsKey); }

void ChangeableConfig::UpdateGroupsAll(const std::string& group) {
    const std::string all = GetGroupsAll();
    if (all.find(group) == all.npos)
        Preferences::SetText(allGroupsKey, all.empty() ? group : all + "," + group);
}

// The server has the last word on a group that the other service has chosen.
void ChangeableConfig::AskForTestGroup(const std::string& groups) {
    if (groups.empty() || !APIManager::Instance().HasLogin()) return;
    CGetTestGroups request;
    request.set_group_id(groups);
    const auto answered = [this](const SGetTestGroups& answer) {
        // The first group of the answer is taken, and the next request will send it. An answer
        // without groups leaves the stored one as it was.
        if (answer.group_ids_size() > 0) SetGroupId(answer.group_ids(0));
    };
    const auto failed = [](ErrorCode, const std::string& reason, const SGetTestGroups*) {
        UserGroupConfigManager::ReportFailure("CGetTestGroups", reason);
    };
    APIManager::Instance().Send<CGetTestGroups, SGetTestGroups>(request, answered, failed);
}

// ---- What advertisements have to earn ----

void ChangeableConfig::TakeThresholds(const std::string& text) {
    if (text.empty()) return;
    try {
        // The whole text is read before the first country is stored, so a damaged one changes
        // nothing. Countries that it doesn't name keep their thresholds; a named one has all its
        // platforms replaced.
        for (auto& [country, platforms] : Json::Read<decltype(taichiAC25Configs_)>(text))
            taichiAC25Configs_[country] = std::move(platforms);
    } catch (const std::exception& error) {
        DebugUtil::LogWarning("taichi_configs: {0}", error.what());
    }
}

ChangeableConfig::TaichiAC25Config ChangeableConfig::GetTaichiAC25Config() const {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    std::string country = saved ? std::string(saved->Country) : "";
    // "de" must become "DE" to match the table. The letter is unsigned because std::toupper is
    // undefined for negative values other than EOF.
    std::ranges::transform(country, country.begin(),
                           [](unsigned char letter) { return std::toupper(letter); });
    auto found = taichiAC25Configs_.find(country);
    if (found == taichiAC25Configs_.end()) found = taichiAC25Configs_.find("OTHERS");
    if (found == taichiAC25Configs_.end()) return {};
    const auto ours = found->second.find("android");
    // A country that is listed without "android" gets the thresholds built into TaichiAC25Config,
    // not those of "OTHERS".
    return ours == found->second.end() ? TaichiAC25Config() : ours->second;
}
