/*
 * Brings what a camera sees into an image, in two ways. SceneRenderer keeps the camera switched
 * off and takes its picture anew each frame until the time is up. SceneRenderer2 lets the camera
 * draw by itself while the image is transparent, then has the camera's CameraTextureVisitor copy
 * one frame and shows that. In both, a new Render stops the routine of the one before.
 */
#include "home/view/spare/SceneRenderer.h"

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "framework/RoutineManager.h"
#include "home/view/spare/RoomView.h"
#include "util/spare/CameraTextureVisitor.h"
#include "util/spare/RenderTextureFactory.h"

SceneRenderer::SceneRenderer(const std::string& name, Camera& camera, Image& image)
    : _camera_(&camera), _image_(&image) {
    // The texture gets the size that the image has now, and isn't made anew when the image changes
    // later.
    const Vec2 size = image.Owner().Rectangle()->Size();
    _rt_ = RenderTextureFactory::Instance().Create(name, int(size.x), int(size.y), 24);
    camera.SetEnabled(false);  // The camera draws into the image, not on the screen.
}

SceneRenderer::~SceneRenderer() {
    _coRender_.Stop();
    // The image lets go of the picture before the texture behind it is destroyed.
    if (_image_) _image_->SetTexture(nullptr);
    if (RenderTextureFactory::HasInstance()) RenderTextureFactory::Instance().Destroy(_rt_);
}

void SceneRenderer::Render(float time) {
    _coRender_.Stop();
    _coRender_ = RoutineManager::Instance().StartRoutine(Follow(this, time));
}

Routine SceneRenderer::Follow(Ref<SceneRenderer> self, float time) {
    // Even a time of 0 shows one frame, as the first test is 0 <= 0. The renderer may be destroyed
    // during a wait, so self is tested before each round.
    for (float passed = 0; self && passed <= time; passed += Clock::FrameTime()) {
        self->Show();
        co_await EndOfFrame();
    }
}

void SceneRenderer::Show() {
    if (!_camera_ || !_image_) return;
    _rt_->Take(*_camera_);
    _image_->SetTexture(_rt_->picture);
}

SceneRenderer2::SceneRenderer2(Camera& camera, Image& image) : _camera_(&camera), _image_(&image) {}

SceneRenderer2::~SceneRenderer2() {
    _coRender_.Stop();
    if (!_camera_) return;
    _camera_->SetEnabled(false);
    if (RenderTextureFactory::HasInstance()) RenderTextureFactory::Instance().Destroy(Visitor().RT);
    // The visitor sits on the camera's object and can outlive this renderer, so it mustn't keep
    // the destroyed texture.
    Visitor().RT = nullptr;
}

CameraTextureVisitor& SceneRenderer2::Visitor() const {
    return _camera_->Owner().GetOrAdd<CameraTextureVisitor>();
}

void SceneRenderer2::Render(float time) {
    _camera_->SetEnabled(true);
    _image_->colour.a = 0;
    _coRender_.Stop();
    _coRender_ = RoutineManager::Instance().StartRoutine(Freeze(this, time));
}

Routine SceneRenderer2::Freeze(Ref<SceneRenderer2> self, float time) {
    co_await Seconds(time);
    co_await EndOfFrame();
    // Renderer, camera or image may have gone during the waits, so they are tested here and again
    // after the next one.
    if (!self || !self->_camera_ || !self->_image_) co_return;
    CameraTextureVisitor& visitor = self->Visitor();
    const Vec2 size = RoomView::Instance().GetViewportRectSize();
    // The texture stays with the visitor, so a later Render uses it again in the size it was first
    // made.
    if (!visitor.RT)
        visitor.RT = RenderTextureFactory::Instance().Create("SceneRenderer2", int(size.x), int(size.y), 0);
    // This only asks for the copy; another frame has to end before the picture is used.
    visitor.SetCopyRTOnce(true);
    co_await EndOfFrame();
    if (!self || !self->_camera_ || !self->_image_) co_return;
    self->_image_->SetTexture(self->Visitor().RT->picture);
    self->_image_->colour = {};
    // The camera stops only when the still picture is in place, so that no gap shows between them.
    self->_camera_->SetEnabled(false);
}
