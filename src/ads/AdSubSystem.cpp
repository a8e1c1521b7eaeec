#include "ads/AdSubSystem.h"

#include "activity/ActivitySubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "framework/RoutineManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/ConstDefine.h"

static Routine Answer(Callback<bool> callback, bool isWatched) {
    co_await NextFrame();
    callback(isWatched);
}

static bool IsGift(const std::string& placement) {
    return placement == ConstDefine::DailyBonusRV || placement == ConstDefine::SpinRV;
}

void AdSubSystem::PlayInterstital(const std::string&, Callback<bool> callback) {
    Pending("AdSubSystem::PlayInterstital");
    RoutineManager::Instance().StartRoutine(Answer(std::move(callback), false));
}

bool AdSubSystem::CanPlayRV(const std::string& placement) {
    return IsGift(placement) || Pending("AdSubSystem::CanPlayRV", false);
}

void AdSubSystem::PlayRV(const std::string& placement, Callback<bool> callback, bool) {
    if (!IsGift(placement)) Pending("AdSubSystem::PlayRV");
    RoutineManager::Instance().StartRoutine(Answer(std::move(callback), IsGift(placement)));
}

bool AdSubSystem::CanShowDailyBonus() {
    const auto& tables = AdDataConfigManager::Instance();
    const RvAdDataJson* gift = tables.GetRVData(CurUserType(), ConstDefine::DailyBonusRV);
    return gift && !ActivitySubSystem::Instance().ShouldPlayActivityLevel() &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >= tables.GlobalData().Daily_Bonus_Level &&
           CanPlayRV(ConstDefine::DailyBonusRV);
}

bool AdSubSystem::UseOldHomeData() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->UseOldHomeData == 1;
}

bool AdSubSystem::NeedRefreshUseOldHomeData() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->UseOldHomeData == 0;
}

void AdSubSystem::RefreshUseOldHomeData() {
    if (NeedRefreshUseOldHomeData()) StorageManager::Instance().GetStorage<StorageMain>()->UseOldHomeData = 2;
}
