#include "ui/UIRoot.h"

#include "engine/system/Pending.h"
#include "ui/UIWindow.h"

namespace {

REGISTER_COMPONENT(UIRoot);

}  // namespace

void UIRoot::Created() { Owner().KeepAcrossScenes(); }

UIWindow* UIRoot::CreateWindow(const std::string& path) { return Pending("UIRoot::CreateWindow", nullptr); }

void UIRoot::EnableTouch(bool enabled) { Pending("UIRoot::EnableTouch"); }
void UIRoot::AddTouchBlock() { Pending("UIRoot::AddTouchBlock"); }
void UIRoot::RemoveTouchBlock() { Pending("UIRoot::RemoveTouchBlock"); }

bool UIRoot::FitUIPos(SceneObject& ui, const SceneObject* safeArea) {
    return Pending("UIRoot::FitUIPos", false);
}
bool UIRoot::FitUIPos(SceneObject& ui, float marginTop, float marginBottom, float marginLeft,
                      float marginRight) {
    return Pending("UIRoot::FitUIPos", false);
}
Vec2 UIRoot::GetScreenCanvasScale() const { return Pending("UIRoot::GetScreenCanvasScale", Vec2(1, 1)); }

void UIRoot::TriggerWindowEvent(const std::string& event_name, bool skip_latest, const std::string& data3,
                                const std::string& data4) {
    Pending("UIRoot::TriggerWindowEvent");
}
void UIRoot::EventTimeBegin(const std::string& event_name) { Pending("UIRoot::EventTimeBegin"); }
void UIRoot::EventTimeEnd(const std::string& event_name, const std::string& data3, const std::string& data4) {
    Pending("UIRoot::EventTimeEnd");
}

void UIRoot::LoginClosed() { Pending("UIRoot::LoginClosed"); }
