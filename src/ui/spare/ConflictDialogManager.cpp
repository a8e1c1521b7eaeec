/*
 * Decides by configured order numbers whether a window has to give way to those already open. Only
 * open windows with a higher number count, and only if they don't list the new one among their
 * friends.
 */
#include "ui/ConflictDialogManager.h"

#include <algorithm>

#include "ui/UIWindow.h"

int ConflictDialogManager::GetWindowOrder(const std::string& windowName) const {
    const OrderConfig* window = Find(windowName);
    return window ? window->OrderId : -1;
}

bool ConflictDialogManager::CheckConflict(const std::string& windowName,
                                          const std::vector<UIWindow*>& windows) const {
    const int order = GetWindowOrder(windowName);
    // An unknown window has -1 and, like any order below 1, never conflicts. With order 3, an open
    // window of order 5 blocks it, another of order 3 doesn't.
    return order >= 1 && std::ranges::any_of(windows, [&](const UIWindow* window) {
               const std::string& name = window->WindowName();
               return window->IsWindowOpened() && GetWindowOrder(name) > order &&
                      std::ranges::count(GetFrinends(name), windowName) == 0;
           });
}
