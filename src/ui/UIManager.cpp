#include "ui/UIManager.h"

#include "engine/system/Pending.h"
#include "ui/UIRoot.h"

namespace {

REGISTER_COMPONENT(UIManager);

}  // namespace

void UIManager::Init() { Pending("UIManager::Init"); }

UIWindow* UIManager::OpenWindow(const std::string& path, const Args& objs) {
    return OpenTovelingWindow(path, UIWindowType::PopupTip, objs);
}

UIWindow* UIManager::OpenTovelingWindow(const std::string& path, UIWindowType type, const Args& objs) {
    return OpenTovelingWindow(path, UIWindowLayer::Tips, type, objs);
}

UIWindow* UIManager::OpenTovelingWindow(const std::string& path, UIWindowLayer layer, UIWindowType type,
                                        const Args& objs) {
    return Pending("UIManager::OpenTovelingWindow", nullptr);
}

UIWindow* UIManager::OpenActivityWindow(const std::string& path, const Args& objs) {
    return Pending("UIManager::OpenActivityWindow", nullptr);
}

UIWindow* UIManager::OpenHomeWindow(const std::string& path, const Args& objs) {
    return Pending("UIManager::OpenHomeWindow", nullptr);
}

bool UIManager::CloseWindow(const std::string& path, bool destroy) {
    return Pending("UIManager::CloseWindow", false);
}

void UIManager::CloseAllWindows() { Pending("UIManager::CloseAllWindows"); }
void UIManager::SaveExistWindows() { Pending("UIManager::SaveExistWindows"); }
void UIManager::RemoveSavedWindows() { Pending("UIManager::RemoveSavedWindows"); }
bool UIManager::Back() { return Pending("UIManager::Back", false); }

UIWindow* UIManager::GetOpenedWindowByPath(const std::string& path) const {
    return Pending("UIManager::GetOpenedWindowByPath", nullptr);
}

UIManager::TopWindow UIManager::GetTopWindow(int banLayerMask) const {
    return Pending("UIManager::GetTopWindow", TopWindow());
}

void UIManager::LayerListInsertWindow(UIWindow& window) { Pending("UIManager::LayerListInsertWindow"); }

void UIManager::ShowLoading() {
    if (SceneObject* screen = UIRoot::Instance().mUILoading.Get()) screen->SetActive(true);
}

void UIManager::HideLoading() {
    if (SceneObject* screen = UIRoot::Instance().mUILoading.Get()) screen->SetActive(false);
}

void UIManager::SetLoadingPercent(float percent) { Pending("UIManager::SetLoadingPercent"); }
