#pragma once

#include <map>
#include <string>

#include "engine/objects/Component.h"

// Lets code hear the events of an object's animations: "OpenFinish" when a chest has opened. It sits on the
// object whose animations call it.
class CommonMessageReceiver : public Component {
public:
    // The object's receiver, added when it is missing.
    static CommonMessageReceiver& GetReceiver(SceneObject& object);

    // Calls this whenever an animation sends this word, after those that were hooked before.
    void HookAniCB(const std::string& param, Callback<> callback);

    void OnAnimationEvent(const std::string& param);
    METHODS(CommonMessageReceiver, OnAnimationEvent)

private:
    std::map<std::string, Signal<>> m_AniCB_;
};
