/*
 * Covers what the manager does besides playing videos and interstitials: it counts and lists the
 * waiting ones, opens offer walls and passes settings on to the services. Counts and lists read
 * kinds_, while everything else goes to the providers in m_PluginsMap_, either to one by its name
 * or to all through TellAll.
 */
#include "plugins/ads/AdsManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/system/Program.h"
#include "plugins/AdsEventDispatcher.h"

// Afterwards BufferCount gives 0 and StatusOf an empty text, and the stored `ended` callbacks are
// gone too. The providers stay registered, so banners and offer walls can still be used.
void AdsManager::Clear() {
    reports_.onAdsLoadFinish.Remove(Bound(this, &AdsManager::OnAdsLoadFinish));
    reports_.onAdsPlayFinish.Remove(Bound(this, &AdsManager::OnAdsPlayFinish));
    reports_.onAdsAvailabilityChanged.Remove(Bound(this, &AdsManager::OnAdsAvailabilityChanged));
    reports_.onAdsWatched.Remove(Bound(this, &AdsManager::OnAdsWatched));
    kinds_.clear();  // Nobody would hear that the player has watched it.
}

int AdsManager::BufferCount(AD_Type type) const {
    const auto kind = kinds_.find(type);
    return kind == kinds_.end() ? 0 : int(kind->second.ready.size());
}

std::string AdsManager::StatusOf(AD_Type type) const {
    std::string lines;
    // The best one comes first, as in `ready`. A line reads like "MAX | 1.5 | 10": service, floor,
    // weight.
    if (const auto kind = kinds_.find(type); kind != kinds_.end())
        for (const AdsUnitDefine& unit : kind->second.ready)
            lines += fmt::format("{} | {} | {}\n", unit.m_PluginName, unit.m_EcpmFloor, unit.m_Weight);
    return lines;
}

bool AdsManager::IsOfferwallReady(const std::string& name) const {
    const auto provider = m_PluginsMap_.find(name);
    // The name has to be found before the provider is asked, so the order of these conditions
    // matters.
    return Program::Network() != Program::Reachability::None && provider != m_PluginsMap_.end() &&
           provider->second->IsAdsReady({.m_Type = AD_Type::OfferWall});
}

bool AdsManager::ShowOfferwall(const std::string& name, int wait_request_millisecond, Callback<bool> pre,
                               Callback<bool> post) {
    // When there is no wall, `pre` hears false at once, before this returns, and `post` is never
    // called.
    if (!IsOfferwallReady(name)) {
        pre(false);
        return false;
    }
    // at() can't throw here, as IsOfferwallReady has just found the name. The true below only says
    // that the service was asked.
    m_PluginsMap_.at(name)->PlayAds({.m_PluginName = name,
                                     .m_Type = AD_Type::OfferWall,
                                     .m_wait_request_millisecond = wait_request_millisecond,
                                     .show_pre_callback = std::move(pre),
                                     .show_post_callback = std::move(post)},
                                    "");
    return true;
}

// A is deduced from the method and from the arguments, and both must agree exactly: two floats for
// a method that takes two floats. Providers are called in the order of their names.
template <class... A>
void AdsManager::TellAll(void (IAdsProvider::*operation)(A...), A... arguments) {
    for (const auto& provider : m_PluginsMap_ | std::views::values) (*provider.*operation)(arguments...);
}

void AdsManager::ShowBanner() { TellAll(&IAdsProvider::ShowBanner); }

void AdsManager::HideBanner() { TellAll(&IAdsProvider::HideBanner); }

void AdsManager::ShowMrec() { TellAll(&IAdsProvider::ShowMRec); }

void AdsManager::HideMrec() { TellAll(&IAdsProvider::HideMRec); }

void AdsManager::UpdateBannerPosition(float x, float y) {
    TellAll(&IAdsProvider::UpdateBannerPosition, x, y);
}

void AdsManager::UpdateMRECPosition(float x, float y) { TellAll(&IAdsProvider::UpdateMRECPosition, x, y); }

void AdsManager::SetBannerWidth(float width) { TellAll(&IAdsProvider::SetBannerWidth, width); }

void AdsManager::SetMuted(bool muted) { TellAll(&IAdsProvider::SetMuted, muted); }

// One muted service is enough for true; without any service it is false.
bool AdsManager::IsMuted() const {
    return std::ranges::any_of(m_PluginsMap_,
                               [](const auto& provider) { return provider.second->IsMuted(); });
}

void AdsManager::SpendCurrency() { TellAll(&IAdsProvider::SpendCurrency); }

void AdsManager::SetTestDeviceAdvertisingIdentifiers(const std::string& adid) {
    if (adid.empty()) return;
    // A loop of its own, since TellAll would deduce const std::string& from the method but
    // std::string from the argument, and that doesn't compile.
    for (const auto& provider : m_PluginsMap_ | std::views::values)
        provider->SetTestDeviceAdvertisingIdentifiers(adid);
}
