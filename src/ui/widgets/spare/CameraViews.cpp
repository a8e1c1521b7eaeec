#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

namespace {

// Keeps what is costly, its child "RenderNode", only while a camera sees the place.
class UIRenderVisible : public Component {
public:
    Ref<SceneObject> firstChild;
    FIELDS(UIRenderVisible, firstChild)

    // Shows it for some seconds wherever it is.
    void ForceActive() {
        if (firstChild) firstChild->SetActive(true);
        forced_.Stop();
        forced_ = Start(WaitForced());
    }
    METHODS(UIRenderVisible, ForceActive)

    void Created() override {
        if (!firstChild) firstChild = Owner().Find("RenderNode");
    }
    void LateFrame() override {
        const Camera* camera = Camera::For(Owner().layer);
        if (forced_.IsRunning() || !firstChild || !camera || !Owner().Rectangle()) return;
        firstChild->SetActive(camera->View().Overlaps(Owner().Rectangle()->WorldArea()));
    }

private:
    static Routine WaitForced() { co_await Seconds(5); }
    RoutineHandle forced_;
};
REGISTER_COMPONENT(UIRenderVisible);

// Lets the camera of an upright scene see all of its width on a narrow screen.
class AdaptiveScreen : public Component {
public:
    Ref<Camera> sceneCameras;
    FIELDS(AdaptiveScreen, sceneCameras)

    void Started() override {
        constexpr float standard = 768.0f / 1365;
        const float shape = Screen::Size().x / Screen::Size().y;
        if (sceneCameras && shape < standard) sceneCameras->size *= standard / shape;
    }
};
REGISTER_COMPONENT(AdaptiveScreen);

}  // namespace
