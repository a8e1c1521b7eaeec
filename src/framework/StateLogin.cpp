/*
 * Closes three windows of the home screen when the state is entered; its one instance is made at
 * first use.
 */
#include "framework/StateLogin.h"

#include "ui/UIManager.h"

StateLogin& StateLogin::Instance() {
    static StateLogin instance;
    return instance;
}

void StateLogin::Enter(Game&, std::function<void()>) {
    for (const char* window : {"Home/UIMainGroup", "Home/UICurrencyGroup", "Home/UIDecorationExpBar"})
        UIManager::Instance().CloseWindow(window, true);
}
