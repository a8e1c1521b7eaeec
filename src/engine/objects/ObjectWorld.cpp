#include "engine/objects/ObjectWorld.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/time/Clock.h"

namespace {

constexpr int stepsPerSecond = 50;

// Steps of game time since the clock began; the last one counts even when its fractions don't quite add up.
std::int64_t StepsUntilNow() { return std::int64_t(Clock::GameTime() * stepsPerSecond + 1e-6); }

}  // namespace

// An object that goes after some time.
struct ObjectWorld::Due {
    Ref<SceneObject> object;
    double at;
};

ObjectWorld& ObjectWorld::Instance() {
    static ObjectWorld* world = new ObjectWorld;  // Never freed: it outlives whatever ends the program.
    return *world;
}

ObjectWorld::ObjectWorld() : steps_(StepsUntilNow()) {}
ObjectWorld::~ObjectWorld() = default;

void ObjectWorld::StartNew() {
    for (Component* component : std::exchange(new_, {})) {
        if (!component->shown_ || component->started_) continue;
        component->started_ = true;
        component->Guarded(&Component::Started, "Started");
        if (component->IsGone()) continue;
        const ComponentType& type = *component->type_;
        if (type.hasFixedStep) fixedSteps_.push_back(component);
        if (type.hasFrame) frames_.push_back(component);
        if (type.hasLateFrame) lateFrames_.push_back(component);
    }
}

void ObjectWorld::FixedSteps() {
    for (const std::int64_t now = StepsUntilNow(); steps_ < now; ++steps_)
        Run(fixedSteps_, &Component::FixedStep, "FixedStep");
}

void ObjectWorld::Frames() { Run(frames_, &Component::Frame, "Frame"); }
void ObjectWorld::LateFrames() { Run(lateFrames_, &Component::LateFrame, "LateFrame"); }

// The lists only grow when components start, and only shrink at the end of the frame.
void ObjectWorld::Run(const std::vector<Component*>& components, Hook hook, const char* name) {
    for (Component* component : components)
        if (component->shown_) component->Guarded(hook, name);
}

void ObjectWorld::Tell(const std::function<void(Component&)>& notice) {
    std::vector<Component*> running;
    for (const auto& object : onStage_)
        for (Component* component : object->GetAll<Component>())
            if (component->shown_) running.push_back(component);
    for (Component* component : running) {
        if (!component->shown_) continue;
        try {
            notice(*component);
        } catch (...) {
            LogCaught("a notice to all components");
        }
    }
}

void SceneObject::DestroyAfter(float seconds) {
    ObjectWorld::Instance().due_.push_back({this, Clock::GameTime() + seconds});
}

void ObjectWorld::DestroyDue() {
    const auto isOver = [](const Due& due) { return !due.object || due.at < Clock::GameTime(); };
    std::vector<Due> over;
    std::ranges::copy_if(due_, std::back_inserter(over), isOver);
    std::erase_if(due_, isOver);
    for (const Due& due : over)
        if (due.object) due.object->Destroy();
}

void ObjectWorld::FreeDestroyed() {
    DestroyDue();
    Scenes::FinishLoads();
    Free();
}

// Frees what has been destroyed. What is destroyed by hooks and destructors meanwhile waits for the next
// time.
void ObjectWorld::Free() {
    const auto destroyed = std::exchange(destroyed_, {});
    const auto bereft = std::exchange(bereft_, {});
    if (destroyed.empty() && bereft.empty()) return;
    for (const auto& object : destroyed) object->End();  // Code that ran to its end may have added something.

    const auto isGone = [](const auto& component) { return component->IsGone(); };
    for (auto* list : {&new_, &fixedSteps_, &frames_, &lateFrames_}) std::erase_if(*list, isGone);
    for (SceneObject* object : bereft) std::erase_if(object->components_, isGone);
}

void ObjectWorld::Clear() {
    Scenes::Forget();
    due_.clear();
    // The open scene goes first: what outlives scenes is still there for its last hooks.
    for (SceneObject* object : SceneObject::OnStage())
        if (!object->KeepsAcrossScenes()) object->Destroy();
    // What is destroyed may leave something behind, but not for ever.
    for (int round = 0; round < 10 && !(onStage_.empty() && destroyed_.empty()); ++round) {
        for (SceneObject* object : SceneObject::OnStage()) object->Destroy();
        Free();
    }
    steps_ = StepsUntilNow();
}
