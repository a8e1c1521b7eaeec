#include "ads/AdSubSystem.h"

#include "activity/ActivitySubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "plugins/SDK.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/ConstDefine.h"

bool AdSubSystem::HasAds() { return SDK::Instance().m_AdsManager; }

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
