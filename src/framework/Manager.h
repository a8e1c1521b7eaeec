#pragma once

#include "engine/objects/SceneObject.h"

// Whether managers may still be made: not once the game is on its way out.
class ManagerGate {
public:
    static bool IsOpen() { return isOpen_; }
    static void Open() { isOpen_ = true; }
    static void Close() { isOpen_ = false; }

private:
    inline static bool isOpen_ = true;
};

// Base of services that live on stage: found in the loaded scenes, or made at first use on an object of their
// own that survives scene changes. Only the main thread asks for them. A manager may ask for itself while it
// is being set up.
template <class T>
class Manager : public Component {
public:
    static T& Instance() {
        if (!instance_) instance_ = FindOnStage();
        if (!instance_) Make();
        return *instance_;
    }
    // Whether there is one now; asking makes none.
    static bool HasInstance() { return bool(instance_); }

    // Sets the manager up, right after Instance has made it; one found in a scene is never asked.
    virtual void InitImmediately() {}

private:
    static T* FindOnStage() {
        for (const auto& object : SceneObject::OnStage())
            for (T* found : object->GetAll<T>())
                if (found->Owner().IsActive()) return found;
        return nullptr;
    }

    static void Make() {
        if (!ManagerGate::IsOpen()) throw GoneError();
        SceneObject& object = SceneObject::Make("");
        object.KeepAcrossScenes();
        instance_ = &object.Add<T>();
        object.name = std::string(instance_->ClassName()) + " (Singleton)";
        instance_->InitImmediately();
    }

    inline static Ref<T> instance_;
};
