/*
 * Plays advertisements inside the game and reports their course to one listener. InitializeSdk
 * must come first, since Tell calls the listener it stores. Load marks a kind as ready, Show
 * spends that mark and starts Answer, and Answer lets the mood decide whether Cover draws
 * anything. Banners and rectangles go another way: Create fills a poster, and Hang brings its
 * object in line with what is wanted of it.
 */
#include "standins/LocalMax.h"

#include <memory>
#include <utility>

#include "core/audio/AudioManager.h"
#include "engine/data/Settings.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "engine/time/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "ui/BackEventManager.h"
#include "ui/UIRoot.h"

using enum MaxReport::What;

// Seconds: how long ComeLate waits before it appears, and when CloseEarly closes, which must be
// less than Seconds for the reward to be missed.
static constexpr float late = 4, early = 1;
static constexpr const char* backKey = "trial advertisement";

LocalMax::Behaviour LocalMax::behaviour;

LocalMax::LocalMax() { behaviour = Settings::Read<Behaviour>("Settings/LocalAds"); }

// `ad` is a copy, so setting `what` leaves the caller's report as it was and it can be used for
// the next one.
void LocalMax::Tell(MaxReport ad, MaxReport::What what) const {
    ad.what = what;
    listener_(ad);
    // Only the reward and the closing are doubled, the two reports that end an advertisement.
    const bool isEnd = what == ReceivedReward || what == Hidden;
    if (behaviour.LocalAds == AdMood::ReportTwice && isEnd) listener_(ad);
}

void LocalMax::InitializeSdk(const std::string&, std::function<void(const MaxReport&)> listener) {
    listener_ = std::move(listener);
    routines_.Start(Begin());
}

Routine LocalMax::Begin() {
    co_await NextFrame();
    Tell({}, Initialized);
}

void LocalMax::Load(AD_Type kind, const std::string& adUnitId) {
    MaxReport ad;
    ad.kind = kind;
    ad.adUnitId = adUnitId;
    isLoaded_[kind] = behaviour.LocalAds != AdMood::BeMissing;
    // The listener is called before Load returns. The mark is set first, so that IsReady already
    // gives the right answer inside the listener.
    Tell(ad, isLoaded_[kind] ? Loaded : LoadFailed);
}

void LocalMax::Show(AD_Type kind, const std::string& adUnitId, const std::string& placement) {
    // One load is good for one show; the next needs another Load.
    isLoaded_[kind] = false;
    MaxReport ad;
    ad.kind = kind;
    ad.adUnitId = adUnitId;
    ad.placement = placement;
    ad.networkName = "local";
    ad.adFormat = kind == AD_Type::RewardVideo ? "REWARDED" : "INTER";
    ad.revenue = 0.01;
    routines_.Start(Answer(ad));
}

Routine LocalMax::Answer(MaxReport ad) {
    co_await NextFrame();
    if (behaviour.LocalAds == AdMood::BeSilent) co_return;
    if (behaviour.LocalAds == AdMood::Refuse) co_return Tell(ad, DisplayFailed);
    if (behaviour.LocalAds == AdMood::ComeLate) co_await RealSeconds(late);
    routines_.Start(Cover(ad));
}

