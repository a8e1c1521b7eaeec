/*
 * Stores documents for the registered modules, by group, and hands each module the one for its
 * group. Init first loads what is stored, so that modules needn't wait for the server, and then
 * asks for newer documents; Take passes those to Keep, and Load brings them to the modules later.
 * Two numbers choose the group: the module's pin, GetCacheGroupId, goes first when it is 0 or
 * more, else GroupIdSpecified, the one that the server named last. Modules have to register before
 * Init, which goes through the list as it stands.
 */
#include "config/segmentation/ConfigHubManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <exception>

#include "config/segmentation/UserGroupConfigManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/remote_config.pb.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

REGISTER_COMPONENT(ConfigHubManager);

std::string KeyOf(const std::string& guid) { return "ConfigHub_" + guid; }

// A request that may not go out is skipped, not queued; a later login or load has to ask again.
bool MayAsk() { return AccountManager::Instance().HasLogin() && APIManager::Instance().CanReachServer(); }

}  // namespace

// ---- Modules ----

void ConfigHubManager::Register(ConfigManagerBase& module) {
    // Guid names the stored record, so two modules with the same one would share it. The first
    // stays.
    if (ModuleOf(module.Guid()))
        return DebugUtil::LogError("ConfigHub -> register {0} to config hub repeated.", module.Guid());
    // The address is kept, not a copy, so the module must live as long as the hub uses it.
    modules_.push_back(&module);
}

bool ConfigHubManager::IsRegistered(const ConfigManagerBase& module) const {
    return ModuleOf(module.Guid()) != nullptr;
}

ConfigManagerBase* ConfigHubManager::ModuleOf(const std::string& guid) const {
    const auto found = std::ranges::find(modules_, guid, &ConfigManagerBase::Guid);
    return found == modules_.end() ? nullptr : *found;
}

std::map<std::string, std::string> ConfigHubManager::GetStatusInfo() const {
    std::map<std::string, std::string> groups;
    for (const ConfigManagerBase* module : modules_)
        if (const auto& used = module->MetaData()) groups[module->Guid()] = std::to_string(used->GroupId);
    return groups;
}

// ---- The two moments ----

void ConfigHubManager::Init() {
    for (ConfigManagerBase* module : modules_) Load(*module);
    AskForAll();
}

// By now the player may have another device's progress, with a pin for a document that this one lacks.
void ConfigHubManager::LoadConfigs() {
    for (ConfigManagerBase* module : modules_) Load(*module);
    CheckRemoteConfig();
}

void ConfigHubManager::LoadConfig(const std::string& guid) {
    if (ConfigManagerBase* module = ModuleOf(guid)) Load(*module);
}

void ConfigHubManager::Load(ConfigManagerBase& module) {
    const auto group = Find(module, module.GetCacheGroupId());
    // The pointer leads into the local group and is valid only during this call. Without a
    // document the module gets null and an empty text.
    module.InitConfig(group ? &group->MetaData : nullptr, group ? group->JsonData : "");
}

// ---- The server ----

void ConfigHubManager::OnLoginSuccess() {
    if (AutoSync) AskForAll();
}

void ConfigHubManager::AskForAll() {
    std::vector<std::string> names;
    for (const ConfigManagerBase* module : modules_) names.push_back(module->Guid());
    if (names.empty() || !MayAsk()) return;
    // The player is remembered when the question goes out. An answer that comes after a change of
    // player is dropped, or it would be stored for the wrong one.
    const auto answered = [this, player = AccountManager::Player()](bool success, const Answer* answer) {
        if (!success || player != AccountManager::Player()) return;
        Take(*answer, true);
        // Comes after Take, since a pin equal to the group that was just named needs no second
        // request.
        CheckRemoteConfig();
    };
    UserGroupConfigManager::Request(names, Bound(this, answered));
}

// A pin for a group that the server doesn't know either has no use.
void ConfigHubManager::CheckRemoteConfig() {
    if (!MayAsk()) return;
    std::map<std::string, std::uint32_t> groups;
    // Asks for pins that the module has no group for and that differ from GroupIdSpecified. A
    // number below 0 means that nothing is pinned.
    for (ConfigManagerBase* module : modules_)
        if (const int group = module->GetCacheGroupId();
            group >= 0 && !module->HasGroup(group) && group != GetGroupIdSpecified(module->Guid()))
            groups[module->Guid()] = std::uint32_t(group);
    const auto answered = [this, groups, player = AccountManager::Player()](bool success,
                                                                            const Answer* answer) {
        if (!success || player != AccountManager::Player()) return;
        // Pinned groups are stored beside the others and leave GroupIdSpecified alone.
        Take(*answer, false);
        // A failed request has returned above, so a pin isn't lost just because the server was
        // silent.
        for (const auto& [guid, group] : groups)
            if (ConfigManagerBase* module = ModuleOf(guid); module && !CacheExist(guid, int(group)))
                module->ClearCache(fmt::format("the group({}) is not available, remove it.", group));
    };
    UserGroupConfigManager::Request(groups, Bound(this, answered));
}

