/*
 * Opens level windows with a next step attached, and asks for videos whose answer may come after
 * the window has closed.
 */
#include "levelwindows/LevelWindow.h"

#include <memory>

#include "ads/AdSubSystem.h"
#include "core/timers/TimeScheduler.h"
#include "engine/ui/Touch.h"
#include "ui/UIManager.h"

UIWindow* LevelWindow::OpenThen(const std::string& path, Callback<> next) {
    auto* window = UIManager::Instance().OpenWindow<LevelWindow>(path);
    if (window && window->IsWindowOpened()) {
        window->CloseHandler = std::move(next);
        return window;
    }
    // Waits a frame, so the caller has its nullptr before `next` runs.
    TimeScheduler::NextFrame(std::move(next));
    return nullptr;
}

bool LevelWindow::OnBack() {
    OnCloseClick();
    return true;
}

void LevelWindow::WatchThen(const std::string& placement, Callback<> next, bool fast) {
    isWaiting_ = true;
    // Shared, so that a later answer still sees what an earlier one set.
    const auto mayChoose = std::make_shared<bool>(false);  // Another way, since no video has come.
    const auto answer = [window = Ref(this), next = std::move(next), fast, mayChoose](bool isWatched) {
        const bool isOpen = window && window->IsWindowOpened();
        if (isOpen) window->isWaiting_ = false;
        if (isOpen && isWatched) return window->Leave(next, fast);
        // The window is gone. A first answer of true still runs `next`; false and then true
        // doesn't, since he has left another way.
        if (isWatched) return *mayChoose ? void() : next();
        *mayChoose = true;
        if (!isOpen) return;
        window->ShowButtons();
        Touch::LetLook();  // The player was about to tap on what was free.
    };
    AdSubSystem::Instance().PlayRV(placement, answer);
}
