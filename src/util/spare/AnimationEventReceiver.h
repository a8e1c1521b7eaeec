#pragma once

#include <functional>
#include <string>

#include "engine/objects/Component.h"

struct AnimatorState;
class Animator;

// Passes the events of animations on to whoever has asked for their word. There is one listener for each word
// in the whole game, wherever the animation plays.
class AnimationEventReceiver : public Component {
public:
    static void AddCallback(const std::string& param, std::function<void()> callback);
    static void RemoveCallback(const std::string& param);

    void OnAnimationEvent(const std::string& param);
    METHODS(AnimationEventReceiver, OnAnimationEvent)
};

class AnimatorUtils {
public:
    // The animator's state of this name, or none.
    static const AnimatorState* GetClipInfo(const Animator& animator, const std::string& clipName);
};
