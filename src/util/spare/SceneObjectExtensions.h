#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"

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
