#include "levelwindows/LevelWindow.h"

#include "framework/RoutineManager.h"
#include "ui/UIManager.h"

static Routine RunNextFrame(Callback<> next) {
    co_await NextFrame();
    next();
}

UIWindow* LevelWindow::OpenThen(const std::string& path, Callback<> next) {
    auto* window = dynamic_cast<LevelWindow*>(UIManager::Instance().OpenWindow(path));
    if (window && window->IsWindowOpened()) {
        window->CloseHandler = std::move(next);
        return window;
    }
    RoutineManager::Instance().StartRoutine(RunNextFrame(std::move(next)));
    return nullptr;
}

void LevelWindow::OnOpenWindow(const Args&) { pause_ = LevelPauseHold::Take(); }

void LevelWindow::OnCloseWindow(bool) { pause_.Release(); }

bool LevelWindow::OnBack() {
    OnCloseClick();
    return true;
}
