/*
 * Keeps a signal for each word that was hooked; an animation's event looks its word up there and
 * fires it.
 */
#include "util/CommonMessageReceiver.h"

#include "engine/objects/SceneObject.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(CommonMessageReceiver);

}  // namespace

CommonMessageReceiver& CommonMessageReceiver::GetReceiver(SceneObject& object) {
    return CommonUtils::MustGetComponent<CommonMessageReceiver>(object);
}

void CommonMessageReceiver::HookAniCB(const std::string& param, Callback<> callback) {
    if (!callback) return CommonUtils::LogError("hook a null callback for " + param);
    m_AniCB_[param].Add(std::move(callback));
}

void CommonMessageReceiver::OnAnimationEvent(const std::string& param) {
    CommonUtils::Log("OnAnimationEvent " + param);
    const auto hooked = m_AniCB_.find(param);
    // Looked up with find, since [] would add an empty signal for a word that nobody hooked.
    if (hooked != m_AniCB_.end()) hooked->second();
}
