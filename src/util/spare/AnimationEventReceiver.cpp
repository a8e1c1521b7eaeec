/*
 * Hands an animation's event to the callback kept under its word. The callbacks lie in one map for
 * all receivers, so adding and removing need no instance.
 */
#include "util/spare/AnimationEventReceiver.h"

#include "engine/time/Animator.h"

namespace {

REGISTER_COMPONENT(AnimationEventReceiver);

std::map<std::string, std::function<void()>> callbacks;

}  // namespace

void AnimationEventReceiver::AddCallback(const std::string& param, std::function<void()> callback) {
    // A second callback for the same word replaces the first.
    callbacks[param] = std::move(callback);
}

void AnimationEventReceiver::RemoveCallback(const std::string& param) { callbacks.erase(param); }

void AnimationEventReceiver::OnAnimationEvent(const std::string& param) {
    const auto found = callbacks.find(param);
    if (found == callbacks.end()) return;
    // The copy keeps the function alive while it runs, even if its entry is erased.
    const auto callback = found->second;  // The listener may remove itself.
    callback();
}

const AnimatorState* AnimatorUtils::GetClipInfo(const Animator& animator, const std::string& clipName) {
    for (const auto& [name, state] : animator.states)
        if (name == clipName) return &state;
    return nullptr;
}