void ConfigHubManager::Take(const Answer& answer, bool isSpecified) {
    for (const auto& [guid, group] : answer.group_id_data()) {
        const auto version = answer.version_code().find(guid);
        const auto text = answer.config_data().find(guid);
        // Without its version a document can't be compared with the stored one or with the
        // module's minimum, so it is passed over.
        if (version == answer.version_code().end()) continue;
        const ConfigManagerBase* module = ModuleOf(guid);
        if (!module)
            DebugUtil::LogError("ConfigHub -> the {0} is unregister when initial from server.", guid);
        else if (text != answer.config_data().end())
            Keep(*module,
                 {{int(version->second.ios_version()), int(version->second.android_version()), int(group)},
                  text->second},
                 isSpecified);
    }
    // Goes out once for an answer, after its last document, even if none was kept.
    EventManager::Instance().Trigger<ConfigHubUpdatedEvent>().Trigger();
}

void ConfigHubManager::ForgetPlayer() {
    // Documents and pin go together: a pin left behind would choose the next player's group.
    for (ConfigManagerBase* module : modules_) {
        Forget(module->Guid(), "another player comes");
        module->ClearCache("another player comes");
    }
}

// ---- What is stored ----

std::string ConfigHubManager::CacheGroup::Text() const { return MetaData.Text() + " json:\n" + JsonData; }

// What is damaged counts as none: the server will be asked again.
std::optional<ConfigHubManager::CacheModule> ConfigHubManager::Stored(const std::string& guid) {
    if (!Preferences::Has(KeyOf(guid))) return {};
    try {
        return Json::Read<CacheModule>(Utils::ReadFromLocal(KeyOf(guid), ""));
    } catch (const std::exception& error) {
        DebugUtil::LogWarning("{0}: can't be read: {1}", KeyOf(guid), error.what());
        return {};
    }
}

void ConfigHubManager::Forget(const std::string& guid, const std::string& reason) {
    Preferences::Delete(KeyOf(guid));
    DebugUtil::Log("ConfigHub -> remove cacheL1:[{0}] - {1}", guid, reason);
}

// The document of this group; below 0, of the one that the server has named last.
std::optional<ConfigHubManager::CacheGroup> ConfigHubManager::Find(const ConfigManagerBase& module,
                                                                   int groupId) {
    const std::string guid = module.Guid();
    const auto stored = Stored(guid);
    if (!stored) return {};
    // With groupId -1 and GroupIdSpecified 7 the key is "7". A pinned group that isn't stored
    // gives nothing; the specified one doesn't step in for it.
    const auto found = stored->Groups.find(std::to_string(groupId < 0 ? stored->GroupIdSpecified : groupId));
    if (found == stored->Groups.end()) return {};
    const int version = found->second.MetaData.VersionAndroid, oldest = module.VersionMinAndroid();
    if (version >= oldest) return found->second;
    // This deletes the module's whole record, with its other groups and GroupIdSpecified, not just
    // the outdated document.
    Forget(guid, fmt::format("version out of date.(v{} < v{})", version, oldest));
    return {};
}

void ConfigHubManager::Keep(const ConfigManagerBase& module, const CacheGroup& group, bool isSpecified) {
    const int version = group.MetaData.VersionAndroid;
    // Find would discard a version below the minimum at the next load, so it isn't stored at all.
    if (group.JsonData.empty() || version < module.VersionMinAndroid()) return;
    const auto known = Find(module, group.MetaData.GroupId);
    // Version 5 stays when 4 comes. An equal version is written again, so that GroupIdSpecified
    // can still move to its group.
    if (known && known->MetaData.VersionAndroid > version) return;
    const std::string guid = module.Guid();
    // Read after Find, which may have deleted an outdated record; then a new one starts here with
    // just the guid.
    CacheModule stored = Stored(guid).value_or(CacheModule{guid});
    stored.Groups[std::to_string(group.MetaData.GroupId)] = group;
    if (isSpecified) stored.GroupIdSpecified = group.MetaData.GroupId;
    Utils::SaveToLocal(KeyOf(guid), Json::Write(stored));
    DebugUtil::Log("ConfigHub -> save cacheL1:[{0}] - groupIdSpecified:{1}, group:{2}", guid,
                   stored.GroupIdSpecified, group.Text());
}

int ConfigHubManager::GetGroupIdSpecified(const std::string& guid) const {
    const auto stored = Stored(guid);
    return stored ? stored->GroupIdSpecified : -1;
}

std::optional<ConfigMetaData> ConfigHubManager::GetMetaDataCached(const std::string& guid) const {
    const auto stored = ModuleOf(guid) ? Stored(guid) : std::nullopt;
    if (!stored) return {};
    // Unlike Find, this ignores the pin and the minimum version, and deletes nothing.
    const auto group = stored->Groups.find(std::to_string(stored->GroupIdSpecified));
    if (group == stored->Groups.end()) return {};
    return group->second.MetaData;
}

bool ConfigHubManager::CacheExist(const std::string& guid, int groupId) const {
    const auto stored = Stored(guid);
    // Any stored version counts here, even one that Find would reject as too old.
    return stored && stored->Groups.contains(std::to_string(groupId));
}
