#include "storage/StorageManager.h"

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "storage/StorageTree.h"
#include "util/Utils.h"

void StorageManager::Release() {
    SaveToLocal();
    ++asking_;  // What the server still answers is for nobody.
    syncLock = false;
    tree_ = nullptr;
}

void StorageManager::ClearAll() {
    if (!tree_) return;
    Preferences::DeleteAll();
    StorageTree fresh;
    ForgetServer();
    Replace(fresh, 0, {});
    tree_->Common.Deeds.Stamp(1);  // The server's copy doesn't bring it all back without a question.
    playedVersion_ = 1;
    SaveToLocal();
    EventManager::Instance().Trigger<ProfileResolvedEvent>().Data(true).Trigger();
}

bool StorageManager::ResolveProfileConfictWithServer() {
    return !conflict_ || ResolveProfileConfict(*conflict_, true);
}

// What the player has now is kept in its place, so that the way back is open as well.
bool StorageManager::PutBackReplaced() {
    const std::uint64_t acknowledged = remoteVersionACK_;
    const std::uint64_t player = tree_->Common.PlayerId;
    if (!ReplaceTree(Utils::ReadFromLocal(replacedTreeKey, ""), acknowledged)) return false;
    tree_->Common.PlayerId = player;
    ++LocalVersion;
    NotePlay();
    return true;
}
