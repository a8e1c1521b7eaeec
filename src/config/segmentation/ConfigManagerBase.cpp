/*
 * Keeps a player in one group by a pin, a record in StorageCommon filed under the module's Guid().
 * The readers go through Pin(), which also removes a pin that no longer holds, so even asking for
 * the group or for a log text can change the saved progress. ProcessCache() decides when one is
 * written, and takes its group from the document in use or from the hub. Without StorageCommon
 * nothing is pinned, and the reads answer as if there were no pin.
 */
#include "config/segmentation/ConfigManagerBase.h"

#include <fmt/format.h>

#include <stdexcept>

#include "config/segmentation/ConfigHubManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

std::string ConfigMetaData::Text() const {
    return fmt::format("(ios<{}> android<{}> group<{}>)", VersionIOS, VersionAndroid, GroupId);
}

void ConfigManagerBase::Init() {
    auto& hub = ConfigHubManager::Instance();
    if (!hub.IsRegistered(*this)) hub.Register(*this);
}

// ---- The pin ----

// Only one that still holds. A clock that was set forward and back would leave one for years, so one from the
// future has run out, too.
Ref<StorageConfigHub> ConfigManagerBase::Pin() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    const Ref<StorageConfigHub> pin = saved ? saved->ConfigHub.Get(Guid()) : nullptr;
    if (!pin) return nullptr;
    if (pin->VersionAndroid < VersionMinAndroid()) {
        ClearCache(fmt::format("version out of date, remove it.(v{} < v{})", pin->VersionAndroid.Get(),
                               VersionMinAndroid()));
        return nullptr;
    }
    // In milliseconds: a pin made at 1000000 for 60000 holds up to and including 1060000. At
    // 1060001 it goes, and at 999999 too, where the age is -1. A duration below 1 doesn't run out,
    // but the version check above still applies to it.
    const std::int64_t age = Utils::GetTimeStamp() - pin->CreateTime;
    if (pin->Duration < 1 || (age >= 0 && age <= pin->Duration)) return pin;
    ClearCache("version out of time, remove it.");
    return nullptr;
}

int ConfigManagerBase::GetCacheGroupId() {
    const auto pin = Pin();
    return pin ? pin->UserGroup.Get() : -1;
}

std::optional<ConfigMetaData> ConfigManagerBase::GetMetaDataCached() {
    const auto pin = Pin();
    if (!pin) return {};
    return ConfigMetaData{pin->VersionIOS, pin->VersionAndroid, pin->UserGroup};
}

void ConfigManagerBase::ProcessCache(CacheOperate operation, std::int64_t milliseconds) {
    auto& hub = ConfigHubManager::Instance();
    switch (operation) {
        case CacheOperate::None:
            return;
        case CacheOperate::UseCache:
            // A pin that still holds wins over the group in use; a lapsed one is removed by Pin()
            // and so replaced. While the values are those of the game, there is no group to keep.
            if (milliseconds != 0 && metaData_ && !Pin()) WritePin(*metaData_, milliseconds);
            return;
        case CacheOperate::UpdateCache:
            // The old pin goes before the duration is looked at, so 0 milliseconds just removes
            // it.
            ClearCache("remove cache when update it manually.");
            if (milliseconds == 0) return;
            // Where the hub has no document, the pin gets GetMetaDataDefault(): group 0, unless
            // the module overrides it. It is written before the hub loads the module.
            WritePin(hub.GetMetaDataCached(Guid()).value_or(GetMetaDataDefault()), milliseconds);
            return hub.LoadConfig(Guid());
    }
    throw std::invalid_argument("a pin can't be treated like this");
}

void ConfigManagerBase::WritePin(const ConfigMetaData& metaData, std::int64_t milliseconds) {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    if (!saved) return;
    const Ref<StorageConfigHub> pin = saved->ConfigHub.GetOrAdd(Guid());
    pin->Module = Guid();
    pin->VersionIOS = metaData.VersionIOS;
    pin->VersionAndroid = metaData.VersionAndroid;
    pin->UserGroup = metaData.GroupId;
    pin->CreateTime = Utils::GetTimeStamp();
    pin->Duration = milliseconds;
    DebugUtil::Log("ConfigHub -> save cacheL2:{0}", GetCacheString());
}

std::string ConfigManagerBase::ClearCache(const std::string& reason) {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    if (!saved || !saved->ConfigHub.Contains(Guid()))
        return fmt::format("the cacheL2 of {} is not exist", Guid());
    saved->ConfigHub.Remove(Guid());
    const std::string line = fmt::format("remove cacheL2:[{}] - {}", Guid(), reason);
    DebugUtil::Log("ConfigHub -> {0}", line);
    return line;
}

// ---- For developers ----

std::string ConfigManagerBase::Info(const ConfigMetaData& versions, int groupInUse, const std::string& time) {
    return fmt::format("[{} - version<i({})/a({})> group<current({})/remote({})/cache({})>{}]", Guid(),
                       versions.VersionIOS, versions.VersionAndroid, groupInUse,
                       ConfigHubManager::Instance().GetGroupIdSpecified(Guid()), GetCacheGroupId(),
                       time.empty() ? "" : " left<" + time + ">");
}

std::string ConfigManagerBase::GetCacheString() {
    const auto pin = Pin();
    if (!pin) return "cache:[null]";
    // A pin of 60000 made at 1000000 has 15000 left at 1045000.
    const std::int64_t left = pin->CreateTime + pin->Duration - Utils::GetTimeStamp();
    return "cache:" + Info(*GetMetaDataCached(), metaData_ ? metaData_->GroupId : -1,
                           pin->Duration < 1 ? "permanent" : std::to_string(left));
}
