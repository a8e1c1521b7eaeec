/*
 * Forwards calls to a scene object through a reference that is tested on each call, because the
 * object may go away between two of them.
 */
#include "util/SceneObjectWrapper.h"

#include "util/DebugUtil.h"

// A null object is logged but accepted; the wrapper then acts as one whose object has gone.
SceneObjectWrapper::SceneObjectWrapper(SceneObject* object) : _sceneObject_(object) {
    if (!object) DebugUtil::LogError("GameObjectWrapper: gameObject is null");
}

std::string SceneObjectWrapper::Name() const { return _sceneObject_ ? _sceneObject_->name : ""; }

void SceneObjectWrapper::SetName(const std::string& name) {
    if (_sceneObject_) _sceneObject_->name = name;
}

// False has two meanings here: switched off, or missing.
bool SceneObjectWrapper::IsActive() const { return _sceneObject_ && _sceneObject_->IsActiveSelf(); }

void SceneObjectWrapper::SetActive(bool active) {
    if (_sceneObject_) _sceneObject_->SetActive(active);
}

Vec3 SceneObjectWrapper::GetPosition(Space space) const {
    // The zero vector, which a caller can't tell from an object that really lies there.
    if (!_sceneObject_) return {};
    return space == Space::Self ? _sceneObject_->LocalPosition() : _sceneObject_->Position();
}

void SceneObjectWrapper::SetPosition(Vec3 position, Space space) {
    if (!_sceneObject_) return;
    if (space == Space::Self)
        _sceneObject_->SetLocalPosition(position);
    else
        _sceneObject_->SetPosition(position);
}
