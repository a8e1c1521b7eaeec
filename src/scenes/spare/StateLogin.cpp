/*
 * One shared object, made at its first use, closes the main and the currency group on entry and
 * leaves its callback uncalled.
 */
#include "scenes/spare/StateLogin.h"

#include "ui/UIManager.h"
#include "ui/UINameConst.h"

StateLogin& StateLogin::Instance() {
    static StateLogin instance;
    return instance;
}

void StateLogin::Enter(Game&, std::function<void()>) {
    for (const char* window : {UINameConst::UIMainGroup, UINameConst::UICurrencyGroup})
        UIManager::Instance().CloseWindow(window, true);
}
