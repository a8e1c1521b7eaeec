/*
 * Puts a monitor on a button that offers a video, and lets it count while the button lies on the
 * screen, is usable and no advertising rule refuses the video.
 */
#include "ads/AdRewardedVideoPlacementMonitor.h"

#include <utility>

#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "plugins/PluginStructs.h"
#include "protocol/bi.pb.h"
#include "ui/UIRoot.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

REGISTER_COMPONENT(AdRewardedVideoPlacementMonitor);

void AdRewardedVideoPlacementMonitor::Bind(SceneObject* button, const std::string& placement,
                                           CustomCheck customCheck) {
    if (button && AdSubSystem::Instance().HasAds())
        button->GetOrAdd<AdRewardedVideoPlacementMonitor>().Watch(placement, std::move(customCheck));
}

bool AdRewardedVideoPlacementMonitor::IsSeen() const {
    // A position exactly on the edge counts as outside. ShouldShow is asked last and without
    // analytics, since this question is repeated and its refusals would otherwise be reported each
    // time.
    const Vec2 screen = Screen::Size(), at = UIRoot::Instance().mUICamera->ToScreen(Owner().Position());
    return at.x > 0 && at.y > 0 && at.x < screen.x && at.y < screen.y && AdPlacementMonitor::IsSeen() &&
           AdLogicManager::Instance().ShouldShow(AD_Type::RewardVideo, placementId_, false);
}

int AdRewardedVideoPlacementMonitor::Event() const {
    return BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_SHOULD_DISPLAY;
}
