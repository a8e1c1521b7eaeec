#pragma once

#include "engine/draw/Camera.h"
#include "framework/Manager.h"

// The root of everything that lies over the game: the canvas of the windows, its camera, and the loading screen.
// It stands in the first scene and outlives all others.
class UIRoot : public Manager<UIRoot> {
public:
    Ref<SceneObject> mRoot;       // Windows are its children; the last one lies on top.
    Ref<Camera> mUICamera;
    Ref<SceneObject> mUILoading;  // The loading screen, filled by the loading sequence.
    FIELDS(UIRoot, mRoot, mUICamera, mUILoading)

    void Created() override;
};
