/*
 * Makes objects loose in the scene or below one root, which is created when first needed and then
 * reused.
 */
#include "util/SceneObjectFactory.h"

#include "engine/objects/SceneObject.h"

SceneObject& SceneObjectFactory::GetDefaultRoot() {
    static Ref<SceneObject> root;
    // Also true when the root has been destroyed since; then another is made.
    if (!root) {
        root = &SceneObject::Make("GameObjectFactoryRoot");
        root->KeepAcrossScenes();
    }
    return *root;
}

SceneObject& SceneObjectFactory::Create(bool keepAcrossScenes) {
    return SceneObject::Make("New Game Object", keepAcrossScenes ? &GetDefaultRoot() : nullptr);
}

void SceneObjectFactory::Destroy(SceneObject* object) {
    if (object) object->Destroy();
}
