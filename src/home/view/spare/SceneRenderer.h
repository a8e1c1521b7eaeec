#pragma once

#include <memory>
#include <string>

#include "engine/objects/Component.h"

class Camera;
class CameraTextureVisitor;
class Image;
struct RenderTexture;

// Shows in an image what a camera of its own sees, for a while.
class SceneRenderer : public Object {
public:
    SceneRenderer(const std::string& name, Camera& camera, Image& image);
    ~SceneRenderer() override;

    // Follows the camera for so many seconds; then the image stands still.
    void Render(float time);

private:
    static Routine Follow(Ref<SceneRenderer> self, float time);
    void Show();

    Ref<Camera> _camera_;
    Ref<Image> _image_;
    std::shared_ptr<RenderTexture> _rt_;
    RoutineHandle _coRender_;
};

// Lets a camera draw for a while, and then puts a still picture of it in its place.
class SceneRenderer2 : public Object {
public:
    SceneRenderer2(Camera& camera, Image& image);
    ~SceneRenderer2() override;

    void Render(float time);

private:
    static Routine Freeze(Ref<SceneRenderer2> self, float time);
    CameraTextureVisitor& Visitor() const;

    Ref<Camera> _camera_;
    Ref<Image> _image_;
    RoutineHandle _coRender_;
};
