#include "support/PastEvent.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/data/Resources.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"

PastEvent::PastEvent(int room) {
    RoomManager::Instance().UnLockRoom(room);
    auto& rooms = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.ActivityRoomList;
    if (!rooms.Contains(room)) rooms.Add(room);

    const std::string path = "SpriteAtlas/Local/UIRoomIconAtlas/Hd/UIRoomIconAtlas";
    auto atlas = nlohmann::json::parse(Resources::Read(path, ResourceKind::Atlas).value());
    atlas["sprites"][fmt::format("ui_Thumbnail_{}", RoomManager::Instance().GetRoomResID(room))] =
        atlas["sprites"][fmt::format("room_{}", room)];
    Resources::SetSource(
        [path, text = atlas.dump()](const std::string& asked, ResourceKind) -> std::optional<std::string> {
            return asked == path ? std::optional(text) : std::nullopt;
        });
}

PastEvent::~PastEvent() { Resources::SetSource({}); }
