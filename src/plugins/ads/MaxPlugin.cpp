/*
 * Loads and shows videos and interstitials of one service and turns what it reports into the
 * game's own ad events. Initialize picks the units and starts the service, whose reports reach
 * OnReport on the main thread. There the flags in kinds_ are updated; PlayAds sets them for a new
 * showing, and End clears them, plans the next load and tells the outcome. Loads pass through
 * PlanToLoad, which delays and merges them. Initialize has to come first: until then kinds_ is
 * empty, and HandleLoad ignores a kind that has no entry.
 */
#include "plugins/ads/MaxPlugin.h"

#include <stdexcept>
#include <utility>

#include "core/timers/DelayActionManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/AdsEventDispatcher.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

static constexpr int loadDelay = 2000;  // Milliseconds: many requests at once are one.

// An empty list stops the start with an exception, since neither videos nor interstitials can do
// without a unit. Of a longer list only the first entry's key is used.
static const std::string& FirstOf(const std::vector<KVPair>& units, const char* kind) {
    if (units.empty()) throw std::invalid_argument(std::string("MAX: there is no unit for ") + kind);
    return units.front().key;
}

MaxPlugin::MaxPlugin(MaxSdk& sdk, AdsEventDispatcher& reports, MAXConfigInfo config)
    : sdk_(sdk), reports_(reports), m_ConfigInfo_(std::move(config)) {}

void MaxPlugin::Initialize() {
    kinds_[AD_Type::RewardVideo].adUnitId =
        FirstOf(m_ConfigInfo_.AndroidRewardedPlacementsWithEcpmFloor, "videos");
    kinds_[AD_Type::Interstitial].adUnitId =
        FirstOf(m_ConfigInfo_.AndroidInterstitialPlacementsWithEcpmFloor, "interstitials");
    // Banner and rectangle are optional, unlike the two above: an empty list leaves no entry in
    // standing_, so that nothing is created for that type later.
    for (const auto& [type, units] :
         {std::pair(AD_Type::Banner, &m_ConfigInfo_.AndroidBannerPlacementsWithEcpmFloor),
          std::pair(AD_Type::Mrec, &m_ConfigInfo_.AndroidMRECPlacementsWithEcpmFloor)})
        if (!units->empty()) standing_[type] = units->front().key;
    m_PluginDefine = {m_ConfigInfo_.SDKKey, Name, "1.0"};
    // The listener takes its report by value, because OnReport gets it later and on another thread
    // than the service's. Since the work is moved to the main thread, kinds_ needs no lock.
    const auto hear = [onReport = Bound(this, &MaxPlugin::OnReport)](MaxReport report) {
        report.Subscribe(onReport);
        report.TriggerInMainThread();
    };
    sdk_.InitializeSdk(m_ConfigInfo_.SDKKey, hear);
}

// Interstitials come when the game asks for them: some players never see any.
void MaxPlugin::OnInitialized() {
    DebugUtil::Log("Max SDK init successfully");
    HandleLoad(AD_Type::RewardVideo);
    // Type and unit are copied into the closure, which runs about two seconds after this loop is
    // over.
    for (const auto& [type, unit] : standing_)
        PlanToLoad(unit, [type = type, unit = unit](MaxSdk& sdk) { sdk.Create(type, unit); });
    TellPlayer();
}

// The service knows the player by his number, as soon as he has one.
void MaxPlugin::TellPlayer() {
    // A PlayerId of 0 counts as none yet. Then this method plans itself again every 2000 ms until
    // there is a number, and the check of `self` ends the chain when the plugin is gone.
    const auto common = StorageManager::Instance().GetStorage<StorageCommon>();
    if (common && common->PlayerId != 0) return sdk_.SetUserId(std::to_string(common->PlayerId.Get()));
    DelayActionManager::Instance().DebounceInMainThread("MaxPlugin.TellPlayer", loadDelay,
                                                        [self = Ref(this)] {
                                                            if (self) self->TellPlayer();
                                                        });
}

// ---- Loading ----

void MaxPlugin::HandleLoad(AD_Type type) {
    // Banner and rectangle have no entry in kinds_, so asking for one of them here does nothing.
    const auto kind = kinds_.find(type);
    if (kind == kinds_.end()) return;
    PlanToLoad(kind->second.adUnitId,
               [type, unit = kind->second.adUnitId](MaxSdk& sdk) { sdk.Load(type, unit); });
}

void MaxPlugin::PlanToLoad(const std::string& adUnitId, std::function<void(MaxSdk&)> load) {
    DebugUtil::Log("MaxPlugin : plan to load adUnit {0}.", adUnitId);
    // The unit's id is the key of the delay: requests for one unit within the 2000 ms become one
    // load, while different units wait independently of each other.
    DelayActionManager::Instance().DebounceInMainThread(adUnitId, loadDelay,
                                                        [self = Ref(this), load = std::move(load)] {
                                                            if (self) load(self->sdk_);
                                                        });
}

bool MaxPlugin::IsAdsReady(const AdsUnitDefine& unit) {
    // Looked up with find, as kinds_[...] would add an entry with an empty unit id for a kind that
    // isn't served here.
    const auto kind = kinds_.find(unit.m_Type);
    return kind != kinds_.end() && sdk_.IsReady(unit.m_Type, kind->second.adUnitId);
}

// ---- Showing ----

