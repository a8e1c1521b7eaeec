/*
 * Attaches a placement monitor to a button and gives it the offer wall's event to report; binding
 * the same button again reuses the component it has and calls Watch anew.
 */
#include "ads/spare/AdOfferWallPlacementMonitor.h"

#include <utility>

#include "engine/objects/SceneObject.h"
#include "protocol/bi.pb.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

REGISTER_COMPONENT(AdOfferWallPlacementMonitor);

void AdOfferWallPlacementMonitor::Bind(SceneObject& button, const std::string& placement,
                                       CustomCheck customCheck) {
    button.GetOrAdd<AdOfferWallPlacementMonitor>().Watch(placement, std::move(customCheck));
}

int AdOfferWallPlacementMonitor::Event() const {
    return BiEventCommon::COMMON_MONETIZATION_EVENT_OFFERWALL_AD_SHOULD_DISPLAY;
}
