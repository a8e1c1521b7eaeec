/*
 * Decides which advertised app the player sees, and when. LoadConfig sorts the apps and starts
 * fetching their pictures; an app without its picture is never ready to be shown. TryPopPromotion
 * then chooses among the ready ones, opens the window and records the showing, and that record
 * limits later ones by count and by cooldown. Pictures and attempts are kept by app name and
 * outlive a new configuration.
 */
#include "shop/spare/PromotionManager.h"

#include <algorithm>

#include "assets/spare/OnlineImgManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/data/Json.h"
#include "engine/system/Machine.h"
#include "plugins/QuorraNativeBridge.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

namespace {

constexpr int thisPlatform = 3;
constexpr int mostAttempts = 3;
constexpr float secondsBetweenAttempts = 30;

struct PromotionConfig {
    float cooldownMinutes = 0;
    int maxPopTimes = 0;
    std::vector<PromotionManager::PromotionApp> apps;
    FIELDS(PromotionConfig, cooldownMinutes, maxPopTimes, apps)
};

StorageTovel& Record() { return *StorageManager::Instance().GetStorage<StorageTovel>(); }

bool IsForThisPlatform(const PromotionManager::PromotionApp& app) {
    return std::ranges::find(app.platforms, thisPlatform) != app.platforms.end();
}

// The addresses come from a server: nothing but pages is opened.
bool IsPage(const std::string& address) {
    return address.starts_with("https://") || address.starts_with("http://");
}

}  // namespace

void PromotionManager::LoadConfig(const std::string& json) {
    DebugUtil::Log("Get promotion success : " + json);
    auto config = Json::Read<PromotionConfig>(json);
    // Minutes become milliseconds: 1.5 gives 90,000.
    CoolDownTime_ = std::int64_t(config.cooldownMinutes * 60'000);
    MaxPopTimes_ = config.maxPopTimes;
    promotionApps_.clear();
    // Keeps the list sorted by rising number, so the lowest priority value comes first. Equal ones
    // stay in the order of the configuration, as upper_bound inserts behind them.
    for (PromotionApp& app : config.apps)
        promotionApps_.insert(
            std::ranges::upper_bound(promotionApps_, app.priority, {}, &PromotionApp::priority),
            std::move(app));
    CheckDownloadImage();
}

// ---- Pictures ----

// One after the other, the most important first. One that can't be had is asked for again after a pause, and
// given up after some attempts.
void PromotionManager::CheckDownloadImage() {
    // The search starts from the front each time, so an app that fails holds up those behind it:
    // it is tried three times, with 30 seconds after each failure, before the next has its turn.
    const auto next = std::ranges::find_if(promotionApps_, [this](const PromotionApp& app) {
        return IsForThisPlatform(app) && IsPage(app.iconURL) && !PictureOf(app) &&
               attempts_[app.appName] < mostAttempts;
    });
    if (next == promotionApps_.end()) return;
    // Counted before the answer comes, so a failed load has already used up its attempt.
    ++attempts_[next->appName];
    OnlineImgManager::Instance().LoadImage(
        next->iconURL, [manager = Ref(this), name = next->appName](const std::shared_ptr<Texture>& picture) {
            // The answer may come after the manager has gone, and so may the end of the pause
            // below.
            if (!manager) return;
            if (picture) {
                manager->promotionTextures_[name] = picture;
                return manager->CheckDownloadImage();
            }
            DebugUtil::Log("The picture of {0} can't be had", name);
            TimeScheduler::Schedule(secondsBetweenAttempts, [manager] {
                if (manager) manager->CheckDownloadImage();
            });
        });
}

std::shared_ptr<Texture> PromotionManager::PictureOf(const PromotionApp& app) const {
    const auto found = promotionTextures_.find(app.appName);
    return found == promotionTextures_.end() ? nullptr : found->second;
}

// ---- Showing ----

bool PromotionManager::IsPromotionEnabled(const PromotionApp& app, bool ignoreCD) const {
    if (!IsForThisPlatform(app) || QuorraNativeBridge::IsAppInstalled(app.appId) ||
        !CommonUtils::IsLevelUnlocked(app.minLevel) || !PictureOf(app))
        return false;
    const StorageTovel& record = Record();
    // An app that has never been counted passes without regard to limit or cooldown. So with a
    // MaxPopTimes_ of 0 it can still appear once; with 3 it appears at counts 0, 1 and 2. The
    // count belongs to the app, the time of the last showing to all of them together.
    if (ignoreCD || !record.PromotionDataNew.Contains(app.appName)) return true;
    return record.PromotionDataNew.Get(app.appName)->WatchCount < MaxPopTimes_ &&
           TimeUtils::HasPassed(record.LastPromotionPopTime, CoolDownTime_, CommonUtils::GetTimeStamp());
}

std::vector<const PromotionManager::PromotionApp*> PromotionManager::Ready(bool ignoreCD) const {
    std::vector<const PromotionApp*> ready;
    for (const PromotionApp& app : promotionApps_)
        if (IsPromotionEnabled(app, ignoreCD)) ready.push_back(&app);
    return ready;
}

bool PromotionManager::TryPopPromotion(bool ignoreCD) {
    const auto ready = Ready(ignoreCD);
    if (ready.empty()) return false;
    // Avoids showing the same app twice running, unless it is the only one ready. With A, B and C
    // ready, B follows A, and A follows B again.
    const auto other = std::ranges::find_if(ready, [&](const PromotionApp* app) {
        return ready.size() == 1 || app->appName != std::string(Record().LastPromotionPopAppName);
    });
    if (other == ready.end()) return true;
    // A copy, because the pointers lead into promotionApps_, which LoadConfig empties and refills.
    const PromotionApp app = **other;
    UIManager::Instance().OpenTovelingWindow("Common/Promo", UIWindowType::PopupTip, {app});
    Record().LastPromotionPopAppName = app.appName;
    // A showing that ignores the cooldown uses up none of the app's showings and doesn't restart
    // the clock, though its name is remembered above.
    if (!ignoreCD) AddPromotionWatchCount(app.appName);
    return true;
}

void PromotionManager::AddPromotionWatchCount(const std::string& appName) {
    auto& seen = Record().PromotionDataNew;
    // The first showing creates the record, and from then on IsPromotionEnabled applies limit and
    // cooldown to this app.
    const auto record = seen.GetOrAdd(appName);
    record->WatchCount = record->WatchCount + 1;
    Record().LastPromotionPopTime = CommonUtils::GetTimeStamp();
}

bool PromotionManager::TryPlayPormotionApp(const PromotionApp& app) {
    if (QuorraNativeBridge::IsAppInstalled(app.appId)) return false;
    // Besides web pages, the address of a store app is accepted here. Any other is not opened, and
    // the answer is false.
    return (IsPage(app.url) || app.url.starts_with("market://")) && Machine::OpenAddress(app.url);
}
