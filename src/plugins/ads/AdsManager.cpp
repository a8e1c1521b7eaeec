#include "plugins/ads/AdsManager.h"

#include <algorithm>
#include <ranges>
#include <tuple>
#include <utility>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/system/Program.h"
#include "plugins/AdsEventDispatcher.h"
#include "plugins/SDK.h"
#include "util/DebugUtil.h"

// The service with which the player signs in counts what its own advertisements have led to.
static void LogAdEvent(const AdsUnitDefine& unit, AD_Event_Type event) {
    if (IUserLogin* login = SDK::Instance().loginService) login->LogAdEvent(unit.m_Type, event);
}

AdsManager::AdsManager(AdsEventDispatcher& reports) : reports_(reports) {
    reports.onAdsLoadFinish.Add(Bound(this, &AdsManager::OnAdsLoadFinish));
    reports.onAdsPlayFinish.Add(Bound(this, &AdsManager::OnAdsPlayFinish));
    reports.onAdsAvailabilityChanged.Add(Bound(this, &AdsManager::OnAdsAvailabilityChanged));
    reports.onAdsWatched.Add(Bound(this, &AdsManager::OnAdsWatched));
    reports.onAdsClick.Add(
        Bound(this, [](const AdsUnitDefine& unit) { LogAdEvent(unit, AD_Event_Type::Click); }));
    reports.onAdsImpression.Add(
        Bound(this, [](const AdsUnitDefine& unit) { LogAdEvent(unit, AD_Event_Type::Impression); }));
}

void AdsManager::Register(const std::string& name, std::unique_ptr<IAdsProvider> provider) {
    provider->Initialize();
    m_PluginsMap_[name] = std::move(provider);
}

void AdsManager::HandleLoad(AD_Type type) {
    for (const auto& provider : m_PluginsMap_ | std::views::values) provider->HandleLoad(type);
}

// ---- What is there ----

void AdsManager::OnAdsLoadFinish(const AdsUnitDefine& unit, const SDKError& error) {
    if (error.err != Constants::kErrorSuccess && error.err != Constants::kErrorDelayed)
        return EventManager::Instance().Trigger<AdsLoadFailEvent>().Trigger();
    std::vector<AdsUnitDefine>& ready = kinds_[unit.m_Type].ready;
    ready.push_back(unit);
    std::ranges::sort(ready, std::greater(),
                      [](const AdsUnitDefine& each) { return std::tuple(each.m_EcpmFloor, each.m_Weight); });
}

bool AdsManager::IsReady(AD_Type type) const {
    const auto kind = kinds_.find(type);
    if (Program::Network() == Program::Reachability::None || kind == kinds_.end()) return false;
    return std::ranges::any_of(kind->second.ready, [this](const AdsUnitDefine& unit) {
        return m_PluginsMap_.at(unit.m_PluginName)->IsAdsReady(unit);
    });
}

void AdsManager::OnAdsAvailabilityChanged(const AdsUnitDefine& unit, bool available) {
    DebugUtil::Log(
        "AdsManager.OnAdsAvailabilityChanged ----> ads availablility changed for id:{0}, new state is {1}",
        unit.m_PluginName, available);
}

// ---- Showing it ----

// A service may have lost what it had loaded: then the next best is asked for.
bool AdsManager::Play(AD_Type type, Callback<bool> ended, const std::string& placement) {
    Kind& kind = kinds_[type];
    while (!kind.ready.empty()) {
        const AdsUnitDefine unit = kind.ready.front();
        kind.ready.erase(kind.ready.begin());
        if (!m_PluginsMap_.at(unit.m_PluginName)->PlayAds(unit, placement)) continue;
        DebugUtil::Log("{0} shows an advertisement at {1}, {2} more are ready", unit.m_PluginName, placement,
                       kind.ready.size());
        kind.ended = std::move(ended);
        return true;
    }
    return false;
}

void AdsManager::EndUnseen(AD_Type type) {
    for (const auto& provider : m_PluginsMap_ | std::views::values) provider->EndUnseen(type);
}

// ---- What became of it ----

// Of a video that was shown, the next report tells whether it pays.
void AdsManager::OnAdsPlayFinish(const AdsUnitDefine& unit, const SDKError& error) {
    const bool isShown = error.err == Constants::kErrorSuccess;
    DebugUtil::Log("AdsManager.OnAdsPlayFinish ----> ads play finished for id:{0}, error is {1}",
                   unit.m_PluginName, isShown ? "null" : error.ToString());
    if (unit.m_Type == AD_Type::RewardVideo && isShown) return;
    kinds_[unit.m_Type].ended(isShown);
}

void AdsManager::OnAdsWatched(const AdsUnitDefine& unit) {
    DebugUtil::Log("AdsManager.OnAdsWatched");
    kinds_[unit.m_Type].ended(unit.m_Need_Reward);
}
