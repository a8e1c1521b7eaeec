/*
 * Shows what the membership card brings, sells two kinds of it and lets a player without one earn
 * a day with videos. Opening fills in the fixed texts and starts two routines: one greets, the
 * other refreshes the member, video and hint groups every second. A purchase takes its Offer at
 * the moment of the tap, and success closes the window. A watched video moves the bar, whose marks
 * and value both come from PointAfter; the last video opens the reward window, and this one closes
 * after it.
 */
#include <algorithm>
#include <utility>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/time/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "network/MirelBI.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/windows/UIMasterCardRewardController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/HomeWindow.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// ShowVideo uses this both for the slide and for the wait after it, so the reward comes when the
// bar has arrived.
constexpr float slidingTime = 0.5f;
constexpr float readingTime = 4;

const AdGlobalDataJson& Settings() { return AdDataConfigManager::Instance().GlobalData(); }
int Watched() { return StorageManager::Instance().GetStorage<StorageMain>()->AdData.MasterCardRVWatchCount; }
// Where the bar stands after so many videos. It is full with the last one, and the first is half a step.
float PointAfter(int videos) {
    // At least 1, so that the divisor below can't drop under 1 when the table says 0.
    const int last = std::max(Settings().RVMasterCardCount, 1);
    // With 3 videos to watch the bar stands at 1/5, 3/5 and 5/5. More videos than that count as
    // the last one, and none gives 0.
    return videos < 1 ? 0 : float(2 * std::min(videos, last) - 1) / float(2 * last - 1);
}
std::string ProductOf(int item) {
    // An item that the table doesn't know gives an empty product id, not an error.
    const PurchaseItem* card = IapDataConfigManager::Instance().GetPurchaseItem(item);
    return card ? card->product_id : std::string();
}

// The membership card: what it brings, how long the player's own still runs, and how to get one.
class UIMasterCardController : public HomeWindow {
    // One of the two cards that are sold.
    struct Offer {
        const char* button;
        const char* days;
        int regular, first, coupons;
        bool isKnown;  // The player has had the first one, which costs less.

        int Item() const { return isKnown ? regular : first; }
    };
    // Built anew for each use, because HasBought7DaysMasterCard may change while the window is
    // open, and with it the item that Item() picks.
    static Offer SevenDays() {
        const AdGlobalDataJson& settings = Settings();
        return {"Root/ButtonGroup/ButtonBuy1",
                "7",
                settings.MasterCard_7_Days_PurchaseItem,
                settings.MasterCard_7_Days_First,
                settings.ShopCouponCount_7,
                PurchaseSubSystem::Instance().HasBought7DaysMasterCard()};
    }
    static Offer ThirtyDays() {
        const AdGlobalDataJson& settings = Settings();
        return {"Root/ButtonGroup/ButtonBuy2",
                "30",
                settings.MasterCard_30_Days_PurchaseItem,
                settings.MasterCard_30_Days_First,
                settings.ShopCouponCount_30,
                PurchaseSubSystem::Instance().HasBought30DaysMasterCard()};
    }

    void PrivateAwake() override {
        BindEvent("Root/ButtonGroup/ButtonBuy1", Bound(this, [this] { Buy(SevenDays()); }));
        BindEvent("Root/ButtonGroup/ButtonBuy2", Bound(this, [this] { Buy(ThirtyDays()); }));
        BindWayOut("Root/BtnDisplayReturn");
        VideoButton::Bind(GetItem("Root/WatchADSGroup"), "ButtonWatch", "ButtonLoadAds",
                          ConstDefine::MasterCardRV);
        BindEvent("Root/WatchADSGroup/ButtonWatch", Bound(this, &UIMasterCardController::OnWatchRVClicked));
        // Each run adds marks to the bar, so this belongs to the setting up and not to
        // OnOpenWindow.
        ShowSteps();
    }

    // The one who has led here may want to go on when it closes.
    void OnOpenWindow(const Args& objs) override {
        closed_ = objs.Get(0, Callback<>());
        if (UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Decorating)
            UIDecorationMainController::CancelSelect();
        ShowBenefits();
        Start(Greet());
        Start(KeepUpToDate());
        for (const Offer& offer : {SevenDays(), ThirtyDays()}) {
            ShowOffer(offer);
            UIRoot::Instance().TriggerWindowEvent(ProductOf(offer.Item()), true);
        }
    }

