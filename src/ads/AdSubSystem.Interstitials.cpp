#include "ads/AdSubSystem.h"
#include "engine/system/Pending.h"
#include "framework/RoutineManager.h"

static Routine Refuse(Callback<bool> callback) {
    co_await NextFrame();
    callback(false);
}

bool AdSubSystem::CanPlayInterstitial(const std::string&) {
    return HasAds() && Pending("AdSubSystem::CanPlayInterstitial", false);
}

void AdSubSystem::PlayInterstital(const std::string&, Callback<bool> callback) {
    RoutineManager::Instance().StartRoutine(Refuse(std::move(callback)));
}

void AdSubSystem::AddNoAdTime(int, BiEventRovanti::ItemChangeReason, const std::string&, const std::string&,
                              const std::string&, const std::string&) {
    Pending("AdSubSystem::AddNoAdTime");
}
void AdSubSystem::DebugSetNoAddTime(int) { Pending("AdSubSystem::DebugSetNoAddTime"); }
bool AdSubSystem::IsInNoAdsTime() { return Pending("AdSubSystem::IsInNoAdsTime", false); }
std::string AdSubSystem::GetNoAdsLeftTimeString() { return "00:00"; }
