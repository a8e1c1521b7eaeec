/*
 * Keeps the registry of component classes and drives each component through its life. Begin runs
 * Created once, Follow compares what should run with what was last shown and calls Shown or
 * Hidden, and End closes the life for good. Hooks go through Guarded, so an error in one is logged
 * and the state change still completes. The state is set before each hook, because a hook may call
 * back into these methods.
 */
#include "engine/objects/Component.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>
#include <map>

#include "engine/objects/ObjectWorld.h"
#include "engine/objects/SceneObject.h"

namespace {

std::map<std::string_view, const ComponentType*>& Registered() {
    // Registrations are global constants in many source files, whose order of construction isn't
    // fixed; a static inside the function exists by its first use.
    static std::map<std::string_view, const ComponentType*> types;
    return types;
}

}  // namespace

ComponentRegistration::ComponentRegistration(ComponentType& type, std::string_view name) {
    type.name = name;
    if (Registered().emplace(name, &type).second) return;
    std::fprintf(stderr, "two classes of components are called %s\n", std::string(name).c_str());
    std::abort();
}

const ComponentType* ComponentType::Find(std::string_view name) {
    const auto found = Registered().find(name);
    return found == Registered().end() ? nullptr : found->second;
}

std::vector<const ComponentType*> ComponentType::All() {
    std::vector<const ComponentType*> all;
    for (const auto& [name, type] : Registered()) all.push_back(type);
    return all;
}

SceneObject* FindReferred(SceneObject* node, SceneObject*) { return node; }

const std::vector<std::unique_ptr<Component>>& ComponentsOf(const SceneObject& node) {
    return node.Components();
}

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
    enabled_ = enabled;
    Follow();
}

bool Component::IsRunning() const { return enabled_ && life_ != Life::Ended && owner_->IsActive(); }

// Unlike IsRunning this doesn't ask enabled_, so a component that is switched off can still start
// routines.
RoutineHandle Component::Start(Routine routine) {
    if (life_ == Life::Ended || !owner_->IsActive()) return {};
    return routines_.Start(std::move(routine));
}

void Component::StopRoutines() { routines_.StopAll(); }

std::string_view Component::ClassName() const { return type_->name; }

bool Component::Call(std::string_view method, const std::string& text) {
    if (!type_->methods) return false;
    for (const auto& known : *type_->methods) {
        if (known.name != method) continue;
        known.call(*this, text);
        return true;
    }
    return false;
}

void Component::Begin() {
    if (life_ != Life::Made) return;
    life_ = Life::Creating;
    Guarded(&Component::Created, "Created");
    // Created may have ended this component; then its life must stay Ended.
    if (life_ == Life::Creating) life_ = Life::Alive;
}

// A component that was hidden and shown again in between gets both hooks here, Hidden first. While
// Created still runs, the life is Creating, so nothing is shown yet.
void Component::Follow() {
    const auto runs = [this] { return life_ == Life::Alive && enabled_ && owner_->IsActive(); };
    if (shown_ && (isInterrupted_ || !runs())) {
        shown_ = isInterrupted_ = false;
        Guarded(&Component::Hidden, "Hidden");
    }
    // Asked afresh, as Hidden may have switched the component off or ended it.
    if (shown_ || !runs()) return;
    shown_ = true;
    if (!started_) ObjectWorld::Instance().new_.push_back(this);
    Guarded(&Component::Shown, "Shown");
}

void Component::End() {
    if (life_ == Life::Ended) return;
    const bool wasCreated = life_ != Life::Made;
    // Set before Follow, so that it sees a component that can't run and calls Hidden if it was
    // shown; a nested End returns at once.
    life_ = Life::Ended;
    routines_.StopAll();
    Follow();
    if (wasCreated) Guarded(&Component::Destroyed, "Destroyed");
    MarkGone();
}

void Component::Guarded(void (Component::*hook)(), const char* name) {
    try {
        (this->*hook)();
    } catch (...) {
        LogCaught(fmt::format("{} of {} on {}", name, ClassName(), owner_->Path()).c_str());
    }
}
