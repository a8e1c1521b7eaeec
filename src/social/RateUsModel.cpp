/*
 * Decides whether the rating question may be put to the player now. The store page, the scene and
 * the passed levels are checked first; only when they all fit is the saved record looked at, so
 * its log lines appear just then.
 */
#include "social/RateUsModel.h"

#include "config/tables/MainDataConfigManager.h"
#include "scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/Global.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

// A day that lies ahead was written by a clock that had been wrong.
static bool MayAskAgain(const StorageTovelRateUs& saved) {
    // The test is for a different day, not a later one, so a stamp ahead of now doesn't block the
    // question until its date.
    const bool isAnotherDay =
        !Utils::IsSameDay(CommonUtils::GetTimeStamp() / 1000, saved.LastPopUpTime / 1000);
    if (saved.Finished)
        DebugUtil::Log("Rate Us: the player has answered already");
    else
        DebugUtil::Log("Rate Us: last asked at {0}, {1}", saved.LastPopUpTime.Get(),
                       isAnotherDay ? "so he may be asked again" : "which is today");
    return !saved.Finished && isAnotherDay;
}

// The level bound is inclusive: with RateUSLevelId at 20, twenty passed levels are enough.
bool RateUsModel::ShouldPopUpRateUs() const {
    return !Global::StorePage().empty() && ClientMgr::Instance().EnterScene == SceneType::TileGame &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >=
               MainDataConfigManager::Instance().GlobalConfig().RateUSLevelId &&
           MayAskAgain(StorageManager::Instance().GetStorage<StorageTovel>()->RateUsData);
}
