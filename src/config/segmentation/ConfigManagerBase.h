#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/data/Fields.h"
#include "engine/objects/Ref.h"

class StorageConfigHub;

// Which document of the server somebody has: its versions, and the group of players that it is for.
struct ConfigMetaData {
    int VersionIOS = 0, VersionAndroid = 0, GroupId = 0;
    FIELDS(ConfigMetaData, VersionIOS, VersionAndroid, GroupId)

    std::string Text() const;
};

// What happens to a player's pin when his values are read: nothing, one is written if there is none, or it is
// written anew.
enum class CacheOperate { None = 0, UseCache = 1, UpdateCache = 2 };

// A module: values of one table that the server can give otherwise to a group of players. A pin in the
// player's progress keeps him in the group that he has begun with, for a while and on all his devices.
class ConfigManagerBase {
public:
    virtual ~ConfigManagerBase() = default;

    // The documents' name, and the lowest version that this program understands.
    virtual std::string Guid() const = 0;
    virtual int VersionMinIOS() const = 0;
    virtual int VersionMinAndroid() const = 0;
    // Whether the values of this group are known without the server.
    virtual bool HasGroup(int groupId) const = 0;
    // Takes the values of this document; without one, those of the game.
    virtual void InitConfig(const ConfigMetaData* metaData, const std::string& jsonData) = 0;
    virtual ConfigMetaData GetMetaDataDefault() const { return {VersionMinIOS(), VersionMinAndroid(), 0}; }

    // Makes itself known to the hub.
    void Init();

    // The document whose values are in use; none while they are those of the game.
    const std::optional<ConfigMetaData>& MetaData() const { return metaData_; }

    // ---- The pin ----

    int GetCacheGroupId();  // The group that the player is kept in, or -1.
    std::optional<ConfigMetaData> GetMetaDataCached();
    void ProcessCache(CacheOperate operation, std::int64_t milliseconds);
    // Removes the pin, and says so.
    std::string ClearCache(const std::string& reason);
    std::string GetCacheString();  // What the log says of it.

    // ---- Spare: the game does without these ----

    void Release();                     // Takes its leave of the hub.
    std::int64_t GetCacheCreateTime();  // Since when there is a pin: milliseconds, or -1.
    // Whether the server would put the player into another group by now.
    bool IsGroupIdChanged();
    std::string DebugCacheClear() { return ClearCache("from debug"); }
    // Whose values are in use, for developers; empty while they are those of the game.
    std::string GetModuleString();

protected:
    std::optional<ConfigMetaData> metaData_;

private:
    Ref<StorageConfigHub> Pin();
    void WritePin(const ConfigMetaData& metaData, std::int64_t milliseconds);
    std::string Info(const ConfigMetaData& versions, int groupInUse, const std::string& time = {});
};
