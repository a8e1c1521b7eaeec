#include "social/RateUsModel.h"

#include "config/tables/MainDataConfigManager.h"
#include "game/scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/Utils.h"

// A day that lies ahead was written by a clock that had been wrong.
bool RateUsModel::ShouldPopUpRateUs() const {
    const StorageTovelRateUs& saved = StorageManager::Instance().GetStorage<StorageTovel>()->RateUsData;
    return !Global::StorePage().empty() && ClientMgr::Instance().EnterScene == SceneType::TileGame &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >=
               MainDataConfigManager::Instance().GlobalConfig().RateUSLevelId &&
           !saved.Finished &&
           !Utils::IsSameDay(CommonUtils::GetTimeStamp() / 1000, saved.LastPopUpTime / 1000);
}

void RateUsModel::PopUpRateUs() const { UIManager::Instance().OpenWindow(UINameConst::UIRateUs); }
