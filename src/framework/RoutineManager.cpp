/*
 * Keeps one object with a bare component on it, and starts the routines of other classes there.
 * Init has to come before StartRoutine, which otherwise hands back an empty handle.
 */
#include "framework/RoutineManager.h"

#include "engine/objects/SceneObject.h"
#include "util/SceneObjectFactory.h"

namespace {

// Has no behaviour of its own; routines run on it.
class MBRoutine : public Component {};

}  // namespace

RoutineManager::RoutineManager() : go_(&SceneObjectFactory::Create(true)) {}

void RoutineManager::Init() {
    go_->name = "Framework.RoutineManager";
    routineHost_ = &go_->Add<MBRoutine>();
}

void RoutineManager::Release() {
    routineHost_ = nullptr;
    SceneObjectFactory::Destroy(go_.Get());
}

RoutineHandle RoutineManager::StartRoutine(Routine routine) {
    return routineHost_ ? routineHost_->Start(std::move(routine)) : RoutineHandle();
}
