#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"
#include "engine/objects/Callback.h"
#include "engine/time/Routine.h"

class SceneObject;
struct ComponentType;

// A piece of behaviour on a scene object. The engine calls its hooks; everything else is up to it.
// A hook may add, clone, hide, destroy and load whatever it likes. An error that leaves a hook is logged,
// and the game goes on.
class Component : public Object {
public:
    ~Component() override;

    // The object that carries this component.
    SceneObject& Owner() const { return *owner_; }

    // Switches this component's own hooks off and on; its routines go on. Starts out switched on.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return enabled_; }
    // Whether its hooks run now: switched on, and its object is active with all its parents.
    bool IsRunning() const;

    // Runs the routine to its first wait, now. It ends for good when it is stopped, when this component is
    // destroyed, or when its object is hidden; on a hidden object it can't start, and the handle is empty.
    RoutineHandle Start(Routine routine);
    void StopRoutines();

    // The text under which this class is registered; empty when it isn't.
    std::string_view ClassName() const;

    // Calls an operation listed in METHODS by its name. False when there is none of that name.
    bool Call(std::string_view method, const std::string& text = {});

    // Hooks, in the order of a component's life. Created runs inside the call that adds the component or
    // clones the template, even on a hidden object, once all components of the template exist. Started runs
    // once, before the first frame hook, and finds whatever the maker has set in between.
    virtual void Created() {}
    virtual void Shown() {}  // Begins to run: created, shown or switched on.
    virtual void Started() {}
    virtual void FixedStep() {}  // Every 1/50 s of game time.
    virtual void Frame() {}      // Once a frame, before routines, tweens and animators.
    virtual void LateFrame() {}  // Once a frame, after them.
    virtual void Hidden() {}     // No longer runs: hidden, switched off or destroyed.
    virtual void Destroyed() {}  // Runs inside the call that destroys it; what lies below is still there.

    // Notices to everybody on active objects.
    virtual void PauseChanged(bool paused) {}
    virtual void FocusChanged(bool focused) {}
    virtual void Quitting() {}
    virtual void LowMemory() {}

private:
    friend class SceneObject;
    friend class ObjectWorld;
    friend class Blueprint;
    enum class Life : char { Made, Creating, Alive, Ended };

    void Begin();   // Created, once.
    void Follow();  // Shown or Hidden, when that has changed.
    void End();     // Hidden and Destroyed; after that it reads as gone.
    void Guarded(void (Component::*hook)(), const char* name);

    SceneObject* owner_ = nullptr;
    const ComponentType* type_ = nullptr;
    RoutineList routines_;
    Life life_ = Life::Made;
    bool enabled_ = true;
    bool shown_ = false;
    bool started_ = false;
    bool isInterrupted_ = false;  // Its object was hidden, and may be shown again before Hidden has run.
};

// A field of a component that leads to another node of its template, written as that node's path. The header
// of the class that it names must be known where the FIELDS stand.
template <class T>
struct Describe<Ref<T>> {
    static ValueType Make() {
        return {.kind = ValueType::Kind::Reference,
                .refer =
                    [](void* reference, void* node) {
                        T* found = FindReferred(static_cast<SceneObject*>(node), static_cast<T*>(nullptr));
                        *static_cast<Ref<T>*>(reference) = found;
                        return found != nullptr;
                    },
                .redirect =
                    [](void* reference, const CopiedObjects& copies) {
                        auto& leads = *static_cast<Ref<T>*>(reference);
                        if (Object* copy = CopyOf(copies, leads.Get())) leads = dynamic_cast<T*>(copy);
                    }};
    }
};
// The copy that was made of an object, or none when it wasn't copied.
Object* CopyOf(const CopiedObjects& copies, const Object* original);
SceneObject* FindReferred(SceneObject* node, SceneObject*);
const std::vector<std::unique_ptr<Component>>& ComponentsOf(const SceneObject& node);
template <class T>
T* FindReferred(SceneObject* node, T*) {
    for (const auto& component : ComponentsOf(*node))
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

// What the engine knows of a class of components: how to make one, the fields that templates may set, the
// operations that can be called by name.
struct ComponentType {
    struct Method {
        std::string_view name;
        void (*call)(Component&, const std::string& text);
    };

    std::string_view name;  // As registered; empty when it isn't.
    Component* (*make)() = nullptr;
    const ValueType* fields = nullptr;  // None when the class declares no FIELDS.
    const std::vector<Method>* methods = nullptr;
    // Whether the class has these hooks of its own. Most have none, and are never asked.
    bool hasFixedStep = false, hasFrame = false, hasLateFrame = false;

    template <class C>
    static ComponentType& Of();
    // The registered class of this name, or none.
    static const ComponentType* Find(std::string_view name);
    // Every registered class, by name.
    static std::vector<const ComponentType*> All();
};

// Keeps one registered class; a name given twice ends the program at its start.
class ComponentRegistration {
public:
    ComponentRegistration(ComponentType& type, std::string_view name);
};

// In the .cpp of a component: makes it known under its class name.
#define REGISTER_COMPONENT(Class) \
    const ComponentRegistration register##Class { ComponentType::Of<Class>(), #Class }

// Lists the operations of a class that animation events and guides call by name, without or with one text.
// A class that has a list of its own names there what it keeps of its base's.
//     METHODS(UITransitionController, StartTransition, OnAppearEnd)
#define METHODS(Class, ...)                                         \
    static const std::vector<ComponentType::Method>& MethodsOf() {  \
        static const std::vector<ComponentType::Method> methods = { \
            FOR_EACH(METHOD_ENTRY, Class, __VA_ARGS__)};            \
        return methods;                                             \
    }
#define METHOD_ENTRY(Class, name)                                        \
    {#name, [](Component& component, const std::string& text) {          \
         CallMethod(static_cast<Class&>(component), &Class::name, text); \
     }},

template <class C, class Base>
void CallMethod(C& component, void (Base::*operation)(), const std::string&) {
    (component.*operation)();
}
template <class C, class Base>
void CallMethod(C& component, void (Base::*operation)(const std::string&), const std::string& text) {
    (component.*operation)(text);
}

template <class C>
ComponentType& ComponentType::Of() {
    static ComponentType type = [] {
        using Hook = void (Component::*)();
        ComponentType type;
        type.make = []() -> Component* { return new C; };
        if constexpr (requires { C::FieldsOf(); }) type.fields = &TypeOf<C>();
        if constexpr (requires { C::MethodsOf(); }) type.methods = &C::MethodsOf();
        type.hasFixedStep = !requires { requires std::is_same_v<decltype(&C::FixedStep), Hook>; };
        type.hasFrame = !requires { requires std::is_same_v<decltype(&C::Frame), Hook>; };
        type.hasLateFrame = !requires { requires std::is_same_v<decltype(&C::LateFrame), Hook>; };
        return type;
    }();
    return type;
}
