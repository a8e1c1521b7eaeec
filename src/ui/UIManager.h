#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "framework/Manager.h"
#include "ui/UIWindow.h"
#include "util/PathManager.h"

// Opens, finds and closes all windows, each by its path; there is one window of a path at a time. It keeps
// the stack of those that cover each other, and the order in which all are drawn. Their paths stand in
// UINameConst.
//
// Whoever opens a window asks whether it came: a missing or damaged template is an error line and no window.
class UIManager : public Manager<UIManager> {
public:
    // ---- Opening ----

    // Whether there is a window of this path. Some events have more of them than others.
    static bool HasClass(std::string_view path) { return WindowRegistration::ClassOf(path) != nullptr; }

    // Opens a popup over everything else. The arguments go to its OnOpenWindow. Whoever needs the window as
    // its own class names that: OpenWindow<UIShopPanelController>(path).
    template <class T = UIWindow>
    T* OpenWindow(const std::string& path, const Args& objs = {}) {
        return OpenTovelingWindow<T>(path, UIWindowType::PopupTip, objs);
    }
    template <class T = UIWindow>
    T* OpenTovelingWindow(const std::string& path, UIWindowType type = UIWindowType::PopupTip,
                          const Args& objs = {}) {
        return OpenTovelingWindow<T>(path, UIWindowLayer::Tips, type, objs);
    }
    template <class T = UIWindow>
    T* OpenTovelingWindow(const std::string& path, UIWindowLayer layer,
                          UIWindowType type = UIWindowType::PopupTip, const Args& objs = {}) {
        return dynamic_cast<T*>(Open(path, PathManager::uiTemplatePathUnderExport, layer, type, objs));
    }
    // Opens a window of an event, whose template lies in the events' folder.
    template <class T = UIWindow>
    T* OpenActivityWindow(const std::string& path, const Args& objs = {}) {
        return dynamic_cast<T*>(Open(path, "Activity/", UIWindowLayer::Tips, UIWindowType::PopupTip, objs));
    }
    // Opens one of the home's windows with its own layer. It leaves the stack alone.
    template <class T = UIWindow>
    T* OpenHomeWindow(const std::string& path, const Args& objs = {}) {
        return dynamic_cast<T*>(OpenAtHome(path, objs));
    }

    // ---- Closing ----

    // Closes a window at once, hidden or for good; false when there is none at this path. A window that its
    // user has done with is closed with its own CloseWindowWithinUIMgr instead, and may wave good-bye.
    bool CloseWindow(const std::string& path, bool destroy = false);
    // Destroys all windows at once; those that cover others go first.
    void CloseAllWindows();
    // Takes away all popups that cover each other, and forgets what was to follow them.
    void DropPopups() { CloseAtOnce(std::exchange(mStackWindows_, {})); }
    // Remembers the windows that are there before a trip, and destroys them when the scene is left.
    void SaveExistWindows();
    void RemoveSavedWindows();
    // Hands the back key to the windows that the player sees, from the topmost to the first that it is for;
    // false when it is for none of them.
    bool Back();

    // ---- Finding ----

    // The window at this path while the player can use it.
    UIWindow* GetOpenedWindowByPath(const std::string& path) const;
    template <class T>
    T* GetOpenedWindowByPath(const std::string& path) const {
        return dynamic_cast<T*>(GetOpenedWindowByPath(path));
    }
    // The oldest window of a class, shown or hidden.
    template <class T>
    T* GetOpenedWindow() const {
        for (const auto& window : mMemoryWindows_)
            if (T* found = dynamic_cast<T*>(window.Get()); found && !window->leaving_) return found;
        return nullptr;
    }
    // Whether the player sees a window of this class.
    template <class T>
    bool IsAnyOpen() const {
        return std::ranges::any_of(mMemoryWindows_, [](const auto& window) {
            const T* found = dynamic_cast<const T*>(window.Get());
            return found && found->IsWindowOpened();
        });
    }

    // Puts a window over all others of its layer.
    void LayerListInsertWindow(UIWindow& window);

    // ---- The loading screen ----

    void ShowLoading();
    void HideLoading();
    void SetLoadingPercent(float percent);  // From 0 to 100.

    // ---- Spare: the game does without these ----

    // The topmost window, hidden ones included, without those on the layers of the mask.
    struct TopWindow {
        UIWindow* window = nullptr;
        UIWindowLayer layer = UIWindowLayer::Max;
    };
    TopWindow GetTopWindow(int banLayerMask = 0) const;
    static constexpr int LayerMask(UIWindowLayer layer) { return 1 << int(layer); }

private:
    friend class UIWindow;
    using Windows = std::vector<Ref<UIWindow>>;
    using Leaving = std::shared_ptr<UIWindow::Leaving>;

    UIWindow* Open(const std::string& path, const std::string& folder, UIWindowLayer layer, UIWindowType type,
                   const Args& objs);
    UIWindow* OpenAtHome(const std::string& path, const Args& objs);
    Ref<UIWindow> FindOrCreate(const std::string& path, const std::string& folder, UIWindowLayer layer,
                               UIWindowType type);
    static UIWindow* Show(const Ref<UIWindow>& window, const Args& objs);
    void PutOnStack(const Ref<UIWindow>& window, UIWindowType type);
    void Uncover();

    UIWindow* Find(const std::string& path) const;
    bool EndLeaving(const std::string& path);
    void EndClose(const Ref<UIWindow>& window, Leaving leaving);
    void Forget(const UIWindow& window);
    std::vector<Callback<>> CloseAtOnce(const Windows& windows);

    Windows mMemoryWindows_;  // All there are, in the order in which they were made.
    Windows mStackWindows_;   // Those that cover each other; some may have gone since.
    std::array<Windows, int(UIWindowLayer::Max) + 1> _layerList_;  // The last one lies on top.
    Windows m_SavedWindows_;
};
