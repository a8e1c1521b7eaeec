/*
 * Marks a node's item by id, then notes whether none is selected.
 */
#include "deco/decorating/UIItemGroup.h"

#include "home/rooms/RoomNode.h"

void UIItemGroup::SetUISelect(const std::string& itemId) {
    Mark(node_ ? node_->GetItem(itemId) : nullptr);
    m_AlwaysFirst_ = !_selectItem_;
}