    // The callback is taken out before it runs, so a second closing can't run it again.
    void OnCloseWindow(bool) override { std::exchange(closed_, {})(); }

    void ShowBenefits() {
        const auto& texts = LocalizationManager::Instance();
        SetText("Root/Benefits/Coins/Text",
                texts.GetLocalizedStringWithFormats("&key.UI_mastercard_coins_text",
                                                    {std::to_string(Settings().LevelCoinAddByMasterCard),
                                                     std::to_string(Settings().LevelCoinAddCountPerDay)}));
        CommonUtils::SetVisible(GetItem("Root/Benefits/NoAds"), AdSubSystem::Instance().HasAds());
    }

    // A video for each step on the way to the card.
    void ShowSteps() {
        auto* slider = GetItem<Slider>("Root/WatchADSGroup/CommonGroup/Slider");
        // Looked up below the slider, not from the window's root. Without a slider or a pattern
        // there is nothing to mark, and the bar stays as it is.
        SceneObject* pattern = slider ? GetItem("Video", &slider->Owner()) : nullptr;
        if (!pattern) return;
        slider->Set(PointAfter(Watched()));
        // The last video gets no mark, as its place is the full end of the bar. With 3 videos the
        // marks stand at 0.2 and 0.6.
        for (int videos = 1; videos < Settings().RVMasterCardCount; ++videos) {
            const float at = PointAfter(videos);
            pattern->Clone(pattern->Parent()).Get<UIRect>()->SetAnchors({at, 0.5f}, {at, 0.5f});
        }
        // The pattern goes out of sight once the copies are made; otherwise it would stand there
        // as one mark too many.
        pattern->SetActive(false);
    }

    // The host looks worried when his card ends soon, and says so.
    Routine Greet() {
        auto& shop = PurchaseSubSystem::Instance();
        // Asked once, so that the face and the bubble agree for the whole greeting.
        const bool endsSoon = shop.ShowMasterCardExpireTip();
        if (SceneObject* person = GetItem("Root/Person"))
            CommonUtils::CreateSpineNpcAt(*person, ConstDefine::HostNpcID, endsSoon ? "think" : "smile",
                                          false);
        CommonUtils::SetVisible(GetItem("Root/UIBubbleGroup"), endsSoon);
        if (!endsSoon) co_return;
        SetText("Root/UIBubbleGroup/Text",
                LocalizationManager::Instance().GetLocalizedStringWithFormat(
                    "&key.UI_master_expiring_txt", std::to_string(shop.GetMasterCardExpireTimeByDay())));
        // Real time, so the bubble stays for four seconds even when the game's own clock is slowed
        // or stopped.
        co_await RealSeconds(readingTime);
        if (auto* animator = GetItem<Animator>("Root")) animator->Play("UIBubbleGroupAway");
    }

    Routine KeepUpToDate() {
        for (;;) {
            // Comes before the wait, so the groups are right from the start and not only after a
            // second.
            UpdateState();
            co_await RealSeconds(1);
        }
    }

    // A player who has a card sees how long it runs; others can earn a day, where there are videos.
    void UpdateState() {
        auto& shop = PurchaseSubSystem::Instance();
        auto& ads = AdSubSystem::Instance();
        const RvAdDataJson* place =
            AdDataConfigManager::Instance().GetRVData(ads.CurUserType(), ConstDefine::MasterCardRV);
        // A place without a row in the table has no limit here; only a row with a daily limit of 0
        // rules the videos out.
        const bool isMember = shop.IsMasterCardUser(),
                   canEarn = !isMember && ads.HasAds() && (!place || place->limitPerDay != 0);
        // Just one of the three groups shows: the time for a member, the video for one who can
        // earn, and the hint for the rest.
        CommonUtils::SetVisible(GetItem("Root/TimeGroup"), isMember);
        SetText("Root/TimeGroup/Text", shop.GetMasterCardCountDownTimeString());
        CommonUtils::SetVisible(GetItem("Root/WatchADSGroup"), canEarn);
        CommonUtils::SetVisible(GetItem("Root/Hint"), !isMember && !canEarn);
        const bool hadVideo = VideoButton::Offer(GetItem("Root/WatchADSGroup"), canEarn);
        // The flag is touched only when there is a video. Passes without one leave it false, and
        // the first with one sends the event, once for this window.
        if (hadVideo && !std::exchange(isVideoReported_, true))
            UIRoot::Instance().TriggerWindowEvent(ConstDefine::MasterCardRV, true);
    }

