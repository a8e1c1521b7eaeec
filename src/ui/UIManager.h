#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Args.h"
#include "framework/Manager.h"

class UIWindow;

// Opens, finds and closes the game's windows by their path, and shows the loading screen.
class UIManager : public Manager<UIManager> {
public:
    void Init() { Pending("UIManager::Init"); }

    void ShowLoading();
    void HideLoading();

    // Opens a window of the home, and one that pops up over everything; none when it can't be opened.
    UIWindow* OpenHomeWindow(const std::string& path, const Args& objs = {}) {
        return Pending("UIManager::OpenHomeWindow", nullptr);
    }
    UIWindow* OpenWindow(const std::string& path, const Args& objs = {}) {
        return Pending("UIManager::OpenWindow", nullptr);
    }
    // Hides a window, or destroys it; false when there is none at this path.
    bool CloseWindow(const std::string& path, bool destroy = false) {
        return Pending("UIManager::CloseWindow", false);
    }
    void CloseAllWindows(bool destroy) { Pending("UIManager::CloseAllWindows"); }
    void ClearAllWindows() { Pending("UIManager::ClearAllWindows"); }
    // Remembers the open windows before a trip, and closes the remembered ones after it.
    void SaveExistWindows() { Pending("UIManager::SaveExistWindows"); }
    void RemoveSavedWindows() { Pending("UIManager::RemoveSavedWindows"); }
};
