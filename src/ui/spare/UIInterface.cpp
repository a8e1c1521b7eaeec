/*
 * Leads the player to the rating prompt or to the game's own page. Opening the page first
 * registers a pause reason.
 */
#include "ui/UIInterface.h"

#include "config/tables/MainDataConfigManager.h"
#include "core/GamePauseManager.h"
#include "engine/system/Machine.h"
#include "social/RateUsModel.h"
#include "ui/Global.h"
#include "util/DebugUtil.h"

void UIInterface::ShowRateUsUI() { RateUsModel::Instance().PopUpRateUs(); }

void UIInterface::_OpenFacebookFanpage() {
    const std::string& page = Global::OwnPage();
    if (page.empty() || MainDataConfigManager::Instance().GlobalConfig().facebook_page_id.empty())
        DebugUtil::LogError("facebookURL or facebookPageId is null");
    // A missing page id is only logged; without an address it ends here, before a pause is
    // registered for a page that won't open.
    if (page.empty()) return;
    GamePauseManager::Instance().RegisterPauseReason(PauseReasonMask::LikeUs);
    Machine::OpenAddress(page);
}
