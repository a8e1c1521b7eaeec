#include "ads/AdRewardedVideoPlacementMonitor.h"

#include <utility>

#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "network/BIManager.h"
#include "plugins/PluginStructs.h"
#include "protocol/bi.pb.h"
#include "ui/UIRoot.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

REGISTER_COMPONENT(AdRewardedVideoPlacementMonitor);

void AdRewardedVideoPlacementMonitor::Bind(SceneObject* button, const std::string& placement,
                                           std::function<bool()> customCheck) {
    if (!button || !AdSubSystem::Instance().HasAds()) return;
    auto* monitor = button->Get<AdRewardedVideoPlacementMonitor>();  // Of the last time that it was open.
    if (!monitor) monitor = &button->Add<AdRewardedVideoPlacementMonitor>();
    monitor->placementId_ = placement;
    monitor->customCheck_ = std::move(customCheck);
}

void AdRewardedVideoPlacementMonitor::Created() {
    AdLogicManager::Instance().RegisterPlacementMonitor(*this);
}

bool AdRewardedVideoPlacementMonitor::IsSeen() const {
    const auto* button = Owner().Get<Button>();  // None where several make one offer.
    if ((button && !button->CanTap()) || !Owner().IsActive()) return false;
    const Vec2 screen = Screen::Size(), at = UIRoot::Instance().mUICamera->ToScreen(Owner().Position());
    return at.x > 0 && at.y > 0 && at.x < screen.x && at.y < screen.y &&
           AdLogicManager::Instance().ShouldShow(AD_Type::RewardVideo, placementId_, false) &&
           (!customCheck_ || customCheck_());
}

void AdRewardedVideoPlacementMonitor::Check() {
    if (std::exchange(wasSeen_, IsSeen()) || !wasSeen_) return;
    BIManager::Instance().SendCommonMonetizationAdEvent(
        BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_SHOULD_DISPLAY, placementId_, 0, {});
}
