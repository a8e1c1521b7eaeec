#include "util/CameraManager.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "util/CommonUtils.h"
#include "util/SceneObjectFactory.h"

Camera* CameraManager::MainCamera() {
    if (!_mainCamera_) _mainCamera_ = Camera::For(Layers::Number("Default"));
    return _mainCamera_.Get();
}

Camera* CameraManager::UICamera() { return Camera::For(Layers::Number("UI")); }

void CameraManager::SaveRoom2Tex() {
    const Vec2 screen = Screen::Size();
    const int width = int(screen.x), height = int(screen.y);
    CommonUtils::Log(std::to_string(width) + " X " + std::to_string(height), ColorOfLog::magenta);
    const Camera* camera = MainCamera();
    BGTexture = camera ? camera->Snapshot(width / 2, height / 2) : nullptr;
}

Camera& CameraManager::CreateCamera(const std::string& name) {
    SceneObject& object = SceneObjectFactory::Create(true);
    object.name = name;
    return object.Add<Camera>();
}

void CameraManager::DestroyCamera(Camera* camera) {
    if (camera) SceneObjectFactory::Destroy(&camera->Owner());
}

void CameraManager::ReRenderAll() { Renderer::Draw(); }
