#include "ui/ConflictDialogManager.h"

#include <algorithm>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "ui/UIWindow.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

void ConflictDialogManager::InitConfigs() {
    const std::string path = std::string(PathManager::ConfigsToveling) + "/CommonConfig/conflict";
    const auto text = Resources::Read(path, ResourceKind::Table);
    if (!text || text->empty()) return DebugUtil::LogError("Load conflict config error!");
    try {
        OrderConfigs_ = Json::Read<OrderTable>(*text).order;
    } catch (const JsonError& error) {
        DebugUtil::LogError("{0}: {1}", path, error.what());
    }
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
