#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

class Component;
class SceneObject;

// Everything that is on stage, as the frame loop sees it: whose hooks run now, who starts, who is freed.
// Hooks run in the order in which their components first started.
class ObjectWorld {
public:
    static ObjectWorld& Instance();

    void StartNew();    // Runs Started for what has been shown since the last frame's turn.
    void FixedSteps();  // As many as the frame's game time calls for.
    void Frames();
    void LateFrames();
    void FreeDestroyed();  // Ends the frame: changes the scene if asked, frees the memory of what is gone.

    // Calls a notice on every running component, parents before children.
    void Tell(const std::function<void(Component&)>& notice);
    // Destroys everything, hooks included: the end of the game, or of a test. Only between two frames.
    void Clear();

private:
    friend class Component;
    friend class SceneObject;
    friend class Blueprint;
    struct Due;
    using Hook = void (Component::*)();

    ObjectWorld();
    ~ObjectWorld();
    void Run(const std::vector<Component*>& components, Hook hook, const char* name);
    void DestroyDue();
    void Free();

    std::vector<std::unique_ptr<SceneObject>> onStage_;
    std::vector<std::unique_ptr<SceneObject>> destroyed_;  // Kept to the end of the frame.
    std::vector<SceneObject*> bereft_;                     // Have lost a component in this frame.
    std::vector<Component*> new_;                          // Shown, but not started.
    std::vector<Component*> fixedSteps_, frames_, lateFrames_;
    std::vector<Due> due_;
    std::int64_t steps_ = 0;
};