bool MaxPlugin::PlayAds(const AdsUnitDefine& unit, const std::string& placement) {
    // With nothing to show, a load is planned for next time and the flags stay as they are.
    if (!IsAdsReady(unit)) {
        HandleLoad(unit.m_Type);
        return false;
    }
    Kind& kind = kinds_[unit.m_Type];
    // Starts with fresh flags, so that a reward or display left from an earlier showing can't
    // count for this one; only the unit id is carried over. This comes before Show, so that a
    // report finds the flags already set.
    kind = {.adUnitId = kind.adUnitId, .isAsked = true};
    sdk_.Show(unit.m_Type, kind.adUnitId, placement);
    return true;
}

// isAsked stays true from PlayAds until End. If Displayed has been reported by now, the
// advertisement ends as shown, otherwise as a failure.
void MaxPlugin::EndUnseen(AD_Type type) {
    if (kinds_[type].isAsked) End(type);
}

// An advertisement may still come later: then it ends a second time, and what the player has seen counts.
void MaxPlugin::End(AD_Type type) {
    // Flags are read and cleared before anyone is told, since a listener may call PlayAds at once
    // and set them anew. For a video that reports Displayed, ReceivedReward and Hidden, the unit
    // carries m_Need_Reward = true, the error is empty and onAdsWatched follows.
    Kind& kind = kinds_[type];
    AdsUnitDefine unit = Unit(type);
    unit.m_Need_Reward = std::exchange(kind.needsReward, false);
    const bool isDisplayed = std::exchange(kind.isDisplayed, false);
    kind.isAsked = false;
    HandleLoad(type);
    reports_.onAdsPlayFinish(
        unit, isDisplayed ? SDKError()
                          : SDKError{Constants::kErrorUnknown, 0, "max " + kind.adUnitId + " display fail"});
    // Comes for a displayed video even if the player left it too early; listeners have to look at
    // m_Need_Reward to know whether he has earned anything.
    if (isDisplayed && type == AD_Type::RewardVideo) reports_.onAdsWatched(unit);
}

AdsUnitDefine MaxPlugin::Unit(AD_Type type) const {
    return {.m_PluginParam = m_ConfigInfo_.SDKKey, .m_PluginName = Name, .m_Type = type};
}

// ---- What the service tells ----

void MaxPlugin::OnReport(const MaxReport& report) {
    using enum MaxReport::What;
    // These three are handled before the lookup in kinds_, because they can concern the service
    // itself or a banner, which have no entry there.
    if (report.what == Initialized) return OnInitialized();
    if (report.what == RevenuePaid) return TrackRevenue(report);
    if (report.what == Clicked) {  // Banner and rectangle have no end, but they can be tapped.
        DebugUtil::Log("MaxPlugin : adUnit {0} clicked.", report.adUnitId);
        return reports_.onAdsClick(Unit(report.kind));
    }
    const auto found = kinds_.find(report.kind);
    if (found == kinds_.end()) return;
    Kind& kind = found->second;
    switch (report.what) {
        case Loaded:
            DebugUtil::Log("MaxPlugin : adUnit {0} is loaded.", report.adUnitId);
            return reports_.onAdsLoadFinish(Unit(report.kind), {});
        case LoadFailed:
            DebugUtil::Log("MaxPlugin : adUnit {0} failed to load.", report.adUnitId);
            // A failed load is planned again, so without a connection the attempts go on, at least
            // two seconds apart, with no limit to their number.
            reports_.onAdsLoadFinish(Unit(report.kind), {Constants::kErrorUnknown, 0, "max load fail"});
            return HandleLoad(report.kind);
        case Displayed:
            DebugUtil::Log("MaxPlugin : adUnit {0} displayed.", report.adUnitId);
            kind.isDisplayed = true;
            return reports_.onAdsImpression(Unit(report.kind));
        case ReceivedReward:
            DebugUtil::Log("MaxPlugin : adUnit {0} received reward.", report.adUnitId);
            kind.needsReward = true;
            return;
        case DisplayFailed:
            DebugUtil::Log("MaxPlugin : adUnit {0} failed to display.", report.adUnitId);
            // Overrules an earlier Displayed, so that End tells of a failure.
            kind.isDisplayed = false;
            return End(report.kind);
        case Hidden:
            DebugUtil::Log("MaxPlugin : adUnit {0} dismissed.", report.adUnitId);
            // What was dismissed has been seen, even if no Displayed came or EndUnseen has cleared
            // the flags since. A late Hidden is thus told as a success.
            kind.isDisplayed = true;
            return End(report.kind);
        default:
            return;
    }
}

void MaxPlugin::TrackRevenue(const MaxReport& ad) const {
    DebugUtil::Log("MaxPlugin : adUnit {0} get revenue paid. revenue: {1} , network : {2} , placement: {3}",
                   ad.adUnitId, ad.revenue, ad.networkName, ad.placement);
    // Either tracker may be absent, and the other still gets the amount.
    const SDK& sdk = SDK::Instance();
    if (sdk.adjustPlugin)
        sdk.adjustPlugin->TrackAdRevenue(ad.revenue, ad.networkName, ad.adUnitId, ad.placement);
    if (sdk.firebasePlugin)
        sdk.firebasePlugin->TrackAdRevenue(float(ad.revenue), ad.networkName, ad.adUnitId, ad.placement,
                                           ad.adFormat);
}
