#include "ui/UIWindow.h"

#include "engine/system/Pending.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "ui/UIManager.h"
#include "util/DebugUtil.h"

void UIWindow::Created() { PrivateAwake(); }
void UIWindow::Destroyed() {}

void UIWindow::CloseWindowWithinUIMgr(bool destroy, Callback<> callback, bool fast) {
    Pending("UIWindow::CloseWindowWithinUIMgr");
}

bool UIWindow::OnBack() { return UIManager::Instance().CloseWindow(mWindowName_, true); }
void UIWindow::OpenWindowAudio() {}

SceneObject* UIWindow::BindEvent(std::string_view target, Callback<> action, const SceneObject* par,
                                 bool playAudio) {
    return Pending("UIWindow::BindEvent", nullptr);
}

void UIWindow::SimulateButtonClick(const std::string& path) { Pending("UIWindow::SimulateButtonClick"); }

SceneObject* UIWindowController::TryGetItem(std::string_view key, const SceneObject* parObj) const {
    return (parObj ? parObj : &Owner())->Find(key);
}

SceneObject* UIWindowController::GetItem(std::string_view key, const SceneObject* parObj) const {
    SceneObject* item = TryGetItem(key, parObj);
    if (!item)
        DebugUtil::LogError("GetItem failed, window controller name : {0},  key = {1}", ClassName(), key);
    return item;
}

void UIWindowController::LogMissing(const SceneObject& object, std::string_view component) const {
    DebugUtil::LogError(
        "GetItem failed, window controller name : {0},  game object name = {1}, Component type:{2}",
        ClassName(), object.name, component);
}

Toggle* UIWindowController::BindValueChange(std::string_view key, Callback<bool> onValueChanged,
                                            const SceneObject* parObj) {
    Toggle* toggle = TryGetItem<Toggle>(key, parObj);
    if (!toggle) return nullptr;
    toggle->changed.Clear();
    toggle->changed.Add(std::move(onValueChanged));
    return toggle;
}

// ---- Classes by their names ----

namespace {

std::vector<const ComponentType*>& WindowClasses() {
    static std::vector<const ComponentType*> classes;
    return classes;
}

}  // namespace

WindowRegistration::WindowRegistration(ComponentType& type, std::string_view name)
    : ComponentRegistration(type, name) {
    WindowClasses().push_back(&type);
}

const ComponentType* WindowRegistration::ClassOf(std::string_view path) {
    const std::string name = std::string(path.substr(path.rfind('/') + 1)) + "Controller";
    for (const ComponentType* type : WindowClasses())
        if (type->name == name) return type;
    return nullptr;
}
