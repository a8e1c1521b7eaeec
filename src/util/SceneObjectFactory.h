#pragma once

class SceneObject;

// Makes empty scene objects, also under one shared root that survives scene changes, and destroys them.
class SceneObjectFactory {
public:
    // A new, empty object; kept across scene changes below the shared root, or loose in the open scene.
    static SceneObject& Create(bool keepAcrossScenes);
    static void Destroy(SceneObject* object);
    // The shared root "GameObjectFactoryRoot", made at first use.
    static SceneObject& GetDefaultRoot();

    // ---- Spare: the game does without these ----

    // A copy at the template's place in the world, below the parent or else beside the template; none of
    // none.
    static SceneObject* Clone(const SceneObject* templateGo, SceneObject* parObj = nullptr);
};
