/*
 * Lets a module leave the hub, and tells how its pin compares with the group that the server has
 * named last.
 */
#include "config/segmentation/ConfigManagerBase.h"

#include "config/segmentation/ConfigHubManager.h"
#include "storage/records/StorageCommon.h"

void ConfigManagerBase::Release() {
    auto& hub = ConfigHubManager::Instance();
    if (hub.IsRegistered(*this)) hub.Unregister(*this);
}

std::int64_t ConfigManagerBase::GetCacheCreateTime() {
    const auto pin = Pin();
    return pin ? pin->CreateTime.Get() : -1;
}

bool ConfigManagerBase::IsGroupIdChanged() {
    const int pinned = GetCacheGroupId();
    const int named = ConfigHubManager::Instance().GetGroupIdSpecified(Guid());
    // Either side may be -1 for none, which is no change: 2 and 3 give true, -1 and 3 give false.
    return pinned >= 0 && named >= 0 && pinned != named;
}

std::string ConfigManagerBase::GetModuleString() {
    return metaData_ ? Info(*metaData_, metaData_->GroupId) : "";
}
