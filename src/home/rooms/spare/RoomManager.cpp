/*
 * Answers which room and chapter the player is at, and plays the zoom into a room.
 */
#include "home/rooms/RoomManager.h"

#include "core/timers/TimeScheduler.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/DebugUtil.h"

static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageMain>()->HomeData; }

int RoomManager::GetUnlockRoomByResID(int resId) const {
    for (const auto& [id, room] : Home().Rooms)
        if (room->RoomResID == resId) return id;
    DebugUtil::LogError("Has No Room By Res {0}", resId);
    return 0;
}

int RoomManager::GetCurrentChapterId() const {
    // Zero means that no chapter is being played; then the furthest one counts.
    return playingChapterId_ ? playingChapterId_ : GetMaxUnlockChapterId();
}

// The saved chapter is read only after initialisation; until then the answer is fixed.
int RoomManager::GetMaxUnlockChapterId() const { return isInited_ ? int(Home().CurrentChapter) : 1001; }

void RoomManager::PlayRoomZoom(Callback<> cb) {
    SceneObject* root = currentInRoom_ ? currentInRoom_->transform() : nullptr;
    if (!root) {
        DebugUtil::LogError("PlayRoomZoom Current not in Room");
        return cb();
    }
    // Starts at double size and shrinks to normal; cb follows 0.5 after the tween's end. Without a
    // room it was called at once above.
    root->SetScale({2, 2, 1});
    Tween::Scale(*root, {1, 1, 1}, 2).OnComplete([cb] { TimeScheduler::Schedule(0.5f, cb); });
}
