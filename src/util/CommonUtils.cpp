#include "util/CommonUtils.h"

#include <cctype>

#include "engine/objects/SceneObject.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "ui/popups/NoticeController.h"
#include "util/DebugUtil.h"

void CommonUtils::Log(std::string_view text, ColorOfLog) { DebugUtil::Log(text); }
void CommonUtils::LogError(std::string_view text) { DebugUtil::LogError(text); }

SceneObject* CommonUtils::Find(const SceneObject* object, std::string_view path) {
    return object ? object->Find(path) : nullptr;
}

void CommonUtils::AddChild(SceneObject* parent, SceneObject* child) {
    if (!parent || !child) return;
    child->SetParent(parent);
    child->SetLocalPosition({});
    child->SetTurn(0);
    child->SetScale(1);
}

void CommonUtils::SetVisible(SceneObject* object, bool visible) {
    if (object) object->SetActive(visible);
}

void CommonUtils::DestroyAllChildren(SceneObject& object) { object.DestroyChildren(); }

std::string CommonUtils::FirstCharToUpper(const std::string& text) {
    std::string upper = text;
    if (!upper.empty()) upper[0] = char(std::toupper(static_cast<unsigned char>(upper[0])));
    return upper;
}

void CommonUtils::SendFireBaseEvent(const std::string& name, const std::string& info) {
    if (FirebasePlugin* firebase = SDK::Instance().firebasePlugin) firebase->TrackEvent(name, 0, info);
}

void CommonUtils::OpenCommonConfirmWindow(const NoticeUIData& notice) { NoticeController::Show(notice); }
