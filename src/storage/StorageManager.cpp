#include "storage/StorageManager.h"

#include "engine/system/Pending.h"
#include "storage/StorageTree.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(StorageManager);

}  // namespace

StorageManager::StorageManager() = default;
StorageManager::~StorageManager() = default;

void StorageManager::Init() {
    if (tree_) return;
    tree_ = std::make_unique<StorageTree>();
    Pending("StorageManager::Init");
}

void StorageManager::Release() {
    SaveToLocal();
    tree_ = nullptr;
}

StorageBase* StorageManager::Find(const std::type_info& type) const {
    if (!tree_) return nullptr;
    for (StorageBase* record :
         {static_cast<StorageBase*>(&tree_->Common), static_cast<StorageBase*>(&tree_->Main),
          static_cast<StorageBase*>(&tree_->Tovel), static_cast<StorageBase*>(&tree_->M3Game)})
        if (typeid(*record) == type) return record;
    return nullptr;
}

void StorageManager::CountChange(bool saves, bool uploads) {
    if (!HasInstance()) return;
    StorageManager& manager = Instance();
    ++manager.LocalVersion;
    manager.SyncForce |= saves;
    manager.SyncForceRemote |= uploads;
}

void StorageManager::MarkUnsaved() {
    if (HasInstance()) Instance().isUnsaved_ = true;
}

void StorageManager::SaveToLocal() { Pending("StorageManager::SaveToLocal"); }
void StorageManager::AfterSaved(Callback<>) { Pending("StorageManager::AfterSaved"); }
bool StorageManager::RunOnce(const std::function<void()>&) {
    return Pending("StorageManager::RunOnce", false);
}
std::string StorageManager::ToJson() const { return Pending("StorageManager::ToJson", std::string()); }
bool StorageManager::ReplaceTree(std::string_view, std::uint64_t) {
    return Pending("StorageManager::ReplaceTree", false);
}
void StorageManager::ClearAll() { Pending("StorageManager::ClearAll"); }
void StorageManager::SetRemoteVersionACK(std::uint64_t) { Pending("StorageManager::SetRemoteVersionACK"); }
void StorageManager::SetRemoteVersionSYN(std::uint64_t) { Pending("StorageManager::SetRemoteVersionSYN"); }
void StorageManager::Frame() {}