    // ---- Buying ----

    void ShowOffer(const Offer& offer) {
        auto& shop = PurchaseSubSystem::Instance();
        const SceneObject* button = GetItem(offer.button);
        const auto price = [&](int item) { return shop.GetLocalizedPriceString(ProductOf(item), 0); };
        // Only one of the two groups shows, but both get their prices, so the texts needn't know
        // which.
        CommonUtils::SetVisible(GetItem("FirstGroup", button), !offer.isKnown);
        CommonUtils::SetVisible(GetItem("AgainGroup", button), offer.isKnown);
        SetText("FirstGroup/TextOld", price(offer.regular), button);
        SetText("FirstGroup/TextNow", price(offer.first), button);
        SetText("AgainGroup/Text", price(offer.regular), button);
        SetText("Days",
                LocalizationManager::Instance().GetLocalizedStringWithFormat("&key.UI_mastercard_day",
                                                                             offer.days),
                button);
        SetText("Coupons/Text", "×" + std::to_string(offer.coupons), button);
    }

    void Buy(const Offer& offer) {
        // The offer is copied, because the one passed in is a temporary that is gone when Buy
        // returns, long before the shop may answer. The window is held by a Ref, as it may have
        // closed by then; the event is sent even so.
        const auto bought = [window = Ref(this), offer](bool isPaid, const std::string&) {
            if (!isPaid) return;
            // isKnown still tells how things stood before this purchase, so "1" marks a first card
            // and "0" a later one.
            MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_MASTERCARD_BOUGHT, offer.days,
                                   offer.isKnown ? "0" : "1");
            if (window) window->CloseWindowWithinUIMgr(true);
        };
        PurchaseSubSystem::Instance().PurchaseItem(ProductOf(offer.Item()), bought, {"Card", offer.days});
    }

    // ---- Earning a day ----

    void OnWatchRVClicked() {
        // Fixed before the video starts, so neither the bar nor the test for the last video
        // depends on when the counter goes up. With 1 watched and 3 needed this is 2, which earns
        // nothing yet.
        const int videos = Watched() + 1;
        const auto show = [this, videos](bool isWatched) {
            if (isWatched) Start(ShowVideo(videos, videos >= Settings().RVMasterCardCount));
        };
        // Only the showing is bound to this window. The counting goes straight to
        // PurchaseSubSystem and uses nothing of the window.
        AdSubSystem::Instance().PlayRV(ConstDefine::MasterCardRV, Bound(this, show),
                                       [] { PurchaseSubSystem::Instance().CountMasterCardVideo(); });
    }

    Routine ShowVideo(int videos, bool hasEarned) {
        // Held until the routine ends, so the player can't tap anything while the bar slides.
        const TouchMaskHold hold = TouchMaskHold::Take();
        auto* slider = GetItem<Slider>("Root/WatchADSGroup/CommonGroup/Slider");
        if (slider)
            Tween::Number(slider->Value(), PointAfter(videos), slidingTime,
                          [slider = Ref(slider)](float value) {
                              if (slider) slider->Set(value);
                          })
                .SetRealTime();
        // Waits even when there is no slider, and then the reward still comes.
        co_await RealSeconds(slidingTime);
        // This window stays open below the reward and closes when the player has seen it.
        if (hasEarned)
            UIMasterCardRewardController::Show(1, Settings().ShopCouponCount_RV,
                                               Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
    }

    bool isVideoReported_ = false;
    Callback<> closed_;
};
REGISTER_WINDOW(UIMasterCardController);

}  // namespace
