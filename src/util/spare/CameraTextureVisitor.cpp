#include "util/spare/CameraTextureVisitor.h"

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "util/DebugUtil.h"
#include "util/spare/RenderTextureFactory.h"

namespace {

REGISTER_COMPONENT(CameraTextureVisitor);

}  // namespace

void CameraTextureVisitor::LateFrame() {
    const Camera* camera = Owner().Get<Camera>();
    // The request is read after the camera checks, so it waits while the camera is off. With no RT
    // it is used up all the same.
    if (!camera || !camera->IsRunning() || !CopyRTOnce() || !RT) return;
    RT->Take(*camera);
    DebugUtil::Log("Camera[{0}]:Blit a render texture", Owner().name);
}
