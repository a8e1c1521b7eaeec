/*
 * Looks up in a table, by dialog name, which windows may stay open beneath another.
 */
#include "ui/ConflictDialogManager.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"

void ConflictDialogManager::InitConfigs() {
    if (auto table = Tables::Read<OrderTable>(PathManager::ConflictConfigPath))
        OrderConfigs_ = std::move(table->order);
}

// The pointer leads into OrderConfigs_, so it holds only until InitConfigs replaces the table.
const OrderConfig* ConflictDialogManager::Find(const std::string& windowName) const {
    const auto found = std::ranges::find(OrderConfigs_, windowName, &OrderConfig::DialogName);
    return found == OrderConfigs_.end() ? nullptr : &*found;
}

std::vector<std::string> ConflictDialogManager::GetFrinends(const std::string& windowName) const {
    // These three are friends of every window, even one that the table doesn't know; the table
    // only adds to them.
    std::vector<std::string> friends = {"Common/Pause", "Common/Exit", "Common/ChooseProgress"};
    if (const OrderConfig* window = Find(windowName))
        friends.insert(friends.end(), window->Friends.begin(), window->Friends.end());
    return friends;
}
