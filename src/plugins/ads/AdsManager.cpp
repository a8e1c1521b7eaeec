/*
 * Keeps the advertisements that the providers have loaded, shows the best one and tells the caller
 * how it ended. A finished load puts a unit into the sorted list of its kind, Play takes units
 * from the front until a provider shows one, and a later report calls the callback that Play has
 * kept. Lists and callbacks are in kinds_, by type, and providers in m_PluginsMap_, by the name
 * that their units carry. Walls of offers are shown without the lists, by the provider that the
 * caller names.
 */
#include "plugins/ads/AdsManager.h"

#include <fmt/format.h>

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
    // Without a login service the event isn't counted.
    if (IUserLogin* login = SDK::Instance().loginService) login->LogAdEvent(unit.m_Type, event);
}

// Only a reference to the dispatcher is kept, and Clear uses it again, so the dispatcher has to be
// alive at least until then.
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

void AdsManager::Clear() {
    reports_.onAdsLoadFinish.Remove(Bound(this, &AdsManager::OnAdsLoadFinish));
    reports_.onAdsPlayFinish.Remove(Bound(this, &AdsManager::OnAdsPlayFinish));
    reports_.onAdsAvailabilityChanged.Remove(Bound(this, &AdsManager::OnAdsAvailabilityChanged));
    reports_.onAdsWatched.Remove(Bound(this, &AdsManager::OnAdsWatched));
    kinds_.clear();  // Nobody would hear that the player has watched it.
}

void AdsManager::Register(const std::string& name, std::unique_ptr<IAdsProvider> provider) {
    // Comes before the provider is stored, so one that throws here doesn't get into the map. A
    // second one with the same name replaces the first.
    provider->Initialize();
    m_PluginsMap_[name] = std::move(provider);
}

void AdsManager::HandleLoad(AD_Type type) {
    for (const auto& provider : m_PluginsMap_ | std::views::values) provider->HandleLoad(type);
}

// ---- What is there ----

void AdsManager::OnAdsLoadFinish(const AdsUnitDefine& unit, const SDKError& error) {
    // A load with kErrorDelayed counts like one without an error, and its unit goes into the list.
    if (error.err != Constants::kErrorSuccess && error.err != Constants::kErrorDelayed)
        return EventManager::Instance().Trigger<AdsLoadFailEvent>().Trigger();
    std::vector<AdsUnitDefine>& ready = kinds_[unit.m_Type].ready;
    ready.push_back(unit);
    // Sorts from the highest pair down: a floor of 2.5 with weight 1 comes before a floor of 1
    // with weight 9, and the weight decides only between equal floors. Play relies on the best
    // unit being in front.
    std::ranges::sort(ready, std::greater(),
                      [](const AdsUnitDefine& each) { return std::tuple(each.m_EcpmFloor, each.m_Weight); });
}

bool AdsManager::IsReady(AD_Type type) const {
    const auto kind = kinds_.find(type);
    // Without a network nothing is ready, whatever has been loaded.
    if (Program::Network() == Program::Reachability::None || kind == kinds_.end()) return false;
    return std::ranges::any_of(kind->second.ready, [this](const AdsUnitDefine& unit) {
        // This throws when no provider has the unit's name, so m_PluginName must be the name that
        // was given to Register.
        return m_PluginsMap_.at(unit.m_PluginName)->IsAdsReady(unit);
    });
}

// Counts the loaded units without asking their providers, so it can be above 0 while IsReady says
// false.
int AdsManager::BufferCount(AD_Type type) const {
    const auto kind = kinds_.find(type);
    return kind == kinds_.end() ? 0 : int(kind->second.ready.size());
}

// This goes to the log alone. The lists stay as they are, since IsReady asks the providers anew
// each time.
void AdsManager::OnAdsAvailabilityChanged(const AdsUnitDefine& unit, bool available) {
    DebugUtil::Log(
        "AdsManager.OnAdsAvailabilityChanged ----> ads availablility changed for id:{0}, new state is {1}",
        unit.m_PluginName, available);
}

// Gives a line for each unit in the order in which Play would try them, such as "Admob | 2.5 |
// 10", and an empty text when there are none.
std::string AdsManager::StatusOf(AD_Type type) const {
    std::string lines;
    if (const auto kind = kinds_.find(type); kind != kinds_.end())
        for (const AdsUnitDefine& unit : kind->second.ready)
            lines += fmt::format("{} | {} | {}\n", unit.m_PluginName, unit.m_EcpmFloor, unit.m_Weight);
    return lines;
}

// ---- Showing it ----

