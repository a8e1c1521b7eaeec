/*
 * Finds parts below the root object and ties buttons to actions. Every lookup by path ends in
 * TryGetItem, which is silent, and GetItem adds the log line. Callers get null for whatever is
 * missing and must check it.
 */
#include "util/UISceneObjectWrapper.h"

#include "engine/ui/Button.h"
#include "util/DebugUtil.h"

namespace {

Button* Bind(Button& button, Callback<> action) {
    // Without this, a piece that is bound again would run its earlier actions along with the new
    // one.
    button.tapped.Clear();
    button.tapped.Add(std::move(action));
    return &button;
}

}  // namespace

SceneObject* UISceneObjectWrapper::TryGetItem(std::string_view key) const {
    return _sceneObject_ ? _sceneObject_->Find(key) : nullptr;
}

SceneObject* UISceneObjectWrapper::GetItem(std::string_view key) const {
    SceneObject* item = TryGetItem(key);
    if (!item) DebugUtil::LogError("GetItem failed, window controller name : {0},  key = {1}", Name(), key);
    return item;
}

void UISceneObjectWrapper::LogMissing(const SceneObject& object, std::string_view component) const {
    DebugUtil::LogError(
        "GetItem failed, window controller name : {0},  game object name = {1}, Component type:{2}", Name(),
        object.name, component);
}

Button* UISceneObjectWrapper::BindButton(std::string_view key, Callback<> action) {
    if (auto* button = GetItem<Button>(key)) return Bind(*button, std::move(action));
    // GetItem has already logged whether the object or its component is missing, so a failure
    // leaves two lines.
    DebugUtil::LogError("BindButton failed, button key = {0}", key);
    return nullptr;
}

Button* UISceneObjectWrapper::BindButton(Callback<> action) {
    if (auto* button = GetItem<Button>()) return Bind(*button, std::move(action));
    DebugUtil::LogError("BindButton failed. game object  = " + Name());
    return nullptr;
}
