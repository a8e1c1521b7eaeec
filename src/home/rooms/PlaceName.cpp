/*
 * Goes from a node id to its row, then to its item type and that type's localized name; a miss on
 * the way gives "".
 */
#include "home/rooms/PlaceName.h"

#include "config/localization/LocalizationManager.h"
#include "home/tables/HomeDataConfigManager.h"

std::string PlaceName(int nodeId) {
    const auto& tables = HomeDataConfigManager::Instance();
    const TableRoom_Node* place = tables.GetRoomNode(nodeId);
    const TableRoom_ItemType* kind = place ? tables.GetTableItemType(place->nod_Type_ItemType) : nullptr;
    return kind ? LocalizationManager::Instance().GetLocalizedString(kind->item_NameKey) : "";
}