// A service may have lost what it had loaded: then the next best is asked for.
bool AdsManager::Play(AD_Type type, Callback<bool> ended, const std::string& placement) {
    Kind& kind = kinds_[type];
    while (!kind.ready.empty()) {
        const AdsUnitDefine unit = kind.ready.front();
        // The unit is copied and taken off the list before its provider is asked. So one that is
        // refused is gone, and the loop goes on to the next.
        kind.ready.erase(kind.ready.begin());
        if (!m_PluginsMap_.at(unit.m_PluginName)->PlayAds(unit, placement)) continue;
        DebugUtil::Log("{0} shows an advertisement at {1}, {2} more are ready", unit.m_PluginName, placement,
                       kind.ready.size());
        // Kept only when something is shown: whoever gets false from Play isn't called back. It is
        // set after PlayAds has returned, so a report from inside that call would still meet the
        // callback from before.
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
    // The callback waits for OnAdsWatched here, else it would be called twice for one video. A
    // video that failed gets its false below, and an interstitial its true or false.
    if (unit.m_Type == AD_Type::RewardVideo && isShown) return;
    kinds_[unit.m_Type].ended(isShown);
}

void AdsManager::OnAdsWatched(const AdsUnitDefine& unit) {
    DebugUtil::Log("AdsManager.OnAdsWatched");
    kinds_[unit.m_Type].ended(unit.m_Need_Reward);
}

// ---- Walls of offers ----

bool AdsManager::IsOfferwallReady(const std::string& name) const {
    const auto provider = m_PluginsMap_.find(name);
    // The unit carries just its type, so a provider has to answer for walls without a name or a
    // price.
    return Program::Network() != Program::Reachability::None && provider != m_PluginsMap_.end() &&
           provider->second->IsAdsReady({.m_Type = AD_Type::OfferWall});
}

bool AdsManager::ShowOfferwall(const std::string& name, int wait_request_millisecond, Callback<bool> pre,
                               Callback<bool> post) {
    if (!IsOfferwallReady(name)) {
        // `post` isn't called in this case; the false here and the one returned are the whole
        // answer.
        pre(false);
        return false;
    }
    // Both callbacks go to the provider with the unit. The true below says only that it was asked;
    // whether the wall opened is for `pre` to tell.
    m_PluginsMap_.at(name)->PlayAds({.m_PluginName = name,
                                     .m_Type = AD_Type::OfferWall,
                                     .m_wait_request_millisecond = wait_request_millisecond,
                                     .show_pre_callback = std::move(pre),
                                     .show_post_callback = std::move(post)},
                                    "");
    return true;
}

// ---- What stays ----

template <class... A>
void AdsManager::TellAll(void (IAdsProvider::*operation)(A...), A... arguments) {
    // The arguments are handed on as they are and not moved, since the next provider needs them
    // too.
    for (const auto& provider : m_PluginsMap_ | std::views::values) (*provider.*operation)(arguments...);
}

void AdsManager::ShowBanner() { TellAll(&IAdsProvider::ShowBanner); }
void AdsManager::HideBanner() { TellAll(&IAdsProvider::HideBanner); }
void AdsManager::ShowMrec() { TellAll(&IAdsProvider::ShowMRec); }
void AdsManager::HideMrec() { TellAll(&IAdsProvider::HideMRec); }
void AdsManager::UpdateBannerPosition(float x, float y) {
    // TellAll deduces its types from the method and from the arguments, and both must agree: a
    // double for a float wouldn't compile.
    TellAll(&IAdsProvider::UpdateBannerPosition, x, y);
}
void AdsManager::UpdateMRECPosition(float x, float y) { TellAll(&IAdsProvider::UpdateMRECPosition, x, y); }
void AdsManager::SetBannerWidth(float width) { TellAll(&IAdsProvider::SetBannerWidth, width); }

// ---- For all of them ----

void AdsManager::SetMuted(bool muted) { TellAll(&IAdsProvider::SetMuted, muted); }
// One muted provider is enough for true; with none registered it is false.
bool AdsManager::IsMuted() const {
    return std::ranges::any_of(m_PluginsMap_,
                               [](const auto& provider) { return provider.second->IsMuted(); });
}
void AdsManager::SpendCurrency() { TellAll(&IAdsProvider::SpendCurrency); }
void AdsManager::SetTestDeviceAdvertisingIdentifiers(const std::string& adid) {
    // An empty identifier is passed on to nobody, so what the providers were told before stays.
    if (adid.empty()) return;
    for (const auto& provider : m_PluginsMap_ | std::views::values)
        provider->SetTestDeviceAdvertisingIdentifiers(adid);
}
