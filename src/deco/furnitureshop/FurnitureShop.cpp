#include "deco/furnitureshop/FurnitureShop.h"

#include <string>

#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

bool FurnitureShop::IsOpen() {
    constexpr int winsBefore = 40;
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room || !room->Data().HasFurnitureShop()) return false;
    // What he lacks comes first.
    return InGameLevelSubSystem::Instance().GetPassedLevelCount() >= winsBefore &&
           !room->GetFurnitureShopItems().front().second;
}

void FurnitureShop::Deliver(const FurnitureSale& sale) {
    // Other progress may have taken the place of his, where this room is still to come. Then it waits there.
    StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.GetOrAdd(sale.roomId)->Id =
        sale.roomId;
    RoomData room(sale.roomId);
    room.unlockNode(sale.nodeId);
    UserData::Instance().AddRes(sale.extras, BiEventRovanti::ITEM_CHANGE_REASON_FURNITURE_SHOP_BOUGHT,
                                std::to_string(sale.nodeId), std::to_string(room.GetRoomResID()));
}
