/*
 * Hands each call on to the services in the order in which they were added. An empty group has no
 * advertisement, and its other calls do nothing.
 */
#include "plugins/spare/GroupProviders.h"

#include <algorithm>

bool GroupAdsProvider::PlayAds(const AdsUnitDefine& unit) {
    // any_of stops at the first service that returns true, so one that refuses is passed over and
    // those after the successful one aren't asked.
    return std::ranges::any_of(m_AllService_, [&](IAdsProvider* ads) { return ads->PlayAds(unit, ""); });
}
bool GroupAdsProvider::IsAdsReady(const AdsUnitDefine& unit) {
    return std::ranges::any_of(m_AllService_, [&](IAdsProvider* ads) { return ads->IsAdsReady(unit); });
}
void GroupAdsProvider::PreloadAds(AD_Type type) {
    for (IAdsProvider* ads : m_AllService_) ads->HandleLoad(type);
}

void GroupLogProvider::SendLog(const std::string& logFilePath) {
    for (ILogProvider* log : m_AllService_) log->SendLog(logFilePath);
}
void GroupLogProvider::SendErrorReport(const PARAMErrorReport& report) {
    for (ILogProvider* log : m_AllService_) log->SendErrorReport(report);
}
