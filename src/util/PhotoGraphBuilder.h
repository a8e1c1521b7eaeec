#pragma once

#include <memory>
#include <string>

#include "engine/objects/Ref.h"

class Camera;
class Texture;

// Takes photographs of what a camera sees, as the bytes of a file.
class PhotoGraphBuilder {
public:
    enum class ImageFormat { JPG, TGA, PNG };

    explicit PhotoGraphBuilder(Camera* camera, ImageFormat format = ImageFormat::JPG)
        : _camera_(camera), _format_(format) {}

    // As large as the window; none without a camera, and in a run that draws nothing.
    std::shared_ptr<Texture> CamCapture2Texture() const;
    // Empty when there is no picture.
    std::string CamCapture() const;

    // ---- Spare: the game does without these ----

    void SetCamera(Camera* camera) { _camera_ = camera; }
    void SetImageFormat(ImageFormat format) { _format_ = format; }

private:
    Ref<Camera> _camera_;
    ImageFormat _format_;
};
