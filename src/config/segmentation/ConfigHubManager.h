#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "config/segmentation/ConfigManagerBase.h"
#include "framework/Manager.h"

namespace QuorraKit::Network::API::Protocol {
class SGetSegmentationConfig;
}

// The documents with which the server gives groups of players other values, to find out what they like. What
// arrives is stored, and holds from the next of two moments on: when the tables are read, and when the player
// leaves the title. So nothing changes while he plays.
class ConfigHubManager : public Manager<ConfigHubManager> {
public:
    bool AutoSync = true;  // Asks the server after each login.

    void Register(ConfigManagerBase& module);
    bool IsRegistered(const ConfigManagerBase& module) const;

    // For the moment when the tables are read: gives the modules their values, and asks for newer ones.
    void Init();
    // For the moment when the player leaves the title.
    void LoadConfigs();
    void LoadConfig(const std::string& guid);
    void OnLoginSuccess();
    // Asks for the documents of the groups that players are kept in, where the server names others by now.
    void CheckRemoteConfig();
    // Another player comes: he has his own groups.
    void ForgetPlayer();

    // The groups whose values are in use, by module.
    std::map<std::string, std::string> GetStatusInfo() const;
    // The group that the server has named last, or -1.
    int GetGroupIdSpecified(const std::string& guid) const;
    std::optional<ConfigMetaData> GetMetaDataCached(const std::string& guid) const;
    bool CacheExist(const std::string& guid, int groupId) const;

    // ---- Spare: the game does without these ----

    void Unregister(ConfigManagerBase& module);

    // For developers, who number the modules as they came. Where a number names none, each says something of
    // all.
    std::string DebugCacheGetRemote();
    std::string DebugGroupList() const;
    std::string DebugCacheL1List(bool cacheStatus) const;
    std::string DebugCacheL1Get(int index) const;
    std::string DebugCacheL1Clear(int index);
    std::string DebugCacheL2Get(int index) const;
    std::string DebugCacheL2Clear(int index);

private:
    using Answer = QuorraKit::Network::API::Protocol::SGetSegmentationConfig;

    // What is stored of a module.
    struct CacheGroup {
        ConfigMetaData MetaData;
        std::string JsonData;
        FIELDS(CacheGroup, MetaData, JsonData)

        std::string Text() const;
    };
    struct CacheModule {
        std::string Guid;
        int GroupIdSpecified = 0;
        std::map<std::string, CacheGroup> Groups;  // By their numbers.
        FIELDS(CacheModule, Guid, GroupIdSpecified, Groups)
    };
    static std::optional<CacheModule> Stored(const std::string& guid);
    static void Forget(const std::string& guid, const std::string& reason);
    static std::optional<CacheGroup> Find(const ConfigManagerBase& module, int groupId);
    static void Keep(const ConfigManagerBase& module, const CacheGroup& group, bool isSpecified);

    ConfigManagerBase* ModuleOf(const std::string& guid) const;
    static void Load(ConfigManagerBase& module);
    void AskForAll();
    void Take(const Answer& answer, bool isSpecified);

    std::vector<ConfigManagerBase*> modules_;

    // ---- Spare: the game does without these ----

    ConfigManagerBase* ModuleAt(int index) const;
};
