/*
 * Makes and removes cameras together with the scene objects that carry them, finds the interface's
 * camera through UIRoot, and has the renderer draw at once.
 */
#include "util/CameraManager.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "ui/UIRoot.h"
#include "util/SceneObjectFactory.h"

Camera* CameraManager::UICamera() { return UIRoot::Instance().mUICamera.Get(); }

Camera& CameraManager::CreateCamera(const std::string& name) {
    SceneObject& object = SceneObjectFactory::Create(true);
    object.name = name;
    return object.Add<Camera>();
}

void CameraManager::DestroyCamera(Camera* camera) {
    // The whole object goes, not just its camera.
    if (camera) SceneObjectFactory::Destroy(&camera->Owner());
}

void CameraManager::ReRenderAll() { Renderer::Draw(); }
