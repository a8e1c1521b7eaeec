#include "ui/ConflictDialogManager.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "ui/UIWindow.h"
#include "util/PathManager.h"

void ConflictDialogManager::InitConfigs() {
    if (auto table = Tables::Read<OrderTable>(PathManager::ConflictConfigPath))
        OrderConfigs_ = std::move(table->order);
}

const OrderConfig* ConflictDialogManager::Find(const std::string& windowName) const {
    const auto found = std::ranges::find(OrderConfigs_, windowName, &OrderConfig::DialogName);
    return found == OrderConfigs_.end() ? nullptr : &*found;
}

int ConflictDialogManager::GetWindowOrder(const std::string& windowName) const {
    const OrderConfig* window = Find(windowName);
    return window ? window->OrderId : -1;
}

std::vector<std::string> ConflictDialogManager::GetFrinends(const std::string& windowName) const {
    std::vector<std::string> friends = {"Common/Pause", "Common/Exit", "Common/ChooseProgress"};
    if (const OrderConfig* window = Find(windowName))
        friends.insert(friends.end(), window->Friends.begin(), window->Friends.end());
    return friends;
}

bool ConflictDialogManager::CheckConflict(const std::string& windowName,
                                          const std::vector<UIWindow*>& windows) const {
    const int order = GetWindowOrder(windowName);
    return order >= 1 && std::ranges::any_of(windows, [&](const UIWindow* window) {
               const std::string& name = window->WindowName();
               return window->IsWindowOpened() && GetWindowOrder(name) > order &&
                      std::ranges::count(GetFrinends(name), windowName) == 0;
           });
}
