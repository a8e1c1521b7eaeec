#pragma once

#include "engine/objects/Component.h"
#include "framework/SubSystem.h"

// Lets plain classes run routines, which need a component: it keeps one for everybody, across scene changes.
class RoutineManager : public GlobalSystem<RoutineManager>, public IInitable {
public:
    RoutineManager();
    void Init() override;
    void Release() override;

    // Starts a routine now; the handle is empty after Release.
    RoutineHandle StartRoutine(Routine routine);

    // ---- Spare: the game does without these ----

    void StopRoutine(RoutineHandle& routine);
    void StopAllRoutines();

private:
    Ref<SceneObject> go_;
    Ref<Component> routineHost_;
};
