/*
 * Reports to analytics the moment a watched button becomes usable, by comparing what IsSeen says
 * at each Check with what it said at the one before.
 */
#include "ads/AdPlacementMonitor.h"

#include <utility>

#include "ads/AdLogicManager.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "network/BIManager.h"
#include "util/DebugUtil.h"

void AdPlacementMonitor::Created() { AdLogicManager::Instance().RegisterPlacementMonitor(*this); }

void AdPlacementMonitor::Watch(const std::string& placement, CustomCheck customCheck) {
    placementId_ = placement;
    customCheck_ = std::move(customCheck);
}

bool AdPlacementMonitor::IsSeen() const {
    const auto* button = Owner().Get<Button>();  // None where several make one offer.
    return (!button || button->IsUsable()) && Owner().IsActive() && (!customCheck_ || customCheck_());
}

void AdPlacementMonitor::Check() {
    // exchange hands back the old answer while wasSeen_ takes the new one, so only a step from
    // false to true gets past.
    if (std::exchange(wasSeen_, IsSeen()) || !wasSeen_) return;
    DebugUtil::Log("{0} offers an advertisement", placementId_);
    BIManager::Instance().SendCommonMonetizationAdEvent(Event(), placementId_, 0, {});
}
