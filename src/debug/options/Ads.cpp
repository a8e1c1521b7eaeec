// Advertisements, where there are any.

#include <fmt/format.h>

#include <stdexcept>
#include <vector>

#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "debug/options/DebugOptions.h"
#include "engine/system/Program.h"
#include "plugins/SDK.h"
#include "plugins/ads/AdsManager.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

namespace {

// Every option that needs the advertising manager gets it here. The UsageError passes through
// DebugOption::Use unchanged and reaches the user as it is.
AdsManager& Services() {
    if (!SDK::Instance().m_AdsManager) throw UsageError("there is no advertising");
    return *SDK::Instance().m_AdsManager;
}

// What is there to be shown, and how many videos.
std::string GetAdBufferStatus() {
    // The number after the underscore is the count of videos: with two of them the text ends in
    // "_2".
    const AdsManager& ads = Services();
    return fmt::format("chaping:{},video:{}_{}", ads.StatusOf(AD_Type::Interstitial),
                       ads.StatusOf(AD_Type::RewardVideo), ads.RewardBufferCount());
}

void PlayVideo() {
    AdSubSystem::Instance().PlayRV(ConstDefine::InGameFreePropsRV,
                                   [](bool isSeen) { DebugUtil::Log("Test RV Play {0}", isSeen); });
}

void PlayInterstitial() {
    AdSubSystem::Instance().PlayInterstital(ConstDefine::InGameFailUIQuit,
                                            [](bool isSeen) { DebugUtil::Log("Test Int Play {0}", isSeen); });
}

// ---- What stays on the screen ----

DebugOption::Action Show(AD_Type type) {
    // Runs at the click, with the type kept from when the table was built. Services is called only
    // for its exception, so that missing advertising is reported before anything is tried.
    return [type] {
        Services();
        AdLogicManager::Instance().TryShow(type, "Test");
    };
}

// "20,60": from the upper left corner of the screen.
DebugOption::Text Place(void (AdsManager::*move)(float, float)) {
    // The place can't be read back, so the panel gets an empty text. The member pointer lets
    // banner and Mrec share this code.
    return DebugOption::Text([] { return std::string(); },
                             [move](const std::string& place) {
                                 const std::vector<int> point = ReadNumbers(place);
                                 // An invalid_argument and not a UsageError, because
                                 // DebugOption::Use puts the name before it: "20" gives
                                 // "BannerPlace: not a place like 20,60".
                                 if (point.size() != 2) throw std::invalid_argument("not a place like 20,60");
                                 (Services().*move)(float(point[0]), float(point[1]));
                             });
}

// Reads as 0 whatever the width is; only writing has a meaning.
DebugOption::Number BannerWidth() {
    return DebugOption::Number([] { return 0; }, [](int width) { Services().SetBannerWidth(float(width)); });
}

DebugOption::Toggle Muted() {
    // Reading is done whenever the option is shown, so it answers false without a manager instead
    // of throwing. Writing does throw.
    return DebugOption::Toggle(
        [] { return SDK::Instance().m_AdsManager && SDK::Instance().m_AdsManager->IsMuted(); },
        [](bool isMuted) { Services().SetMuted(isMuted); });
}

// No service of ours has one, so the answer is no.
void ShowOfferWall() {
    Services();
    const auto tell = [](bool isThere) { DebugUtil::Log("Test OfferWall {0}", isThere); };
    // Both callbacks are the same, so either way the answer ends up in the log.
    AdLogicManager::Instance().TryShowOfferWallInternal("Test", "MAX", 1000, tell, tell);
}

void FixOldUser() {
    AdSubSystem& ads = AdSubSystem::Instance();
    ads.FixOldUser();
    // Asked after the correction, so the log shows the group that came of it.
    DebugUtil::Log("user group {0}", ads.GetCurPlatformUserGroup());
}

const DebugOption options[] = {
    {"AdBufferStatus", "广告缓存", [] { DebugUtil::Log("{0}", GetAdBufferStatus()); }},
    {"RVTest", "测试rv", PlayVideo, DebugOption::Hides},
    {"IntTest", "测试插屏", PlayInterstitial, DebugOption::Hides},
    {"ShowBanner", "显示Banner", Show(AD_Type::Banner)},
    {"HideBanner", "隐藏Banner", [] { Services().HideBanner(); }},
    {"BannerPlace", "Banner位置", Place(&AdsManager::UpdateBannerPosition)},
    {"BannerWidth", "Banner宽度", BannerWidth()},
    {"ShowMrec", "显示Mrec", Show(AD_Type::Mrec)},
    {"HideMrec", "隐藏Mrec", [] { Services().HideMrec(); }},
    {"MrecPlace", "Mrec位置", Place(&AdsManager::UpdateMRECPosition)},
    {"MuteAds", "广告静音", Muted()},
    {"OfferWall", "测试积分墙", ShowOfferWall},
    {"FixOldUser", "修正旧用户分组", FixOldUser},
};
// Making this object registers the table. It keeps a view of the array and no copy, so the array
// has to come first and live as long.
const DebugOptions ads("广告 Ad", options);

}  // namespace
