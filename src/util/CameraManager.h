#pragma once

#include <memory>
#include <string>

#include "engine/objects/Ref.h"

class Camera;
class Texture;

// Finds the camera that shows the scene, and keeps a picture of the room for the time in which the player is
// away: a level is played in front of it.
class CameraManager {
public:
    // The scene's own camera, whatever hides it meanwhile; none when the scene has none.
    static Camera* MainCamera();

    // Takes the picture of the room, in half the window's size.
    static void SaveRoom2Tex();
    // The picture taken last; none before, and in a run that draws nothing.
    inline static std::shared_ptr<Texture> BGTexture;

    // ---- Spare: the game does without these ----

    // The camera of the windows.
    static Camera* UICamera();
    // A camera on an object of its own, which outlives scene changes.
    static Camera& CreateCamera(const std::string& name);
    static void DestroyCamera(Camera* camera);
    // Draws what all cameras see at once, instead of at the frame's end.
    static void ReRenderAll();

private:
    inline static Ref<Camera> _mainCamera_;
};
