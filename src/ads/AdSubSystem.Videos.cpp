#include "ads/AdSubSystem.h"
#include "engine/system/Pending.h"
#include "framework/RoutineManager.h"
#include "util/ConstDefine.h"

static Routine Answer(Callback<bool> answer, bool isWatched) {
    co_await NextFrame();
    answer(isWatched);
}

// What costs a video where there is advertising, and nothing elsewhere.
static bool IsGift(const std::string& placement) {
    return placement == ConstDefine::DailyBonusRV || placement == ConstDefine::SpinRV;
}

bool AdSubSystem::CanPlayRV(const std::string& placement) {
    if (!HasAds()) return IsGift(placement);
    return Pending("AdSubSystem::CanPlayRV", false);
}

void AdSubSystem::PlayRV(const std::string& placement, Callback<bool> answer, std::function<void()> reward) {
    const bool isGift = !HasAds() && IsGift(placement);
    if (isGift && reward) reward();
    RoutineManager::Instance().StartRoutine(Answer(std::move(answer), isGift));
}

void AdSubSystem::Check4InGamePropUI() {
    if (HasAds()) Pending("AdSubSystem::Check4InGamePropUI");
}

void AdSubSystem::LevelStart4LevelWinRV() {
    if (HasAds()) Pending("AdSubSystem::LevelStart4LevelWinRV");
}
bool AdSubSystem::CanShowLevelWinRV() { return HasAds() && Pending("AdSubSystem::CanShowLevelWinRV", false); }
void AdSubSystem::TakeLevelWinRV() { Pending("AdSubSystem::TakeLevelWinRV"); }
void AdSubSystem::GiveUpLevelRV() { Pending("AdSubSystem::GiveUpLevelRV"); }
