#include "ui/UIManager.h"

#include "ui/UIRoot.h"

namespace {

REGISTER_COMPONENT(UIManager);

}  // namespace

void UIManager::ShowLoading() {
    if (SceneObject* screen = UIRoot::Instance().mUILoading.Get()) screen->SetActive(true);
}

void UIManager::HideLoading() {
    if (SceneObject* screen = UIRoot::Instance().mUILoading.Get()) screen->SetActive(false);
}
