#pragma once

#include <functional>

class Component;

// Everything that is on stage, as the frame loop sees it: whose hooks run now, who starts, who is freed.
class ObjectWorld {
public:
    static ObjectWorld& Instance();

    void StartNew();    // Runs Started for what was created before this frame.
    void FixedSteps();  // As many as the frame's game time calls for.
    void Frames();
    void LateFrames();
    void FreeDestroyed();  // Ends the frame: changes the scene if asked, frees the memory of what is gone.

    // Calls a notice on every running component, in the order of their creation.
    void Tell(const std::function<void(Component&)>& notice);
    // Destroys everything, hooks included: the end of the game, or of a test.
    void Clear();

private:
    ObjectWorld();
    ~ObjectWorld();
    friend class Component;
    friend class SceneObject;
    friend struct SceneChange;
    struct State;
    State* state_;
};
