#include "util/SceneObjectFactory.h"

#include "engine/objects/SceneObject.h"

SceneObject& SceneObjectFactory::GetDefaultRoot() {
    static Ref<SceneObject> root;
    if (!root) {
        root = &SceneObject::Make("GameObjectFactoryRoot");
        root->KeepAcrossScenes();
    }
    return *root;
}

SceneObject& SceneObjectFactory::Create(bool keepAcrossScenes) {
    return SceneObject::Make("New Game Object", keepAcrossScenes ? &GetDefaultRoot() : nullptr);
}

SceneObject* SceneObjectFactory::Clone(const SceneObject* templateGo, SceneObject* parObj) {
    if (!templateGo) return nullptr;
    return &templateGo->Clone(parObj ? parObj : templateGo->Parent(), true);
}

void SceneObjectFactory::Destroy(SceneObject* object) {
    if (object) object->Destroy();
}
