#include "ui/HomeWindow.h"

#include "ui/UIManager.h"

constinit static HomeWindow::Home home{[] {}, [](const UIWindow&) {}};

void HomeWindow::SetHome(const Home& newHome) { home = newHome; }

void HomeWindow::OnOpenWindow(const Args&) { home.makeRoom(); }

// Another window below may still need the room.
void HomeWindow::OnCloseWindow(bool) {
    if (!UIManager::Instance().IsAnyOpen<HomeWindow>()) home.comeBack(*this);
}
