// Advertisements, where there are any.

#include "ads/AdSubSystem.h"
#include "debug/options/DebugOptions.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

namespace {

void PlayVideo() {
    AdSubSystem::Instance().PlayRV(ConstDefine::InGameFreePropsRV,
                                   [](bool isSeen) { DebugUtil::Log("Test RV Play {0}", isSeen); });
}

void PlayInterstitial() {
    AdSubSystem::Instance().PlayInterstital(ConstDefine::InGameFailUIQuit,
                                            [](bool isSeen) { DebugUtil::Log("Test Int Play {0}", isSeen); });
}

const DebugOption options[] = {
    {"RVTest", "测试rv", PlayVideo, DebugOption::Hides},
    {"IntTest", "测试插屏", PlayInterstitial, DebugOption::Hides},
};
const DebugOptions ads("广告 Ad", options);

}  // namespace
