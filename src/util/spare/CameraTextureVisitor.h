#pragma once

#include <memory>
#include <utility>

#include "engine/objects/Component.h"

struct RenderTexture;

// Beside a camera: keeps a copy of the next picture that it draws, once somebody has asked for it.
class CameraTextureVisitor : public Component {
public:
    std::shared_ptr<RenderTexture> RT;  // Where the copy goes.

    void SetCopyRTOnce(bool copies) { _copyRTOnce_ = copies; }
    // Whether one is asked for. Whoever reads that takes the request away.
    bool CopyRTOnce() { return std::exchange(_copyRTOnce_, false); }

    void LateFrame() override;

private:
    bool _copyRTOnce_ = false;
};
