/*
 * Unlocks the room, lists it among the activity rooms in the player's storage, and gives it a
 * thumbnail by changing the icon atlas among the test's files.
 */
#include "support/PastEvent.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/data/Resources.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/World.h"

void AddPastEvent(int room) {
    RoomManager::Instance().UnLockRoom(room);
    auto& rooms = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.ActivityRoomList;
    // Calling this again for the same room must not list it twice.
    if (!rooms.Contains(room)) rooms.Add(room);

    const std::string path = "SpriteAtlas/Local/UIRoomIconAtlas/Hd/UIRoomIconAtlas";
    auto atlas = nlohmann::json::parse(Resources::Read(path, ResourceKind::Atlas).value());
    // The thumbnail goes by the room's resource, while the picture it borrows goes by the room's
    // number.
    atlas["sprites"][fmt::format("ui_Thumbnail_{}", RoomManager::Instance().GetRoomResID(room))] =
        atlas["sprites"][fmt::format("room_{}", room)];
    WorldTest::files[path] = atlas.dump();
}
