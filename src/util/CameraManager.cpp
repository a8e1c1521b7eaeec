/*
 * Looks up the scene's camera when its cached reference is empty, and takes the room's picture
 * through it.
 */
#include "util/CameraManager.h"

#include "engine/draw/Camera.h"
#include "util/CommonUtils.h"

Camera* CameraManager::MainCamera() {
    if (!_mainCamera_) _mainCamera_ = Camera::For(Layers::Number("Default"));
    return _mainCamera_.Get();
}

void CameraManager::SaveRoom2Tex() {
    const Vec2 screen = Screen::Size();
    const int width = int(screen.x), height = int(screen.y);
    CommonUtils::Log(std::to_string(width) + " X " + std::to_string(height), ColorOfLog::magenta);
    const Camera* camera = MainCamera();
    // Without a camera, the earlier picture is dropped, not kept.
    BGTexture = camera ? camera->Snapshot(width / 2, height / 2) : nullptr;
}
