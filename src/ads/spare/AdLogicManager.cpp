/*
 * Puts ads on the screen once ShouldShow has agreed, and otherwise returns false before the ads
 * plugin is called. Banners and Mrecs are shown at once, while other types go to Ask as a request
 * that carries the caller's answer. The offer wall is reported before it opens, and again if it
 * has paid.
 */
#include "ads/AdLogicManager.h"

#include <utility>

#include "network/BIManager.h"
#include "plugins/SDK.h"
#include "plugins/ads/AdsManager.h"
#include "protocol/bi.pb.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

bool AdLogicManager::TryShow(AD_Type type, const std::string& placement, Callback<bool> answer) {
    if (!ShouldShow(type, placement, type == AD_Type::Interstitial)) return false;
    if (type == AD_Type::Banner)
        SDK::Instance().m_AdsManager->ShowBanner();
    else if (type == AD_Type::Mrec)
        SDK::Instance().m_AdsManager->ShowMrec();
    else
        Ask(std::make_shared<Request>(Request{type, placement, {}, [] {}, std::move(answer)}));
    // True means that the ad was asked for, not that it was seen. For a banner or Mrec the answer
    // is dropped uncalled.
    return true;
}

bool AdLogicManager::TryShowOfferWallInternal(const std::string& placement, const std::string& name,
                                              int wait_request_millisecond, Callback<bool> before,
                                              Callback<bool> after) {
    if (!ShouldShow(AD_Type::OfferWall, placement, false)) return false;
    auto& reports = BIManager::Instance();
    reports.SendCommonMonetizationAdEvent(BiEventCommon::COMMON_MONETIZATION_EVENT_OFFERWALL_AD_DISPLAY,
                                          placement, 0, {});
    reports.LocalBackupImmediately();
    // Holds its own copy of the placement and the moved callback, so it doesn't depend on this
    // call's arguments when the wall ends.
    const auto ended = [placement, after = std::move(after)](bool isPaid) {
        if (isPaid)
            BIManager::Instance().SendCommonMonetizationAdEvent(
                BiEventCommon::COMMON_MONETIZATION_EVENT_OFFERWALL_AD_DISPLAY_SUCCESS, placement, 0, {});
        after(isPaid);
    };
    return SDK::Instance().m_AdsManager->ShowOfferwall(name, wait_request_millisecond, std::move(before),
                                                       ended);
}
