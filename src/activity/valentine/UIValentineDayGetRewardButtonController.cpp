/*
 * Shows the flowers of the level just won over its victory window and offers a video that doubles
 * them together with the coins. Opening fills in the count, shows the button if a video is
 * possible, and sets a timer to close. A click fixes the amounts and hands PlayRV two callbacks:
 * one pays through the activity, the other only changes what is on screen.
 */
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/events/RewardOverlay.h"
#include "activity/valentine/ActivityValentine2022.h"
#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizeRichText.h"
#include "levelwindows/victory/WinRewardWindow.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr const char* video = ConstDefine::ValentineDoubleReward;

// The flowers of a won level, beside its reward. A video brings them once more, and the coins with them.
class UIValentineDayGetRewardButtonController : public RewardOverlay {
    void PrivateAwake() override {
        BindEvent("Root/ButtonWatch", Bound(this, &UIValentineDayGetRewardButtonController::OnWatchClicked));
        AdRewardedVideoPlacementMonitor::Bind(GetItem("Root/ButtonWatch"), video);
    }

    void OnOpenWindow(const Args& objs) override {
        RewardOverlay::OnOpenWindow(objs);
        event_ = ActivitySubSystem::Instance().GetActivity<ActivityValentine2022>();
        // Without the activity nothing is filled in and no timer starts here.
        if (!event_) return;
        ShowFlowers(event_->LastFlowers());
        OfferVideo();
        Start(CommonUtils::DelayWork(1.5f, Bound(this, [this] { CloseHandler(); })));
    }

    void ShowFlowers(int count) { SetText("Root/FlowerGroup/Text", "×" + std::to_string(count)); }

    void OfferVideo() {
        const int left = event_->Doubles().Left();
        // Both must hold: doublings left for today and a video that can be played. An unwatched
        // video leads back here, so both are asked again.
        CommonUtils::SetVisible(GetItem("Root/ButtonWatch"),
                                left > 0 && AdSubSystem::Instance().CanPlayRV(video));
        SetText("Root/ButtonWatch/CountGroup/Text", std::to_string(left));
    }

    void OnWatchClicked() {
        // The flag is set last, so a click that fails the first two checks doesn't use up the
        // offer.
        if (!event_ || !Reward() || std::exchange(isAsked_, true)) return;
        CommonUtils::SetVisible(GetItem("Root/ButtonWatch"), false);
        // A video may come when he has ended another level.
        const int flowers = event_->LastFlowers(), coins = Reward()->Coins();
        // Holds the activity and the two amounts but not this window, so the payment doesn't
        // depend on the window still being there.
        const auto give = [event = event_, flowers, coins] { event->GiveAgain(flowers, coins); };
        const auto answer = [this, flowers](bool isWatched) {
            // A watched video keeps the flag set, and further clicks do nothing. An unwatched one
            // clears it for another try.
            isAsked_ = isWatched;
            if (!isWatched) return OfferVideo();
            if (!Reward()) return;
            // Only the label doubles: for 5 flowers it shows ×10, while GiveAgain pays the 5 that
            // were still to come.
            ShowFlowers(2 * flowers);
            if (auto* text = GetItem<LocalizeRichText>("Root/FlowerGroup/Text"))
                text->SetColor(Colour::Hex(0x03FF08));
            Reward()->ShowDoubled();
        };
        AdSubSystem::Instance().PlayRV(video, Bound(this, answer), give);
    }

    Ref<ActivityValentine2022> event_;
    bool isAsked_ = false;
};
REGISTER_WINDOW(UIValentineDayGetRewardButtonController);

}  // namespace
