/*
 * Passes events, errors and advertisement earnings on to the analytics service once that has
 * reported ready. Each payment enters two sums kept in Preferences, a running total and one for
 * the day, so both survive a restart. When a sum reaches its threshold, TrackSum tells the service
 * and, if there is one, the Adjust plugin.
 */
#include "plugins/FirebasePlugin.h"

#include <algorithm>
#include <iterator>

#include "config/segmentation/ChangeableConfig.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/objects/SceneObject.h"
#include "network/ErrorText.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/CrashlyticsInit.h"
#include "plugins/SDK.h"
#include "util/DateTime.h"

namespace {

// The dollars that advertisements have brought since the last report, and today.
constexpr const char* totalKey = "taichi_ac_30_ad_revenue";
constexpr const char* dayKey = "taichi_ac_25_ad_revenue_per_day";
// Tells which day the sum under dayKey belongs to; the two are written together.
constexpr const char* dateKey = "taichi_ac_25_ad_revenue_date";

constexpr float totalThreshold = 0.01f;
// Matched by position with the thresholds of the configuration: the first event belongs to the
// first threshold.
constexpr const char* dayEvents[] = {"AdLTV_OneDay_Top10Percent", "AdLTV_OneDay_Top20Percent",
                                     "AdLTV_OneDay_Top30Percent", "AdLTV_OneDay_Top40Percent",
                                     "AdLTV_OneDay_Top50Percent"};

// In the words of the social network, which the other service passes it on to.
struct Sum {
    std::string fb_content_type = "ad_revenue", fb_content_id;
    float _valueToSum = 0;
    std::string fb_currency = "USD";
    FIELDS(Sum, fb_content_type, fb_content_id, _valueToSum, fb_currency)
};

}  // namespace

void FirebasePlugin::Initialize() {
    SceneObject& object = SceneObject::Make("CrashlyticsInitializer");
    object.KeepAcrossScenes();
    // The flag is set only by this callback; until then events and errors are dropped, not queued.
    object.Add<CrashlyticsInit>().Begin(service_, Bound(this, [this] { isInitialized_ = true; }));
}

void FirebasePlugin::TrackEvent(const std::string& eventId, std::int64_t, const std::string& info) {
    TrackEvent(eventId, {{"param", info}});
}

void FirebasePlugin::TrackEvent(const std::string& eventName, const Parameters& parameters) {
    if (isInitialized_) service_.LogEvent(eventName, parameters);
}

void FirebasePlugin::RecordError(const std::string& kind, const std::string& message) {
    if (isInitialized_) service_.RecordError(kind, ErrorText(message));
}

// ---- What advertisements earn ----

void FirebasePlugin::TrackAdRevenue(float revenue, const std::string& network, const std::string& adUnit,
                                    const std::string&, const std::string& adFormat) {
    // A negative amount would spoil the sums, so it stays out of them; the impression itself is
    // still reported with it.
    if (revenue >= 0) {
        TrackTotal(revenue);
        TrackDay(revenue);
    }
    TrackEvent("ad_impression", {{"ad_platform", "AppLovin"},
                                 {"ad_source", network},
                                 {"ad_unit_name", adUnit},
                                 {"ad_format", adFormat},
                                 {"value", double(revenue)},
                                 {"currency", "USD"}});
}

void FirebasePlugin::TrackTotal(float revenue) {
    float sum = float(Preferences::GetFloat(totalKey)) + revenue;
    // The whole sum is reported and starts again at 0: 0.006 saved and 0.005 new give 0.011. Until
    // the service is ready the sum is only saved, and goes out with a later payment.
    if (sum >= totalThreshold && isInitialized_) {
        TrackSum("Total_Ads_Revenue_001", "taichi_3.0", sum);
        sum = 0;
    }
    Preferences::SetFloat(totalKey, sum);
}

void FirebasePlugin::TrackDay(float revenue) {
    const std::string today = DateTime::Now().Text("yyyyMMdd");
    // A sum saved on another day counts as 0.
    const float before = Preferences::GetText(dateKey) == today ? float(Preferences::GetFloat(dayKey)) : 0;
    const float sum = before + revenue;
    if (isInitialized_) {
        const auto thresholds = ChangeableConfig::Instance().GetTaichiAC25Config().thresholds;
        // Only a threshold that this payment crosses is reported, so each comes once a day at
        // most. With thresholds 0.1 and 0.2, going from 0.05 to 0.25 reports both. The shorter
        // list sets the end.
        for (std::size_t i = 0; i < std::min(thresholds.size(), std::size(dayEvents)); ++i)
            if (before < thresholds[i] && sum >= thresholds[i])
                TrackSum(dayEvents[i], "taichi_2.5", thresholds[i]);
    }
    Preferences::SetText(dateKey, today);
    Preferences::SetFloat(dayKey, sum);
}

void FirebasePlugin::TrackSum(const std::string& eventName, const char* rule, float dollars) {
    TrackEvent(eventName, {{"currency", "USD"}, {"value", double(dollars)}});
    if (AdjustPlugin* adjust = SDK::Instance().adjustPlugin)
        adjust->TrackEvent(eventName, 0, Json::Write(Sum{.fb_content_id = rule, ._valueToSum = dollars}));
}
