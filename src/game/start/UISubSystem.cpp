#include "game/start/UISubSystem.h"

#include "game/loading/LoadingController.h"
#include "ui/BackEventManager.h"
#include "ui/UIManager.h"

// While the game loads, only the loading screen. Then the windows, and when it is for none of them, the
// player may want to leave.
void UISubSystem::Init() {
    UIManager::Instance();
    const auto load = [] {
        LoadingController* loading = LoadingController::OnStage();
        if (loading) loading->OnBackButton();
        return loading != nullptr;
    };
    BackEventManager::Subscribe(load, 0, "loading");
    BackEventManager::Subscribe([] { return UIManager::Instance().Back(); }, 1, "windows");
    BackEventManager::Subscribe([] { return BackEventManager::Instance().HandleBackAction(); }, 2, "leave");
}
