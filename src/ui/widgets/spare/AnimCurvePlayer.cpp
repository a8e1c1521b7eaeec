#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"

namespace {

// Brings its object to another one, as fast as a curve says, whenever isPlay is set.
class AnimCurvePlayer : public Component {
public:
    std::vector<AnimatorKey> TimeAnimationCurve{{0, 0}, {1, 1}};  // The share of the way.
    Ref<SceneObject> targetTransform;
    bool isPlay = false;
    FIELDS(AnimCurvePlayer, TimeAnimationCurve, targetTransform, isPlay)

    void Started() override { initiallyPosition_ = Owner().Position(); }

    void Frame() override {
        if (!isPlay) playTimer_ = 0;
        if (!isPlay || !targetTransform || TimeAnimationCurve.empty()) return;
        playTimer_ += Clock::FrameTime();
        const float share = ValueAt(TimeAnimationCurve, Ease::InOutSine, playTimer_);
        Owner().SetPosition(
            Mix(initiallyPosition_, targetTransform->Position(), std::clamp(share, 0.0f, 1.0f)));
        if (share >= 1) isPlay = false, playTimer_ = 0;
    }

private:
    Vec3 initiallyPosition_;
    float playTimer_ = 0;
};
REGISTER_COMPONENT(AnimCurvePlayer);

}  // namespace
