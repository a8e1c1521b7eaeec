#pragma once

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "util/PhotoGraphBuilder.h"

// Takes photographs of what one camera sees, as JPEG files.
class PhotoGrapher {
public:
    explicit PhotoGrapher(Camera* camera) : builder_(camera) {}
    // Empty when there is no picture.
    std::string CamCapture() const { return builder_.CamCapture(); }

private:
    PhotoGraphBuilder builder_;
};

// Puts a component beside a camera that changes what it draws, and takes it away again.
class PostProcessingUtils {
public:
    template <class T>
    static T& AddPostProcessing(Camera& camera) {
        return camera.Owner().GetOrAdd<T>();
    }
    template <class T>
    static void RemovePostProcessing(Camera& camera) {
        if (T* effect = camera.Owner().Get<T>()) camera.Owner().Remove(*effect);
    }
};