// The ring empties; whoever closes it before that isn't paid.
Routine LocalMax::Cover(MaxReport ad) {
    const Ref<SceneObject> cover = Templates::Create("Parts/TrialAd", UIRoot::Instance().mRoot.Get());
    if (!cover) co_return Tell(ad, DisplayFailed);
    cover->Find("Nap")->SetActive(isNap_);
    cover->Find("Cocoa")->SetActive(!isNap_);
    isNap_ = !isNap_;
    Touch::GiveAllTo(*cover);
    // The flag is shared with the handlers of the button and the back key, so it lives as long as
    // any of them does, even after this routine has ended.
    const auto isClosed = std::make_shared<bool>(false);
    const auto close = [isClosed] { return *isClosed = true; };
    cover->Find("Close")->Get<Button>()->tapped.Add(close);
    BackEventManager::Subscribe(close, -1, backKey);
    if (!isMuted_) PlaySound("sfx_panel_in");
    Tell(ad, Displayed);
    // Paid for when it appears, no matter how long the player watches.
    Tell(ad, RevenuePaid);

    const double begun = Clock::RealTime();
    // The ring still counts against Seconds: closing early at 1 of 5 seconds leaves it at 0.8, and
    // `passed` is too small for the reward.
    const float end = behaviour.LocalAds == AdMood::CloseEarly ? early : Seconds;
    float passed = 0;
    // `passed` is updated only while the cover is there and not closed. A player who closes it at
    // 3 seconds leaves about 3 in it, which the test for the reward below then sees.
    while (cover && !*isClosed && (passed = float(Clock::RealTime() - begun)) < end) {
        cover->Find("Time/Left")->Get<Image>()->filled = 1 - passed / Seconds;
        co_await NextFrame();
    }
    BackEventManager::UnSubscribe(backKey);
    if (cover) cover->Destroy();
    // The cover and the back key are already cleaned up; only the reports are left out.
    if (behaviour.LocalAds == AdMood::Vanish) co_return;
    // The reward is told before Hidden, and an interstitial never brings one.
    if (passed >= Seconds && ad.kind == AD_Type::RewardVideo) Tell(ad, ReceivedReward);
    Tell(ad, Hidden);
}

// ---- Banner and rectangle ----

void LocalMax::Create(AD_Type kind, const std::string& adUnitId) {
    // A map keeps its elements in place when others are added, so the tap handler made in Hang can
    // hold a reference to this poster.
    Poster& poster = posters_[kind];
    poster.isMade = behaviour.LocalAds != AdMood::BeMissing;
    poster.ad.kind = kind;
    poster.ad.adUnitId = adUnitId;
    poster.ad.networkName = "local";
    poster.ad.adFormat = kind == AD_Type::Banner ? "BANNER" : "MREC";
    poster.ad.revenue = 0.001;
    Hang(poster);
}

// Each time that it comes up is paid for. The player can put it away, should it lie in his way.
void LocalMax::Hang(Poster& poster) {
    // Must be read before the next line changes it; the payment at the end depends on whether the
    // poster was hidden until now.
    const bool wasShown = poster.object && poster.object->IsActiveSelf();
    if (poster.object) poster.object->SetActive(poster.isShown);
    if (!poster.isMade || !poster.isShown) return;
    if (!poster.object) {
        const char* path = poster.ad.kind == AD_Type::Banner ? "Parts/TrialBanner" : "Parts/TrialRectangle";
        poster.object = Templates::Create(path, UIRoot::Instance().mRoot.Get());
        if (!poster.object) return;
        poster.object->Get<Button>()->tapped.Add(Bound(this, [this, &poster] { Tell(poster.ad, Clicked); }));
        poster.object->Find("Close")->Get<Button>()->tapped.Add(Bound(
            this, [this, kind = poster.ad.kind, unit = poster.ad.adUnitId] { SetShown(kind, unit, false); }));
    }
    auto& rect = *poster.object->Get<UIRect>();
    // The whole object is scaled, not its rectangle: a width of 640 wanted for one 320 wide gives
    // a scale of 2.
    if (poster.width) poster.object->SetScale(*poster.width / rect.Size().x);  // With its words.
    if (poster.place) {
        // The place counts from the upper left corner downwards, while the rectangle's y grows
        // upwards: {10, 20} becomes {10, -20}.
        rect.SetPivot({0, 1});
        rect.SetAnchors({0, 1}, {0, 1});
        rect.SetAnchored({poster.place->x, -poster.place->y});
    }
    // Moving or resizing a poster that is already visible comes through here too, and isn't paid
    // again.
    if (!wasShown) Tell(poster.ad, RevenuePaid);
}
