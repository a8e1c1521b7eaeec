#include "plugins/ads/AdsManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <tuple>
#include <utility>

#include "engine/system/Program.h"
#include "plugins/AdsEventDispatcher.h"
#include "util/DebugUtil.h"

AdsManager::AdsManager(AdsEventDispatcher& reports) {
    reports.onAdsLoadFinish.Add(Bound(this, &AdsManager::OnAdsLoadFinish));
    reports.onAdsPlayFinish.Add(Bound(this, &AdsManager::OnAdsPlayFinish));
    reports.onAdsWatched.Add(Bound(this, &AdsManager::OnAdsWatched));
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
    if (error.err != Constants::kErrorSuccess && error.err != Constants::kErrorDelayed) return;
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

std::string AdsManager::StatusOf(AD_Type type) const {
    std::string lines;
    if (const auto kind = kinds_.find(type); kind != kinds_.end())
        for (const AdsUnitDefine& unit : kind->second.ready)
            lines += fmt::format("{} | {} | {}\n", unit.m_PluginName, unit.m_EcpmFloor, unit.m_Weight);
    return lines;
}

int AdsManager::RewardBufferCount() const {
    const auto videos = kinds_.find(AD_Type::RewardVideo);
    return videos == kinds_.end() ? 0 : int(videos->second.ready.size());
}

// ---- Showing it ----

// A service may have lost what it had loaded: then the next best is asked for.
bool AdsManager::Play(AD_Type type, Callback<bool> ended, const std::string& placement) {
    Kind& kind = kinds_[type];
    while (!kind.ready.empty()) {
        const AdsUnitDefine unit = kind.ready.front();
        kind.ready.erase(kind.ready.begin());
        if (!m_PluginsMap_.at(unit.m_PluginName)->PlayAds(unit, placement)) continue;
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
                   unit.m_PluginName, isShown ? "null" : error.errmsg);
    if (unit.m_Type == AD_Type::RewardVideo && isShown) return;
    kinds_[unit.m_Type].ended(isShown);
}

void AdsManager::OnAdsWatched(const AdsUnitDefine& unit) { kinds_[unit.m_Type].ended(unit.m_Need_Reward); }
