#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"
#include "util/spare/TransformExtension.h"

// Small operations for objects and components that may be missing: of none there comes none.

class SceneObject_Component {
public:
    template <class T>
    static T* GetOrCreateComponent(SceneObject* object) {
        return object ? &object->GetOrAdd<T>() : nullptr;
    }
    template <class T>
    static T* SafeGetComponent(const SceneObject* object) {
        return object ? object->Get<T>() : nullptr;
    }
};

// Finds or makes a component beside another one, on its object.
class Component_Extension {
public:
    template <class T>
    static T* GetOrCreateComponent(const Component* component) {
        return component ? &component->Owner().GetOrAdd<T>() : nullptr;
    }
    template <class T>
    static T* SafeGetComponent(const Component* component) {
        return component ? component->Owner().Get<T>() : nullptr;
    }
};

// Adds a component beside another one, or finds it there.
class SceneComponent_SceneComponent {
public:
    template <class T>
    static T* AddComponent(const Component* component) {
        return component ? &component->Owner().Add<T>() : nullptr;
    }
    template <class T>
    static T* GetComponent(const Component* component) {
        return Component_Extension::SafeGetComponent<T>(component);
    }
};

class SceneObject_Hierarchy {
public:
    // Below another parent, where it lies or in that one's own place.
    static void ChangeParent(SceneObject* object, SceneObject* parent, bool resetMat) {
        TransformExtension::ChangeParent(object, parent, resetMat);
    }
    static void ChangeParent(SceneObject* object, SceneObject* parent, Vec3 localPosition) {
        TransformExtension::ChangeParent(object, parent, false);
        if (object) object->SetLocalPosition(localPosition);
    }
};

class SceneObject_Instantiate {
public:
    // A copy at the top of the scene.
    static SceneObject* Instantiate(const SceneObject* object) { return object ? &object->Clone() : nullptr; }
    static SceneObject* Instantiate(const SceneObject* object, Vec3 position, float degrees) {
        SceneObject* copy = Instantiate(object);
        if (!copy) return nullptr;
        copy->SetLocalPosition(position);
        copy->SetTurn(degrees);
        return copy;
    }
};

class SceneObjExt {
public:
    // An empty sequence that ends together with the object.
    static TweenSequence DOSequence(SceneObject& target) {
        TweenSequence sequence;
        sequence.SetTarget(&target);
        return sequence;
    }
};
