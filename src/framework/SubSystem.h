#pragma once

#include <stdexcept>
#include <string>

#include "engine/objects/Ref.h"

// One of the game's services that are made at its start, in a fixed order, and live as long as the
// process. It takes those of the interfaces below that it needs; the SubSystemManager finds out and calls
// them.
class SubSystem : public Object {
public:
    // For the subsystem's own use: whether it works at all. It is updated either way.
    bool Enable = true;
};

// Set up right after it was made, when the subsystems before it are there; given back at the end, last first.
class IInitable {
public:
    virtual ~IInitable() = default;
    virtual void Init() = 0;
    virtual void Release() = 0;
};

// Started once, when all subsystems are there.
class IStart {
public:
    virtual ~IStart() = default;
    virtual void Start() = 0;
};

// Called every frame with its length in game time.
class IUpdatable {
public:
    virtual ~IUpdatable() = default;
    virtual void Update(float deltaTime) = 0;
};

// Told when the program goes to the background and when it comes back.
class IOnApplicationPause {
public:
    virtual ~IOnApplicationPause() = default;
    virtual void OnApplicationPause(bool pause) = 0;
};

// Can be reached from everywhere through its Instance, from the moment after its Init to its Release.
class IGlobal {
public:
    virtual ~IGlobal() = default;
    virtual void ToGlobal() = 0;
    virtual void LeaveGlobal() = 0;
};

template <class T>
class GlobalSystem : public SubSystem, public IGlobal {
public:
    static T& Instance() {
        if (!instance_) throw std::logic_error("a subsystem is used before it was made, or after its end");
        return *instance_;
    }
    static bool HasInstance() { return instance_ != nullptr; }

    void ToGlobal() override { instance_ = static_cast<T*>(this); }
    void LeaveGlobal() override { instance_ = nullptr; }

private:
    inline static T* instance_ = nullptr;
};
